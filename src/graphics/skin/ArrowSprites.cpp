/*
 * Paints the four arrows into one texture and puts them into the skin's sprite bank. The
 * constructor reserves a texture slot, rectangles and sprites, and remembers where they begin;
 * resize then fills the same places. Indices never change, so icons handed out earlier show the
 * new size.
 */
#include "graphics/skin/ArrowSprites.h"

#include <algorithm>
#include <cmath>

#include "foundation/Counted.h"
#include "graphics/engine.h"

using namespace irr;
using namespace gui;

namespace {

struct ArrowKind {
    EGUI_DEFAULT_ICON icon;
    core::vector2df direction;
};
// The order counts: an arrow's index here also gives its square in the texture and its rectangle
// in the bank. Y points down, as in the image.
const ArrowKind arrowKinds[] = {{EGDI_CURSOR_UP, {0, -1}},
                                {EGDI_CURSOR_DOWN, {0, 1}},
                                {EGDI_CURSOR_LEFT, {-1, 0}},
                                {EGDI_CURSOR_RIGHT, {1, 0}}};

/// A white triangle with a right angle at its tip, as wide as the square and in its middle.
void paintArrow(video::IImage& image, const core::recti& square, core::vector2df direction) {
    const float side = static_cast<float>(square.getWidth());
    for (int y = 0; y < square.getHeight(); ++y) {
        for (int x = 0; x < square.getWidth(); ++x) {
            const core::vector2df fromMiddle =
                core::vector2df(static_cast<float>(x), static_cast<float>(y)) - (side - 1) / 2;
            // Along runs towards the tip and across runs sideways. The base lies a quarter of the
            // side behind the middle and the tip a quarter ahead, so the triangle is half as high
            // as it is wide.
            const float along = fromMiddle.dotProduct(direction);
            const float across = std::abs(fromMiddle.X * direction.Y - fromMiddle.Y * direction.X);
            // Depth is positive inside and 0 on an edge, where the half added below gives alpha
            // 127. With a side of 4 and an arrow pointing up, pixel (1, 2) has depth 0.5 and is
            // opaque, while (1, 1) has 0 and is half transparent.
            const float depth = std::min(side / 4 + along, side / 4 - along - across);
            const auto alpha = static_cast<u32>(255 * std::clamp(depth + 0.5f, 0.f, 1.f));
            image.setPixel(square.UpperLeftCorner.X + x, square.UpperLeftCorner.Y + y,
                           {alpha, 255, 255, 255});
        }
    }
}

}  // namespace

ArrowSprites::ArrowSprites(IGUISkin& skin, video::IVideoDriver& driver)
    : driver_(driver),
      bank_(*skin.getSpriteBank()),
      textureIndex_(bank_.getTextureCount()),
      firstPosition_(bank_.getPositions().size()) {
    bank_.addTexture(nullptr);
    for (const ArrowKind& kind : arrowKinds) {
        SGUISprite sprite;
        // Both this index and the icon's below are sizes taken before the push_back that fills the
        // place, so they name the coming entry.
        sprite.Frames.push_back({textureIndex_, bank_.getPositions().size()});
        bank_.getPositions().push_back({});
        skin.setIcon(kind.icon, bank_.getSprites().size());
        bank_.getSprites().push_back(sprite);
    }
}

void ArrowSprites::resize(int widthPixels) {
    // Rounds to the nearest multiple of 4: 17 becomes 16, and 18 becomes 20. Zero or less gives 4.
    const int side = std::max(4, (widthPixels + 2) / 4 * 4);  // so the base lies between two rows of pixels
    const core::dimension2du size(std::size(arrowKinds) * side, side);
    const Counted<video::IImage> image(driver_.createImage(video::ECF_A8R8G8B8, size));
    for (int i = 0; i < std::ssize(arrowKinds); ++i) {
        const core::recti square(i * side, 0, (i + 1) * side, side);
        paintArrow(*image, square, arrowKinds[i].direction);
        bank_.getPositions()[firstPosition_ + i] = square;
    }
    // The old texture goes first, so that two don't share the name. Until the next line has run,
    // the bank mustn't be drawn from.
    engine::removeTexture(driver_, bank_.getTexture(textureIndex_));
    bank_.setTexture(textureIndex_, driver_.addTexture("#arrowSprites", image.get()));
}
