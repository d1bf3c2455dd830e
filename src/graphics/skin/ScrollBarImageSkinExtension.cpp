/*
 * Draws the track and then the thumb over it, both as textures with corners of a fixed pixel size.
 * If either texture is null, the base class draws the whole bar in plain colours.
 */
#include "graphics/skin/ScrollBarImageSkinExtension.h"

#include <algorithm>

#include "foundation/math/rects.h"
#include "graphics/drawing/Drawer2D.h"

using namespace irr;

void ScrollBarImageSkinExtension::drawScrollbar(gui::IGUIElement* element, const core::recti& thumb,
                                                const core::recti& bar, const core::recti* clip) {
    if (!boxes_.thumb || !boxes_.track) {
        ScrollBarSkinExtension::drawScrollbar(element, thumb, bar, clip);
        return;
    }
    drawBox(bar, boxes_.track, look.trackColor, clip);
    if (boxes_.thumbWidening <= 0.001f) {
        drawBox(thumb, boxes_.thumb, look.thumbColor, clip);
        return;
    }
    const float widening = boxes_.thumbWidening * static_cast<float>(thumb.getWidth());
    core::recti wide = thumb;
    // A thumb from 100 to 120 with a widening of 0.25 gains 5 pixels on each side and spans 95 to
    // 125.
    wide.UpperLeftCorner.X = static_cast<s32>(thumb.UpperLeftCorner.X - widening);
    wide.LowerRightCorner.X = static_cast<s32>(thumb.LowerRightCorner.X + widening);
    // Drawn without the clip, which could cut off the parts that stick out.
    drawBox(wide, boxes_.thumb, look.thumbColor, nullptr);
}

void ScrollBarImageSkinExtension::drawBox(const core::recti& box, video::ITexture* texture,
                                          video::SColor color, const core::recti* clip) {
    const auto smallerSide = static_cast<float>(std::min(box.getWidth(), box.getHeight()));
    // Half the smaller side is the limit, or opposite corners would overlap.
    const float corner = std::min(boxes_.cornerSize, smallerSide / 2);
    skin_.getDrawer2D().drawRectWithCorner(shrink(box, corner), boxes_.cornerFraction, corner, texture, color,
                                           clip);
}
