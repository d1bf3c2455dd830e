/*
 * Draws a translucent bar at the bottom or right edge of a view, its length and place worked out
 * anew from the scroll's overflow and position at each call. Sizes are shares of the screen root,
 * so the bar grows with the screen.
 */
#include "gui/toolkit/scrollMark.h"

#include <algorithm>

#include "graphics/screenRoot.h"
#include "gui/toolkit/KineticScroll.h"

using namespace irr;

void drawScrollMark(gui::IGUIEnvironment& gui, const KineticScroll& scroll, Axis axis,
                    const core::recti& view, const core::recti* clip) {
    const double root = getScreenRoot(*gui.getVideoDriver());
    const int overflow = scroll.getOverflow(), length = lengthAlong(axis, view);
    if (overflow < 0.01 * root || length <= 0) return;  // less comes from rounding, and hides no line

    const s32 width = std::max(3, static_cast<s32>(0.007 * root));
    // With 400 pixels seen and 400 hidden the bar is 200 long. It is never shorter than three
    // times its width, however long the content.
    const s32 mark = std::max(static_cast<s32>(double(length) * length / (length + overflow)), 3 * width);
    // Position 0 puts the bar at the start, 1 makes it end with the view.
    const s32 from = static_cast<s32>(static_cast<float>(length - mark) * scroll.getPosition());
    core::recti place = view;
    if (axis == Axis::Horizontal) {
        place.UpperLeftCorner.Y = place.LowerRightCorner.Y - width;
        place.UpperLeftCorner.X += from;
        place.LowerRightCorner.X = place.UpperLeftCorner.X + mark;
    } else {
        place.UpperLeftCorner.X = place.LowerRightCorner.X - width;
        place.UpperLeftCorner.Y += from;
        place.LowerRightCorner.Y = place.UpperLeftCorner.Y + mark;
    }
    gui::IGUISkin& skin = *gui.getSkin();
    video::SColor color = skin.getColor(gui::EGDC_BUTTON_TEXT);
    color.setAlpha(0xA0);
    skin.draw2DRectangle(nullptr, color, place, clip);
}
