#pragma once

#include <algorithm>
#include <array>
#include <string_view>

#include "charts/elements/AirportElement.h"

/// By Runway::Surface, as in ini files.
inline constexpr std::array<std::string_view, Runway::UNKNOWN> surfaceWords = {"SOLID", "CRACKED", "GRASS",
                                                                               "WATER"};

/// Up to this length a runway is a helicopter's pad.
inline constexpr int longestPadFt = 150;

/// A negative length passes.
inline bool isLongerThanAPad(const Runway& runway) {
    return runway.lengthFt < 0 || runway.lengthFt > longestPadFt;
}

inline bool isHard(const Runway& runway) {
    return runway.surface == Runway::SOLID || runway.surface == Runway::CRACKED;
}

inline bool isWater(const Runway& runway) { return runway.surface == Runway::WATER; }
