#pragma once

#include <algorithm>
#include <cmath>

#include "foundation/irrlicht.h"

/// Half away from zero. What lies absurdly far off the screen stops where sums of two still fit an int.
inline int roundToPixel(double value) {
    constexpr double farthest = 1e9;
    return std::isnan(value) ? 0 : static_cast<int>(std::lround(std::clamp(value, -farthest, farthest)));
}

inline irr::core::vector2di roundToPixel(irr::core::vector2df point) {
    return {roundToPixel(point.X), roundToPixel(point.Y)};
}

inline irr::core::vector2df toFloat(irr::core::vector2di point) {
    return {static_cast<float>(point.X), static_cast<float>(point.Y)};
}

/// At a right angle to `v`, of no particular length.
inline irr::core::vector2df calcOrtho(irr::core::vector2df v) {
    if (std::abs(v.X) < std::abs(v.Y)) return {1, -v.X / v.Y};
    return {v.X == 0 ? 0 : -v.Y / v.X, 1};
}
