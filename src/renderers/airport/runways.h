#pragma once

#include <algorithm>

#include "charts/elements/AirportElement.h"

/// Up to this length a runway is a helicopter's pad.
inline constexpr int longestPadFt = 150;

inline bool isHard(const Runway& runway) {
    return runway.surface == Runway::SOLID || runway.surface == Runway::CRACKED;
}

inline bool isWater(const Runway& runway) { return runway.surface == Runway::WATER; }
