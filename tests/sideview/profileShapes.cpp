/*
 * Compares the upper and lower edge of an airspace's box with heights worked out beforehand, for
 * limits given above sea level, above ground and as flight levels.
 */
#include "sideview/profileShapes.h"

#include <gtest/gtest.h>

#include "charts/elements/AirspaceElement.h"
#include "foundation/geo/units.h"

TEST(AirspaceBox, LiesWhereTheAltimeterFindsTheLimits) {
    PointCall call(nullptr, 3, 1, 3000);
    call.heights = {100, 300, 200};
    const ProfileFrame frame{.area = {0, 0, 300, 1000}, .sampleCount = 3, .altitudeRange = 5000};
    AirspaceElement airspace;
    airspace.bottomFt = 5000;
    airspace.topFt = 10000;
    // 5000 and 10000 feet are 1524 and 3048 m. Above ground, the bottom adds the lowest height,
    // 100, and the top the highest, 300. Flight levels sink with the pressure.
    const struct {
        AirspaceElement::AltitudeReference reference;
        double pressure, bottom, top;  // hPa, metres
    } cases[] = {{AirspaceElement::MSL, 970, 1524, 3048},
                 {AirspaceElement::AGL, 970, 1624, 3348},
                 {AirspaceElement::FL, 1013.25, 1524, 3048},
                 {AirspaceElement::FL, 970, 1167, 2704},
                 {AirspaceElement::FL, 1040, 1735, 3251}};
    for (const auto& [reference, pressure, bottom, top] : cases) {
        airspace.bottomReference = airspace.topReference = reference;
        const irr::core::recti box = getAirspaceBox(frame, call, {0, 0, 2}, airspace, pressure);
        // A pixel is 5000 / 1000 = 5 m, so this allows 10 m.
        EXPECT_NEAR(box.LowerRightCorner.Y, frame.getY(bottom), 2) << reference << " at " << pressure;
        EXPECT_NEAR(box.UpperLeftCorner.Y, frame.getY(top), 2) << reference << " at " << pressure;
    }
}
