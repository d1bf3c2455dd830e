/*
 * Checks how angles in degrees are folded into a range and subtracted the short way round, the
 * bell curve used as a weight, and differences of a 32-bit clock that wraps.
 */
#include "foundation/math/angles.h"

#include <gtest/gtest.h>

#include <cmath>

using Vector = irr::core::vector3d<double>;

TEST(Angles, FoldIntoTheirRange) {
    // Adding 360 to -1e-20 would round to 360, outside the range of Angle0to360, so 0 is expected.
    // Angle360 differs in keeping 360 itself. Latitudes turn back at the poles: 100 becomes 80,
    // and 190 becomes -10.
    struct {
        double angle, to360, to180, latitude;
    } const cases[] = {
        {-90, 270, -90, -90},  {360, 0, 0, 0},       {725, 5, 5, 5},         {-1e-20, 0, -1e-20, -1e-20},
        {190, 190, -170, -10}, {-190, 170, 170, 10}, {180, 180, 180, 0},     {-180, 180, -180, 0},
        {540, 180, 180, 0},    {100, 100, 100, 80},  {-100, 260, -100, -80}, {270, 270, -90, -90},
    };
    for (const auto& [angle, to360, to180, latitude] : cases) {
        EXPECT_EQ(Angle0to360(angle), to360) << angle;
        EXPECT_EQ(Angle360(angle), angle == 360 ? 360 : to360) << angle;
        EXPECT_EQ(Angle180(angle), to180) << angle;
        EXPECT_EQ(Latitudinize(angle), latitude) << angle;
    }
    const Vector folded = Angle180(Vector(190, -190, 360));
    EXPECT_EQ(folded.X, -170);
    EXPECT_EQ(folded.Y, 170);
    EXPECT_EQ(folded.Z, 0);
}

TEST(Angles, DifferTheShortWayRound) {
    struct {
        double a, b, difference;
    } const cases[] = {{10, 350, 20}, {350, 10, -20}, {90, 45, 45}, {180, 0, 180}};
    for (const auto& [a, b, difference] : cases) {
        EXPECT_EQ(AngleDiff(a, b), difference);
        EXPECT_EQ(headingDiff(a, b), std::abs(difference));
        // Two extra turns must not change the longitude as seen from b.
        EXPECT_EQ(transformLongitude(a + 720, b), difference);
    }
}

TEST(Angles, WeighSamplesByABellCurve) {
    // The peak is 1 whatever the width, and one sigma away exp(-1/2) remains.
    EXPECT_EQ(gauss(0, 3), 1);
    EXPECT_NEAR(gauss(3, 3), 0.6065306597, 1e-10);
    EXPECT_EQ(gauss(-2, 1), gauss(2, 1));
}

TEST(TimeDiff, CountsRightAcrossTheWrapOfTheClock) {
    EXPECT_EQ(TimeDiff(1500, 500), 1000);
    EXPECT_EQ(TimeDiff(500, 1500), 1000);
    // The clock takes 600 steps to reach 0 and 400 more after it.
    EXPECT_EQ(TimeDiff(400, 0xFFFFFFFFu - 599), 1000);
    // Half the range does not fit a signed 32-bit number, so the result stops at the largest one.
    EXPECT_EQ(TimeDiff(0x80000000u, 0), 0x7FFFFFFF);
}
