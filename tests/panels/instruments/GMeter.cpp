/*
 * Checks the load and the needle's angle that follow from a measured vertical acceleration.
 */
#include "panels/instruments/GMeter.h"

#include <gtest/gtest.h>

#include <cmath>

#include "panels/instruments/Flight.h"
#include "sensors/records/Acceleration_Data.h"

TEST(GMeterNeedle, PointsWhereTheScaleHasTheLoad) {
    // The load is the negative acceleration divided by 9.81. The needle turns 27 degrees per g
    // from -90 at zero, so 5 g are at -90 + 135 = 45; above that the scale is compressed and ends
    // at 90, however large the load.
    const struct {
        double downwards, g, angle;
    } cases[] = {{-9.81, 1, -63},  {0, 0, -90},       {19.62, -2, -144},
                 {-49.05, 5, 45},  {-98.1, 10, 87.8}, {-1e6, 1e6 / 9.81, 90},
                 {49.05, -5, -225}};
    const units::UnitConverter unitConverter(true);
    Flight flight(unitConverter);
    EXPECT_EQ(GMeter::getNeedle(flight.sensors).trust, Trust::None);
    for (const auto& [downwards, g, angle] : cases) {
        flight.measure(Acceleration_Data(0, downwards, 0));
        const auto needle = GMeter::getNeedle(flight.sensors);
        EXPECT_EQ(needle.trust, Trust::Good);
        EXPECT_NEAR(needle.g, g, 1e-9);
        EXPECT_NEAR(needle.angle, angle, 0.05) << g;
    }
    flight.measure(Acceleration_Data(0, std::nan(""), 0));
    EXPECT_EQ(GMeter::getNeedle(flight.sensors).trust, Trust::None);
}
