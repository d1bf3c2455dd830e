/*
 * Fits rectangles by arithmetic on their edges: cut to a square or a given ratio, drawn in by a
 * margin, or confined to bounds. The caller's rectangle stays as it was, since each function
 * returns a new one. limitRect() handles the two axes independently, with one call of limitRange()
 * for each. Integer halves are cut off, which is where deviations of a pixel come from.
 */
#include "foundation/math/rects.h"

#include <algorithm>

// The longer side loses the same amount at both ends, so the centre stays. 7 by 4 gives cutX = 3 -
// 2 = 1 and a width of 5; 4 by 3 gives cutX = 2 - 1 = 1 and a width of 2.
irr::core::rect<irr::s32> makeQuadratic(irr::core::rect<irr::s32> rect) {
    const irr::s32 width = rect.getWidth();
    const irr::s32 height = rect.getHeight();
    const irr::s32 side = std::min(width, height);
    const irr::s32 cutX = width / 2 - side / 2;
    const irr::s32 cutY = height / 2 - side / 2;
    rect.UpperLeftCorner.X += cutX;
    rect.LowerRightCorner.X -= cutX;
    rect.UpperLeftCorner.Y += cutY;
    rect.LowerRightCorner.Y -= cutY;
    return rect;
}

irr::core::rect<irr::s32> makeXic(irr::core::rect<irr::s32> rect, float ratio) {
    const auto width = static_cast<float>(rect.getWidth());
    const auto height = static_cast<float>(rect.getHeight());
    // The height sets the size if the width that goes with it fits, else the width does. 100 by 40
    // with ratio 2: 80 <= 100, so half is 40 and the width becomes 80.
    if (height * ratio <= width) {
        const irr::s32 middle = (rect.UpperLeftCorner.X + rect.LowerRightCorner.X) / 2;
        const auto half = static_cast<irr::s32>(height * ratio * 0.5f);
        rect.UpperLeftCorner.X = middle - half;
        rect.LowerRightCorner.X = middle + half;
    } else {
        const irr::s32 middle = (rect.UpperLeftCorner.Y + rect.LowerRightCorner.Y) / 2;
        const auto half = static_cast<irr::s32>(width / ratio * 0.5f);
        rect.UpperLeftCorner.Y = middle - half;
        rect.LowerRightCorner.Y = middle + half;
    }
    return rect;
}

irr::core::rectf shrink(const irr::core::recti& rect, float margin) {
    return {rect.UpperLeftCorner.X + margin, rect.UpperLeftCorner.Y + margin,
            rect.LowerRightCorner.X - margin, rect.LowerRightCorner.Y - margin};
}

/// Limits one direction. An odd surplus leaves a pixel too much.
static void limitRange(irr::s32& start, irr::s32& end, irr::s32 lowest, irr::s32 highest) {
    // Shrinking comes before shifting, so that at most one end still sticks out and the two terms
    // of the shift can't work against each other. 10 to 30 within 0 to 16: the surplus 4 gives 12
    // to 28, the shift -12 then 0 to 16.
    const irr::s32 surplus = (end - start) - (highest - lowest);
    if (surplus > 0) {
        start += surplus / 2;
        end -= surplus / 2;
    }
    const irr::s32 shift = std::max(lowest - start, 0) - std::max(end - highest, 0);
    start += shift;
    end += shift;
}

irr::core::rect<irr::s32> limitRect(irr::core::rect<irr::s32> rect, const irr::core::rect<irr::s32>& bounds) {
    limitRange(rect.UpperLeftCorner.X, rect.LowerRightCorner.X, bounds.UpperLeftCorner.X,
               bounds.LowerRightCorner.X);
    limitRange(rect.UpperLeftCorner.Y, rect.LowerRightCorner.Y, bounds.UpperLeftCorner.Y,
               bounds.LowerRightCorner.Y);
    return rect;
}
