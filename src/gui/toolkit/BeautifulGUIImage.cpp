/*
 * Draws a texture, coloured by corner, through a viewport cut to the element's clipping rectangle.
 * The aspect ratio follows the texture's original size, at construction as in setTexture(). While
 * there is no texture, draw() stops before drawContent().
 */
#include "gui/toolkit/BeautifulGUIImage.h"

#include "foundation/math/rects.h"
#include "graphics/drawing/Drawer2D.h"
#include "graphics/engine.h"

using namespace irr;
using namespace gui;

static float getRatio(const video::ITexture* texture) {
    if (!texture) return 1;
    // In floats, since whole numbers would turn 100 by 200 into a ratio of 0, not 0.5.
    const core::dimension2df size(texture->getOriginalSize());
    return size.Width / size.Height;
}

BeautifulGUIImage::BeautifulGUIImage(IGUIEnvironment* environment, Drawer2D& drawer, video::ITexture* texture,
                                     const ElementOptions& options, video::SColor color)
    : IAggregatableGUIElement(environment, options), drawer_(drawer), texture_(texture) {
    Name = "BeautifulGUIImage";
    setAspectRatio(getRatio(texture));
    setColor(color);
}

void BeautifulGUIImage::setTexture(video::ITexture* texture) {
    texture_ = texture;
    setAspectRatio(getRatio(texture));
    if (Parent) Parent->updateAbsolutePosition();
}

void BeautifulGUIImage::draw() {
    if (texture_) IAggregatableGUIElement::draw();
}

void BeautifulGUIImage::drawContent() {
    const engine::ViewportScope visible(*Environment->getVideoDriver(), AbsoluteClippingRect);
    if (!visible) return;
    // Places count from the visible area's corner: an element at X 100, visible from X 120 on,
    // starts at -20.
    core::recti place = AbsoluteRect - visible.area.UpperLeftCorner;
    if (mustMaintainAspectRatio()) place = makeXic(place, getAspectRatio());
    drawer_.setTextureWrap(video::ETC_CLAMP, video::ETC_CLAMP);
    drawer_.setColors(colors_);
    drawPicture(drawer_, texture_, place);
    // The drawer is shared and keeps its settings, so white and repeating are put back for its
    // next user.
    drawer_.setColor(0xFFFFFFFF);
    drawer_.setTextureWrap(video::ETC_REPEAT, video::ETC_REPEAT);
}

void BeautifulGUIImage::drawPicture(Drawer2D& drawer, video::ITexture* texture, const core::recti& place) {
    drawer.draw(texture, place);
}
