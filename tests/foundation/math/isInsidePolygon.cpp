/*
 * Asks isInsidePolygon about one house-shaped outline, given once plainly and once with repeated
 * corners, an extra point on the bottom edge and a closing copy of the first corner. Both forms
 * must give the same answers at each size.
 */
#include "foundation/math/isInsidePolygon.h"

#include <gtest/gtest.h>

#include <vector>

using ExactPoint = irr::core::vector2d<double>;

TEST(isInsidePolygon, HoldsForClosedOutlinesAndRepeatedPoints) {
    const std::vector<ExactPoint> outlines[] = {
        {{1, -1}, {1, 1}, {0, 2}, {-1, 1}, {-1, -1}},
        {{1, -1}, {1, 1}, {1, 1}, {1, 1}, {0, 2}, {-1, 1}, {-1, -1}, {0, -1}, {0, -1}, {1, -1}},
    };
    // The roof falls from (0, 2) to (1, 1), so at x = 0.9 it is 1.1 high and (0.9, 1.9) lies
    // outside, though within the bounding box.
    const struct {
        ExactPoint point;
        bool isInside;
    } cases[] = {
        // At the height of corners and of the level edge
        {{0, 1}, true},
        {{-0.99, 1}, true},
        {{1.01, 1}, false},
        {{-1.01, 1}, false},
        {{-3, 2}, false},
        {{-3, -1}, false},
        {{3, -1}, false},
        // Between them
        {{0, 1.99}, true},
        {{0.9, 1.9}, false},
        {{0, -5}, false},
        {{0, 5}, false},
    };
    for (const auto& outline : outlines) {
        for (const double size : {1e-3, 1.0, 1e5}) {  // in any unit
            std::vector<ExactPoint> scaled;
            for (const ExactPoint& corner : outline) scaled.push_back(corner * size);
            for (const auto& [point, isInside] : cases)
                EXPECT_EQ(isInsidePolygon(scaled, point * size), isInside)
                    << point.X << ", " << point.Y << " times " << size;
        }
    }
    // Two corners enclose no area, so the answer must be false.
    EXPECT_FALSE(isInsidePolygon(std::span(outlines[0]).first(2), {0, 0}));
}
