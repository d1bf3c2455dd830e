#pragma once

#include <cmath>

#include "foundation/geo/ChartPosition.h"

/// False also for what is no number. Longitudes may count up to 360.
inline bool isOnEarth(const ChartPosition& position) {
    return std::abs(position.longitude) <= 360 && std::abs(position.latitude) <= 90;
}
