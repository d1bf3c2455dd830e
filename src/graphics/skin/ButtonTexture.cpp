/*
 * Draws a button's box from one texture with corners that keep their shape. The corner size is
 * worked out anew at each draw from the button and the current screen, so a resized window needs
 * no call.
 */
#include "graphics/skin/ButtonTexture.h"

#include <algorithm>
#include <cmath>

#include "foundation/math/rects.h"
#include "graphics/drawing/Drawer2D.h"

using namespace irr;

ButtonTexture::ButtonTexture(video::IVideoDriver& driver, Drawer2D& drawer, const std::string& path,
                             float boxCorner, float screenCorner)
    : driver_(driver),
      drawer_(drawer),
      texture_(driver.getTexture(path.c_str())),
      boxCorner_(boxCorner),
      screenCorner_(screenCorner) {}

void ButtonTexture::drawButton(const core::recti& rectangle, const core::recti* clip, video::SColor color,
                               bool noInset) const {
    if (!texture_) return;
    // The border is drawn around the rectangle passed on, so shrinking by its size keeps it within
    // the button. With noInset it reaches outside.
    const auto corner = static_cast<float>(getCornerSize(rectangle));
    drawer_.drawRectWithCorner(shrink(rectangle, noInset ? 0 : corner), boxCorner_, corner, texture_, color,
                               clip);
}

int ButtonTexture::getCornerSize(const core::recti& rectangle) const {
    const auto part = [](s32 width, s32 height, float factor) {
        return static_cast<int>(std::lround(static_cast<float>(std::min(width, height)) * factor));
    };
    const core::dimension2di screen(driver_.getScreenSize());
    // The smaller wins: for factors of 0.2 and 0.02, a button of 200 by 100 allows 20 pixels but a
    // screen of 1000 by 800 only 16, so large buttons don't get huge corners.
    return std::min(part(rectangle.getWidth(), rectangle.getHeight(), boxCorner_),
                    part(screen.Width, screen.Height, screenCorner_));
}
