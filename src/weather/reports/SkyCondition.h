#pragma once

#include "weather/reports/groups.h"

/// A METAR, its trend included, reduced to what the weather box on the map shows.
struct SkyCondition {
    static constexpr int noLayer = 1000000000;

    bool isSkyTold = false;  // else neither cover nor ceiling mean anything

    // The lowest broken or overcast layer below 20,000 ft, else the lowest of any cover
    Ceiling::Type cover = Ceiling::SKY_CLEAR;
    int ceilingFeet = noLayer;  // above ground; -1 where the report says that there are no clouds

    // The last observed wind with a fixed direction. That of a trend does not blow yet
    float windDirection = 0;  // degrees
    float windSpeed = 0;      // knots

    bool night = false;
    bool reducedVisibility = false;  // fog and the like, or less than 5 km
    bool heavy = false;              // or showers
    bool freezing = false;
    bool rain = false;  // or drizzle
    bool snow = false;  // or any other frozen precipitation
    bool thunderstorm = false;
};
