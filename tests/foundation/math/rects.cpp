/*
 * Pins down how rectangles are centred, given a ratio and fitted into bounds, down to the rounding
 * of odd sizes.
 */
#include "foundation/math/rects.h"

#include <gtest/gtest.h>

using Rect = irr::core::rect<irr::s32>;

TEST(Rects, HoldACentredSquare) {
    EXPECT_EQ(makeQuadratic(Rect(0, 0, 10, 6)), Rect(2, 0, 8, 6));
    // The spare width of 5 is halved to 2, so the odd pixel stays on the right.
    EXPECT_EQ(makeQuadratic(Rect(0, 0, 11, 6)), Rect(2, 0, 9, 6));
    EXPECT_EQ(makeQuadratic(Rect(100, 20, 106, 40)), Rect(100, 27, 106, 33));
}

TEST(Rects, HoldACentredRectangleOfAnyRatio) {
    EXPECT_EQ(makeXic(Rect(0, 0, 100, 50), 1), Rect(25, 0, 75, 50));
    EXPECT_EQ(makeXic(Rect(0, 0, 100, 50), 2), Rect(0, 0, 100, 50));
    // Ratio is width to height: 100 / 4 gives a height of 25, of which 12 go to each side of the
    // middle at 25, hence 13 to 37.
    EXPECT_EQ(makeXic(Rect(0, 0, 100, 50), 4), Rect(0, 13, 100, 37));
}

TEST(Rects, AreMovedAndCutIntoTheirBounds) {
    const Rect screen(0, 0, 800, 480);
    EXPECT_EQ(limitRect(Rect(20, 30, 90, 55), screen), Rect(20, 30, 90, 55));
    EXPECT_EQ(limitRect(Rect(-10, 5, 90, 55), screen), Rect(0, 5, 100, 55));
    EXPECT_EQ(limitRect(Rect(750, 0, 850, 50), screen), Rect(700, 0, 800, 50));
    EXPECT_EQ(limitRect(Rect(0, 0, 1000, 600), screen), Rect(0, 0, 800, 480));
    // The width of 1051 exceeds the screen by 251; half of that, 125, goes from each side, so 801
    // remain and the left edge ends at -1.
    EXPECT_EQ(limitRect(Rect(-50, 470, 1001, 500), screen), Rect(-1, 450, 800, 480)) << "odd surplus";
    // The width is cut from 30 to 20, while the height fits and is only moved.
    EXPECT_EQ(limitRect(Rect(0, 0, 30, 30), Rect(100, 200, 120, 300)), Rect(100, 200, 120, 230));
}
