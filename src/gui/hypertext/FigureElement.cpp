/*
 * Shows a picture file in the width it is given, with a part left free on each side. The element
 * owns its texture: the constructor loads it and the destructor removes it. Layout comes before
 * drawing, as calcRelativeViewPort() stores the style and the rectangles that render() uses.
 * Without a texture the element has no height and draws nothing, but toHTML() still names the
 * file.
 */
#include "gui/hypertext/FigureElement.h"

#include <cstdio>
#include <ostream>

#include "foundation/Counted.h"
#include "foundation/math/rects.h"
#include "foundation/text/strings.h"
#include "graphics/engine.h"

using namespace irr;

/// Half of the length and more would leave nothing of the picture.
static f32 limitSpace(f32 part) { return part > 0 ? std::min(part, 0.45f) : 0; }

/// Loads the picture anew each time, so that a changed file is seen.
static video::ITexture* loadTexture(video::IVideoDriver& driver, const std::string& path) {
    const Counted<video::IImage> image(driver.createImageFromFile(path.c_str()));
    if (!image) return nullptr;
    const std::string name = std::to_string(driver.getTextureCount()) + "no_tex_cache.png";
    // The flag belongs to the driver and holds for all textures created later, so its former value
    // is put back after this one.
    const bool mipMaps = driver.getTextureCreationFlag(video::ETCF_CREATE_MIP_MAPS);
    driver.setTextureCreationFlag(video::ETCF_CREATE_MIP_MAPS, false);
    video::ITexture* texture = driver.addTexture(name.c_str(), image.get());
    driver.setTextureCreationFlag(video::ETCF_CREATE_MIP_MAPS, mipMaps);
    return texture;
}

// The path is built before file is moved away, and the texture is loaded from the finished path.
// Members are initialised in the order of their declaration, so that order matters here.
FigureElement::FigureElement(video::IVideoDriver& driver, const std::string& folder, std::string file,
                             f32 hspace, f32 vspace)
    : driver_(driver),
      path_(folder + file),
      file_(std::move(file)),
      hspace_(limitSpace(hspace)),
      vspace_(limitSpace(vspace)),
      texture_(loadTexture(driver, path_)) {}

FigureElement::~FigureElement() {
    if (!texture_) return;
    std::puts("removeTexture");
    engine::removeTexture(driver_, texture_);
}

core::recti FigureElement::calcRelativeViewPort(const Style& style, s32 width) {
    style_ = style;
    if (!texture_) return outer_ = {0, 0, width, 0};
    // A picture of 200 by 100 in a width of 400, with hspace_ 0.125 and vspace_ 0.25, has 50
    // pixels free at each side and is 300 by 150. With its space it is 150 / 0.5 = 300 high, so
    // top is 75 and image_ runs from (50, 75) to (350, 225).
    const core::dimension2df size(texture_->getOriginalSize());
    const f32 side = static_cast<f32>(width) * hspace_;
    const s32 innerWidth = static_cast<s32>(static_cast<f32>(width) - 2 * side);
    const s32 height = limitLength(size.Height / size.Width * static_cast<f32>(innerWidth));
    // limitSpace() keeps vspace_ at 0.45 or less, so the divisor can't get near 0.
    const f32 heightWithSpace = static_cast<f32>(height) / (1 - 2 * vspace_);
    const s32 top = limitLength((heightWithSpace - static_cast<f32>(height)) / 2);
    const s32 right = static_cast<s32>(static_cast<f32>(innerWidth) + side);
    image_ = {static_cast<s32>(side), top, right, top + height};
    return outer_ = {0, 0, width, height + 2 * top};
}

void FigureElement::render(core::position2di origin, const PageView& view) const {
    if (!texture_) return;
    // The free parts are taken again, now from image_ itself. An image_ of 300 by 150 with the
    // parts 0.125 and 0.25 loses 37 pixels on each side, and 226 by 76 is no longer 2 to 1; hence
    // the ratio for makeXic().
    const core::position2di margin(static_cast<s32>(static_cast<f32>(image_.getWidth()) * hspace_),
                                   static_cast<s32>(static_cast<f32>(image_.getHeight()) * vspace_));
    const core::dimension2df size(texture_->getOriginalSize());
    // The two parts left free may differ, which must not distort the picture.
    const core::recti place =
        makeXic({origin + image_.UpperLeftCorner + margin, origin + image_.LowerRightCorner - margin},
                size.Width / size.Height);
    const core::recti outer = outer_ + origin;
    // White leaves the colours of the picture as they are.
    const video::SColor tint = style_.boxed ? view.getBoxColor(style_, outer) : video::SColor(0xFFFFFFFF);
    const video::SColor corners[] = {tint, tint, tint, tint};
    const core::recti whole({0, 0}, core::dimension2di(texture_->getOriginalSize()));

    // The 2D material is in force only between the two calls of enableMaterial2D(); left on, it
    // would filter whatever is drawn in 2D afterwards.
    view.driver.getMaterial2D().TextureLayer[0].BilinearFilter = true;
    view.driver.enableMaterial2D();
    view.driver.draw2DImage(texture_, place, whole, &view.clip, corners, true);
    view.driver.enableMaterial2D(false);
    if (style_.framed) view.drawFrame(style_, outer);
}

static std::string toPercent(f32 part) { return std::to_string(static_cast<int>(part * 100)); }

std::string FigureElement::toHTML() const {
    // Subtracts the percentage after it was cut to a whole number, so that space and size add up
    // to 100: 0.125 gives 12 and 88.
    const auto rest = [](f32 part) { return std::to_string(100 - static_cast<int>(part * 100)); };
    return "<div align=\"center\"> <img src=\"" + file_ + "\" hspace=\"" + toPercent(hspace_) +
           "%\" vspace=\"" + toPercent(vspace_) + "%\" width=\"" + rest(hspace_) + "%\" height=\"" +
           rest(vspace_) + "%\"></div>";
}

void FigureElement::print(std::ostream& out, int depth) const {
    out << std::string(static_cast<std::size_t>(depth), '-') << "Figure: " << path_
        << " hspace:" << roundToString(hspace_, 6) << " vspace:" << roundToString(vspace_, 6) << '\n';
}
