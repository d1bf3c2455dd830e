#pragma once

#include "SampleAircraft.h"
#include "foundation/geo/units.h"
#include "procedures/course/flatMap.h"

/// The beginning of the runway that the routes start from.
constexpr ChartPosition runway{10.009, 47.8565};
constexpr double runwayHeading = 56.1;
constexpr double runwayAltitude = 2099 * metresPerFoot;

inline ChartPosition locate(double forward, double right) {
    return fromFlat(runway, directionOf(runwayHeading) * forward + directionOf(runwayHeading + 90) * right);
}

constexpr RoutePoint at(double forward, double right, double heightFt, double speedKn) {
    return {forward, right, heightFt * metresPerFoot, speedKn * metresPerSecondPerKnot};
}

/// Take-off, a circuit, a round trip, landing, and back along the taxiway.
inline const std::vector<RoutePoint> ownRoute = {
    at(10, 0, 0, 5),
    at(2100, 0, 800, 72),
    at(2500, -1800, 1000, 80),
    at(-1200, -2000, 1000, 90),
    at(-3500, -5000, 2000, 100),
    at(-9000, -3500, 2500, 110),
    at(-9500, 2500, 2000, 110),
    at(-5200, 2400, 1000, 85),
    at(-3600, 0, 620, 70),
    at(0, 0, 50, 65),
    at(350, 0, 0, 60),
    at(780, 0, 0, 15),
    at(960, 0, 0, 8),
    at(960, 40, 0, 8),
    at(60, 40, 0, 25),
    at(10, 40, 0, 8),
};

/// The other way round, and a little higher.
inline const std::vector<RoutePoint> oppositeRoute = {
    at(-9500, 2700, 2100, 105),
    at(-9000, -3650, 2400, 105),
    at(-3500, -5150, 2400, 105),
    at(2000, 7500, 2100, 105),
};

/// Circles under a cloud.
inline const std::vector<RoutePoint> gliderRoute = {
    at(-9000, -1000, 3000, 50),
    at(-8800, -800, 3000, 50),
    at(-9000, -600, 3000, 50),
    at(-9200, -800, 3000, 50),
};
