/*
 * Checks that the largest centred square and the largest centred rectangle of a given ratio come
 * out with whole-number edges, rounding included.
 */
#include "foundation/rects.h"

#include <gtest/gtest.h>

using Rect = irr::core::rect<irr::s32>;

TEST(Rects, HoldACentredSquare) {
    EXPECT_EQ(makeQuadratic(Rect(0, 0, 10, 6)), Rect(2, 0, 8, 6));
    // Half of the spare 5 is rounded down to 2, which leaves 3 on the right.
    EXPECT_EQ(makeQuadratic(Rect(0, 0, 11, 6)), Rect(2, 0, 9, 6));
    EXPECT_EQ(makeQuadratic(Rect(100, 20, 106, 40)), Rect(100, 27, 106, 33));
}

TEST(Rects, HoldACentredRectangleOfAnyRatio) {
    EXPECT_EQ(makeXic(Rect(0, 0, 100, 50), 1), Rect(25, 0, 75, 50));
    EXPECT_EQ(makeXic(Rect(0, 0, 100, 50), 2), Rect(0, 0, 100, 50));
    EXPECT_EQ(makeXic(Rect(0, 0, 100, 50), 4), Rect(0, 13, 100, 37));
}
