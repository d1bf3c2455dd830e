/*
 * Checks the smoothing of the vertical speed, both from measured records and from pressures. The
 * filter keeps its state between calls, so an expectation rests on the updates before it. The last
 * argument is the present time in seconds; whether a record is new is told by its own time stamp.
 */
#include "sensors/core/VerticalSpeedFilter.h"

#include <gtest/gtest.h>

#include <limits>

#include "foundation/geo/aviation.h"
#include "foundation/geo/units.h"
#include "sensors/records/Pressure_Data.h"
#include "sensors/records/VerticalSpeed_Data.h"

TEST(VerticalSpeedFilter, HalvesTheOldValueEveryTwoSeconds) {
    VerticalSpeedFilter filter;
    VerticalSpeed_Data measured(4, 100);
    filter.update(nullptr, &measured, 10);
    EXPECT_EQ(filter.get(), 4);

    measured.verticalSpeed = 0;
    filter.update(nullptr, &measured, 12);
    EXPECT_EQ(filter.get(), 4) << "the record is still the old one";
    measured.timeStamp = 200;
    // 2 seconds after the 4 was taken, half of it is left: 4 / 2 + 0 / 2 = 2.
    filter.update(nullptr, &measured, 12);
    EXPECT_DOUBLE_EQ(filter.get(), 2);

    measured = {std::numeric_limits<double>::quiet_NaN(), 300};
    filter.update(nullptr, &measured, 13);
    EXPECT_DOUBLE_EQ(filter.get(), 2);

    // The stamp falls from 300 to 50, so the 5 is taken whole; a mixture with the old 2 would be
    // less.
    measured = {5, 50};
    filter.update(nullptr, &measured, 13.1);
    EXPECT_DOUBLE_EQ(filter.get(), 5) << "a recording was taken back to its start";
}

TEST(VerticalSpeedFilter, WorksWithTheAirPressure) {
    const auto atAltitude = [](double metres, std::uint32_t timeStamp) {
        return Pressure_Data(calcPressureFromAltitude(metres, standardPressure), false, timeStamp);
    };
    const VerticalSpeed_Data ignored(99, 1);
    VerticalSpeedFilter filter;
    filter.setDerivedFromPressure(true);

    // 256 below the end of 32 bits, so adding 1000 gives 744. That must still count as 1000 ms
    // later for 2 m of climb to become 2 m/s.
    constexpr std::uint32_t beforeTheClockWraps = 0xFFFFFF00;
    Pressure_Data pressure = atAltitude(1000, beforeTheClockWraps);
    filter.update(&pressure, &ignored, 10);
    EXPECT_EQ(filter.get(), 0);
    pressure = atAltitude(1002, beforeTheClockWraps + 1000);
    filter.update(&pressure, &ignored, 11);
    EXPECT_NEAR(filter.get(), 2, 1e-6);
    filter.update(&pressure, &ignored, 13);
    EXPECT_NEAR(filter.get(), 2, 1e-6);
    // There was no climb since the last pressure, so a rate of 0 brings the 2 down to 1.
    pressure = atAltitude(1002, beforeTheClockWraps + 3500);
    filter.update(&pressure, &ignored, 13.5);
    EXPECT_NEAR(filter.get(), 1, 1e-6);

    filter.update(nullptr, &ignored, 1000);
    EXPECT_NEAR(filter.get(), 99, 1e-6);
}
