/*
 * Feeds vertical speeds and cabin pressures to a Flight and checks the angle and trust that
 * getNeedle finds in its sensors. Level flight is at 270; climbing raises the angle and sinking
 * lowers it.
 */
#include "panels/instruments/VerticalSpeedIndicator.h"

#include <gtest/gtest.h>

#include "panels/instruments/Flight.h"
#include "sensors/records/VerticalSpeed_Data.h"

TEST(VerticalSpeedNeedle, PointsWhereTheScaleHasTheSpeed) {
    const struct {
        // The scale is symmetrical about 270, so -500 is at 270 - 37.1 = 232.9. Beyond its end the
        // needle stops at 450, half a turn from level.
        double feetPerMinute, angle;
    } cases[] = {{0, 270}, {1500, 360}, {-1500, 180}, {3000, 405}, {-500, 270 - 37.1}, {1e6, 450}};
    const units::UnitConverter unitConverter(true);
    for (const auto& [feetPerMinute, angle] : cases) {
        // A new one for each case, so that it starts without a record and no earlier speed can
        // affect the needle.
        Flight flight(unitConverter);
        EXPECT_EQ(VerticalSpeedIndicator::getNeedle(flight.sensors).trust, Trust::None);
        // From ft/min to m/s: 1500 becomes 7.62.
        flight.measure(VerticalSpeed_Data(feetPerMinute * 0.3048 / 60, 0));
        const auto needle = VerticalSpeedIndicator::getNeedle(flight.sensors);
        EXPECT_EQ(needle.trust, Trust::Good);
        EXPECT_NEAR(needle.angle, angle, 0.1) << feetPerMinute;
    }
}

TEST(VerticalSpeedNeedle, IsWorthNoMoreThanThePressureItComesFrom) {
    const units::UnitConverter unitConverter(true);
    Flight flight(unitConverter);
    flight.load("deriveVerticalSpeedFromPressure = 1\n");
    flight.measure(VerticalSpeed_Data(1, 0));
    flight.measure(Pressure_Data(900, true, 0));
    // The speed record has no warning of its own; the doubt comes from the pressure.
    flight.sensor->warnings[ISensorData::INSIDE_PRESSURE] = ISensor::MAYBE_WRONG;
    EXPECT_EQ(VerticalSpeedIndicator::getNeedle(flight.sensors).trust, Trust::Doubtful);
}

TEST(VerticalSpeedNeedle, NeedsPressuresWithATime) {
    const units::UnitConverter unitConverter(true);
    Flight flight(unitConverter);
    flight.load("deriveVerticalSpeedFromPressure = 1\n");
    // Added directly instead of through measure. Even a GOOD sensor then gives no needle.
    flight.sensor->add(Pressure_Data(900, true, 0));
    for (const auto warning : {ISensor::GOOD, ISensor::MAYBE_WRONG}) {
        flight.sensor->warnings[ISensorData::INSIDE_PRESSURE] = warning;
        flight.pass(1);
        EXPECT_EQ(VerticalSpeedIndicator::getNeedle(flight.sensors).trust, Trust::None);
    }
}
