/*
 * Checks Triangulate and clipline against outlines and lines whose results are known. The
 * triangulation tests go through one helper, which reserves room, runs Process and adds up the
 * areas of the triangles it gets. A filled outline is right when Process returns true, the areas
 * add up to that of the outline and the triangles number at most the points less two. Flat or
 * self-crossing outlines and too little room must make it return false.
 */
#include "foundation/math/polygons.h"

#include <gtest/gtest.h>

#include <array>
#include <cmath>
#include <limits>
#include <numbers>
#include <random>
#include <vector>

using Point = irr::core::vector2df;
using Points = Triangulate::Points;

namespace {

Points makePoints(const std::vector<Point>& points) {
    Points result;
    for (const Point& point : points) result.push_back(point);
    return result;
}

struct Triangles {
    bool complete;
    unsigned count;
    double area;  // triangles that lie on top of each other count twice
};

// Process writes three points per triangle into room that the caller has reserved, so the capacity
// is counted in triangles and multiplied by three. An incomplete run may still leave triangles
// behind, which is why their count and area are returned along with the flag.
Triangles triangulate(const std::vector<Point>& contour, unsigned capacity = 8192) {
    Points result;
    result.reallocate(capacity * 3);
    const bool complete = Triangulate::Process(makePoints(contour), result);
    // An unchanged allocation shows that Process stayed within the reserved room and did not let
    // the array grow.
    EXPECT_EQ(result.allocated_size(), capacity * 3);
    double area = 0;
    for (irr::u32 i = 0; i < result.size(); i += 3) {
        const float triangle = Triangulate::Area(makePoints({result[i], result[i + 1], result[i + 2]}));
        // Area is signed, so this also demands that the triangles wind the same way whichever way
        // the contour runs, and that none is flat.
        EXPECT_GT(triangle, 0);
        area += triangle;
    }
    return {complete, result.size() / 3, area};
}

}  // namespace

TEST(Triangulate, FillsOutlinesInBothDirections) {
    // Expected areas follow from the shapes. The corner is a square of 100 less a quarter of 25.
    // The corner on an edge pinches the outline at (5, 0) into two triangles of 25 each. The
    // bridge runs from (0, 0) to (3, 3) and back, walking the 4 by 4 hole against the outer
    // direction, which leaves 100 - 16 = 84.
    struct {
        const char* what;
        std::vector<Point> contour;
        double area;
    } const cases[] = {
        {"square", {{0, 0}, {10, 0}, {10, 10}, {0, 10}}, 100},
        {"corner", {{0, 0}, {10, 0}, {10, 5}, {5, 5}, {5, 10}, {0, 10}}, 75},
        {"points along the edges", {{0, 0}, {5, 0}, {10, 0}, {10, 5}, {10, 10}, {0, 10}, {0, 5}}, 100},
        {"first point repeated", {{0, 0}, {10, 0}, {10, 10}, {0, 10}, {0, 0}}, 100},
        {"every point twice", {{0, 0}, {0, 0}, {10, 0}, {10, 0}, {10, 10}, {10, 10}, {0, 10}, {0, 10}}, 100},
        {"spike outwards", {{0, 0}, {5, 0}, {5, -9}, {5, 0}, {10, 0}, {10, 10}, {0, 10}}, 100},
        {"spike inwards", {{0, 0}, {10, 0}, {10, 10}, {4, 10}, {4, 2}, {4, 10}, {0, 10}}, 100},
        {"two squares with a common corner",
         {{0, 0}, {10, 0}, {10, 10}, {20, 10}, {20, 20}, {10, 20}, {10, 10}, {0, 10}},
         200},
        {"a corner on an edge", {{0, 0}, {10, 0}, {10, 10}, {5, 0}, {0, 10}}, 50},
        {"a bridge to a hole",
         {{0, 0}, {10, 0}, {10, 10}, {0, 10}, {0, 0}, {3, 3}, {3, 7}, {7, 7}, {7, 3}, {3, 3}},
         84},
    };
    // Reading the points backwards turns the direction and also starts at another corner, yet the
    // filled area has to stay the same.
    for (const auto& [what, contour, area] : cases)
        for (const auto& points : {contour, std::vector<Point>(contour.rbegin(), contour.rend())}) {
            const Triangles result = triangulate(points);
            EXPECT_TRUE(result.complete) << what;
            EXPECT_NEAR(result.area, area, 1e-4) << what;
            // A simple outline of n corners splits into n - 2 triangles. Repeated points and
            // points along an edge may need fewer, so this is an upper limit.
            EXPECT_LE(result.count, points.size() - 2) << what;
        }
}

TEST(Triangulate, FindsNothingInLinesAndNoNumbers) {
    const float none = std::numeric_limits<float>::quiet_NaN();
    // No points, too few points, points in one line, a single place repeated and a coordinate that
    // is not a number: none of them encloses an area, so not even one triangle may come out.
    const std::vector<Point> contours[] = {{},
                                           {{0, 0}, {10, 0}},
                                           {{0, 0}, {5, 0}, {10, 0}},
                                           {{3, 3}, {3, 3}, {3, 3}, {3, 3}},
                                           {{0, 0}, {none, 0}, {0, 9}}};
    for (const auto& contour : contours) {
        const Triangles result = triangulate(contour);
        EXPECT_FALSE(result.complete);
        EXPECT_EQ(result.count, 0u);
    }
}

TEST(Triangulate, GivesUpWhereAnOutlineCrossesItself) {
    // The two diagonals cross at (5, 5) and the signed halves cancel to an area of 0. One triangle
    // may be written before the run gives up.
    const Triangles eight = triangulate({{0, 0}, {10, 10}, {10, 0}, {0, 10}});
    EXPECT_FALSE(eight.complete);
    EXPECT_LE(eight.count, 1u);

    std::mt19937 random(1);
    std::uniform_real_distribution<float> coordinate(0, 100);
    for (int i = 0; i < 100; ++i) {
        // Fifty random points joined in order practically always cross, so success here would mean
        // that crossings go unnoticed.
        std::vector<Point> scribble(50);
        for (Point& point : scribble) point.set(coordinate(random), coordinate(random));
        EXPECT_FALSE(triangulate(scribble).complete);
    }
}

TEST(Triangulate, NeverEnlargesTheResult) {
    const std::vector<Point> pentagon = {{0, 0}, {10, 0}, {12, 8}, {5, 12}, {-2, 8}};
    // Five corners need three triangles. With room for 0, 1 or 2 the result is filled up to its
    // capacity and reported as incomplete; only 3 is enough.
    for (unsigned capacity : {0, 1, 2, 3}) {
        const Triangles result = triangulate(pentagon, capacity);
        EXPECT_EQ(result.complete, capacity == 3);
        EXPECT_EQ(result.count, capacity);
    }
}

TEST(Triangulate, FillsLongRaggedOutlines) {
    std::mt19937 random(1);
    std::uniform_real_distribution<double> part(0.1, 1);
    for (int count : {10, 100, 2000})
        for (int turns : {0, 3}) {  // a star, or two arms of a spiral beside each other
            std::vector<Point> contour;
            for (int i = 0; i < count; ++i) {
                // For the spiral the first half of the points runs outwards and the second half
                // returns through the same angles. With 100 points, step climbs from 0 to 49 and
                // then falls from 49 to 0.
                const int step = turns == 0 || i < count / 2 ? i : count - 1 - i;
                const double angle = 2 * std::numbers::pi * step / count * std::max(1, 2 * turns);
                // The star keeps its points in order of angle around the centre, so any radius
                // will do. On the spiral a full turn adds 50 * 2 pi / 6, about 52, to the radius,
                // and the returning arm lies 20 further out, with less than 1 of noise.
                const double radius = turns == 0
                                          ? 500 * part(random)
                                          : 50 * (1 + angle / 6) + (i < count / 2 ? 0 : 20) + part(random);
                contour.emplace_back(radius * std::cos(angle), radius * std::sin(angle));
            }
            const Triangles result = triangulate(contour);
            EXPECT_TRUE(result.complete) << count << ' ' << turns;
            // The random radii leave no repeated or aligned points to drop, so here the count has
            // to be exact.
            EXPECT_EQ(result.count, contour.size() - 2) << turns;
            // The sign of the area depends on the direction of the outline, while the triangles
            // are counted as positive. The tolerance is relative because the areas become large
            // for float coordinates.
            const double area = std::abs(Triangulate::Area(makePoints(contour)));
            EXPECT_NEAR(result.area, area, area * 1e-5);
        }
}

TEST(Clipline, KeepsWhatLiesInTheRectangle) {
    // The rectangle spans 0 to 5 and 0 to 10, with its borders included, as the line along x = 5
    // shows. The line from (-3, 8) to (3, 14) has reached y = 11 at x = 0, so it passes the corner
    // although its bounding box overlaps the rectangle. A cut line keeps its direction.
    struct {
        int x0, y0, x1, y1;
        bool visible;
        std::array<int, 4> cut;
    } const cases[] = {
        {-10, 5, 10, 5, true, {0, 5, 5, 5}},
        {1, 2, 3, 4, true, {1, 2, 3, 4}},
        {-5, -5, 15, 15, true, {0, 0, 5, 5}},
        {5, 20, 5, -20, true, {5, 10, 5, 0}},
        {-10, 5, -1, 5, false, {}},
        {-3, 8, 3, 14, false, {}},
        {1'000'000'000, 3, 1, 3, true, {5, 3, 1, 3}},
    };
    // The ends are copied out of the table because clipline overwrites them with the cut ones.
    // After a false answer their values are not checked.
    for (auto [x0, y0, x1, y1, visible, cut] : cases) {
        EXPECT_EQ(clipline(x0, y0, x1, y1, 0, 5, 0, 10), visible);
        if (visible) {
            EXPECT_EQ((std::array{x0, y0, x1, y1}), cut);
        }
    }
}
