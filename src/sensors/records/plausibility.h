#pragma once

#include <cmath>

#include "foundation/geo/earth.h"

// What devices, recordings and other displays tell may be any bits.

/// False for what isn't a number, and for what nothing on board measures in any unit. One such value would
/// spoil everything that is smoothed with it.
template <class... Values>
bool areMeasurements(Values... values) {
    return ((std::abs(values) <= 1e6) && ...);
}

/// In metres. No altimeter setting goes with more, and no land lies deeper.
inline bool isAltitude(double altitude) {
    constexpr double lowest = -1000, endOfAtmosphere = 44330;
    return altitude > lowest && altitude < endOfAtmosphere;
}

inline bool isPosition(double longitude, double latitude) { return isOnEarth({longitude, latitude}); }
