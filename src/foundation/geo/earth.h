#pragma once

#include <cmath>

#include "foundation/geo/ChartPosition.h"

/// False also for what is no number. Longitudes may be counted from 0 to 360, and the geometry around a place
/// counts them on beyond that.
inline bool isOnEarth(const ChartPosition& position) {
    return std::abs(position.longitude) <= 540 && std::abs(position.latitude) <= 90;
}
