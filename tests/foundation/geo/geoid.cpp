/*
 * Checks the height of the geoid above the WGS84 ellipsoid, interpolated between grid values: at
 * known points, for smoothness over the whole globe, and for input that is no position.
 * Subtracting this height from an ellipsoidal one gives the height above mean sea level.
 */
#include "foundation/geo/geoid.h"

#include <gtest/gtest.h>

#include <algorithm>
#include <limits>

TEST(Geoid, HasItsKnownHeights) {
    // Longitudes repeat after 360 degrees. Adding 360 to -1e-20 rounds to 360 itself, which must
    // still read the value for 0.
    struct {
        double longitude, latitude, metres;
    } const cases[] = {
        {0, 0, 18.328125},    {360, 0, 18.328125},  {-1e-20, 0, 18.328125}, {10, 45, 42.46875},
        {370, 45, 42.46875},  {180, 0, 21.703125},  {-180, 0, 21.703125},   {123.4, 90, 13.09375},
        {77, -90, -29.71875}, {79, 5, -107.234375}, {149, -4.5, 81.328125}, {10.1, 45.2, 43.385},
    };
    for (const auto& [longitude, latitude, metres] : cases)
        EXPECT_NEAR(getInterpolatedUndulation(longitude, latitude), metres, 1e-9)
            << longitude << ' ' << latitude;
    // A latitude past the pole is folded back, 100 to 80, while the longitude stays the same.
    EXPECT_EQ(getInterpolatedUndulation(10, 100), getInterpolatedUndulation(10, 80));
    EXPECT_NEAR(calcMSLFromWGS84Ellipsoid(500, 10, 45), 457.53125, 1e-9);
}

TEST(Geoid, IsWithoutJumps) {
    double lowest = 0, highest = 0;
    for (double latitude = -90; latitude <= 90; latitude += 0.25) {
        // Starting west of 0 makes the first comparison cross the seam of the grid.
        double previous = getInterpolatedUndulation(-0.25, latitude);
        for (double longitude = 0; longitude <= 360; longitude += 0.25) {
            const double height = getInterpolatedUndulation(longitude, latitude);
            ASSERT_LT(std::abs(height - previous), 6) << longitude << ' ' << latitude;
            previous = height;
            lowest = std::min(lowest, height);
            highest = std::max(highest, height);
        }
    }
    // Steps of 0.25 are exact in binary, so the loop hits the two extreme points from the table
    // above, and their values can be compared exactly.
    EXPECT_EQ(lowest, -107.234375);
    EXPECT_EQ(highest, 81.328125);
}

TEST(Geoid, AnswersZeroForWhatIsNoPosition) {
    // NaN fails every ordered comparison, so a plain check of limits could let it through to the
    // grid.
    for (double value : {std::numeric_limits<double>::quiet_NaN(), std::numeric_limits<double>::infinity()}) {
        EXPECT_EQ(getInterpolatedUndulation(value, 45), 0);
        EXPECT_EQ(getInterpolatedUndulation(10, -value), 0);
    }
}
