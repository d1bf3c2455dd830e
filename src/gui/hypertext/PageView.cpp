/*
 * Lets elements react to the finger with a box colour and draws the frames around them.
 */
#include "gui/hypertext/PageView.h"

using namespace irr;

video::SColor PageView::getBoxColor(const Style& style, const core::recti& place) const {
    // The state Away isn't asked for: the place where the finger was last keeps its hover colour.
    if (!place.isPointInside(pointer)) return style.boxColor;
    return finger == Pressed ? style.pressedColor : style.hoverColor;
}

void PageView::drawFrame(const Style& style, const core::recti& place) const {
    // One pixel in from the edge: in a place from 0 to 10 the lines cover pixels 1 and 8.
    const auto [left, top] = std::pair(place.UpperLeftCorner.X + 1, place.UpperLeftCorner.Y + 1);
    const auto [right, bottom] = std::pair(place.LowerRightCorner.X - 1, place.LowerRightCorner.Y - 1);
    for (const core::recti& side :
         {core::recti(left, top, right, top + 1), core::recti(left, bottom - 1, right, bottom),
          core::recti(left, top, left + 1, bottom), core::recti(right - 1, top, right, bottom)})
        driver.draw2DRectangle(style.textColor, side, &clip);
}
