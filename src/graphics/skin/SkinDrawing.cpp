// How the skin draws what Irrlicht's elements and the toolkit consist of.

#include <utility>

#include "foundation/math/rects.h"
#include "graphics/drawing/Drawer2D.h"
#include "graphics/skin/Skin.h"

using namespace irr;
using namespace gui;

constexpr u32 opaque = 0xFFFFFFFF;

static video::SColor halfAsBright(video::SColor color) {
    return {color.getAlpha(), color.getRed() / 2, color.getGreen() / 2, color.getBlue() / 2};
}

const ButtonStyle& Skin::styleOf(const IGUIElement* element) const {
    const u32 id = element ? static_cast<u32>(element->getID()) : defaultStyle_;
    return styles_[id < styles_.size() ? id : defaultStyle_][mode_];
}

void Skin::draw3DButtonPaneStandard(IGUIElement* element, const core::recti& rectangle,
                                    const core::recti* clip) {
    const ButtonStyle& style = styleOf(element);
    const bool enabled = !element || element->isEnabled();
    if (style.style == ButtonStyle::Stretched) {
        drawStretched(buttonImage_, style, rectangle, clip);
    } else {
        buttonNormal_.drawButton(rectangle, clip, enabled ? style.colors[0] : halfAsBright(style.colors[0]));
    }
    const core::vector2di margin(4, 4);
    drawButtonIcon(style, {rectangle.UpperLeftCorner + margin, rectangle.LowerRightCorner - margin}, clip,
                   enabled ? opaque : 0x50FFFFFF);
    keepCaptionColor(element, style);
}

void Skin::draw3DButtonPanePressed(IGUIElement* element, const core::recti& rectangle,
                                   const core::recti* clip) {
    const ButtonStyle& style = styleOf(element);
    if (style.style == ButtonStyle::Stretched)
        drawStretched(buttonPressedImage_, style, rectangle, clip);
    else
        buttonPressed_.drawButton(rectangle, clip, style.colors[0]);

    // The icon moves a pixel to the right and down.
    const core::vector2di before(5, 5), behind(3, 3);
    drawButtonIcon(style, {rectangle.UpperLeftCorner + before, rectangle.LowerRightCorner - behind}, clip,
                   opaque);
    keepCaptionColor(element, style);
}

void Skin::drawStretched(video::ITexture* picture, const ButtonStyle& style, const core::recti& rectangle,
                         const core::recti* clip) {
    Drawer2D& drawer = getDrawer2D();
    drawer.setColors(style.colors);
    drawer.draw(picture, rectangle, clip);
    drawer.setColor(0xFFFFFFFF);
}

void Skin::drawButtonIcon(const ButtonStyle& style, const core::recti& area, const core::recti* clip,
                          video::SColor color) {
    if (!style.icon) return;
    const core::dimension2df size(style.icon->getOriginalSize());
    Drawer2D& drawer = getDrawer2D();
    drawer.setColor(color);
    drawer.setTextureWrap(video::ETC_CLAMP, video::ETC_CLAMP);
    drawer.draw(style.icon, makeXic(area, size.Width / size.Height), clip);
    drawer.setTextureWrap(video::ETC_REPEAT, video::ETC_REPEAT);
    drawer.setColor(opaque);
}

void Skin::keepCaptionColor(const IGUIElement* element, const ButtonStyle& style) {
    captionColor_.reset();
    if (!element || element->getType() != EGUIET_BUTTON || !*element->getText()) return;
    if (style.textColor)
        captionColor_ = style.textColor;
    else if (mode_ == Light && !element->isEnabled())
        captionColor_ = getBackgroundColor();  // such a box is as grey as disabled texts
}

video::SColor Skin::getColor(EGUI_DEFAULT_COLOR which) const {
    if (captionColor_ && (which == EGDC_BUTTON_TEXT || which == EGDC_GRAY_TEXT))
        return *std::exchange(captionColor_, std::nullopt);
    return IExtendableSkin::getColor(which);
}

void Skin::draw3DSunkenPane(IGUIElement* element, video::SColor color, bool flat, bool,
                            const core::recti& rectangle, const core::recti* clip) {
    const bool isList = element && element->getType() == EGUIET_LIST_BOX;
    (flat && !isList ? sunkenPaneFlat_ : sunkenPane_).drawButton(rectangle, clip, color);
}

core::recti Skin::draw3DWindowBackground(IGUIElement* element, bool drawTitleBar, video::SColor titleBarColor,
                                         const core::recti& rectangle, const core::recti* clip,
                                         core::recti* checkClientArea) {
    // With that pointer a window only asks for its inside, as it does before every drawing.
    if (!checkClientArea) drawWindowShadow(rectangle);
    if (drawTitleBar)
        return IExtendableSkin::draw3DWindowBackground(element, drawTitleBar, titleBarColor, rectangle, clip,
                                                       checkClientArea);
    if (checkClientArea)
        *checkClientArea = rectangle;
    else if (mode_ == Dark)
        windowBackground_.drawButton(rectangle, clip, 0xFF283C4E);
    else
        windowBackgroundBright_.drawButton(rectangle, clip);
    return {};
}

void Skin::drawWindowShadow(const core::recti& window) {
    // The shadow fades in this part of its picture, of which 0.4 on each side are corners.
    constexpr float fade = 0.063477f;
    const s32 corner = windowShadow_.getCornerSize(window);
    const s32 reach = static_cast<s32>(static_cast<float>(corner) / 0.4f * fade);
    const core::vector2di end = window.LowerRightCorner;
    const core::recti shadow(window.UpperLeftCorner, end + core::vector2di(reach, reach));

    // Most of it lies under the window: drawing that, too, would cost as much as the window itself.
    const core::recti right(end.X - corner, shadow.UpperLeftCorner.Y, shadow.LowerRightCorner.X,
                            shadow.LowerRightCorner.Y);
    const core::recti below(shadow.UpperLeftCorner.X, end.Y - corner, end.X - corner,
                            shadow.LowerRightCorner.Y);
    windowShadow_.drawButton(shadow, &right);
    windowShadow_.drawButton(shadow, &below);
}

void Skin::drawIcon(IGUIElement* element, EGUI_DEFAULT_ICON icon, const core::position2di position,
                    u32 startTime, u32 currentTime, bool loop, const core::recti* clip) {
    if (icon != EGDI_CHECK_BOX_CHECKED) {
        IExtendableSkin::drawIcon(element, icon, position, startTime, currentTime, loop, clip);
        return;
    }
    if (clip && !clip->isPointInside(position)) return;
    Drawer2D& drawer = getDrawer2D();
    drawer.setColor(0xFFFFFFFF);
    drawer.setTextureWrap(video::ETC_CLAMP, video::ETC_CLAMP);
    drawer.draw(tick_, position, core::dimension2di(tickSize_, tickSize_), 0, {0.5f, 0.5f});
    drawer.setTextureWrap(video::ETC_REPEAT, video::ETC_REPEAT);
}

void Skin::draw2DRectangle(IGUIElement*, const video::SColor& color, const core::recti& rectangle,
                           const core::recti* clip) {
    guiRectangle_.drawButton(rectangle, clip, color);
}
