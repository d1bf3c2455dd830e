#pragma once

#include <algorithm>

#include "foundation/irrlicht.h"

/// Red, green and blue in X, Y and Z, in proportion to the amount of light.
using Light = irr::core::vector3df;

/// East, up and north in X, Y and Z. Metres, or a direction with the length 1.
using Vector = irr::core::vector3df;

inline float mix(float from, float to, float share) { return from + (to - from) * share; }
inline Light mix(const Light& from, const Light& to, float share) { return from + (to - from) * share; }
inline float clamped(float value) { return std::clamp(value, 0.0F, 1.0F); }

/// Rises gently from 0 at `low` to 1 at `high`, which may also be the lower one.
inline float rising(float low, float high, float value) {
    const float t = clamped((value - low) / (high - low));
    return t * t * (3 - 2 * t);
}

/// What a ray from the eye meets.
struct Spot {
    Vector place;
    Vector direction;  // from the eye
    float distance;
};
