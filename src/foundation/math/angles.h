#pragma once

#include <cstdint>

#include "foundation/irrlicht.h"

// Angles are in degrees.

/// Not quite 180/π. The whole system converts with this value, so keep to it.
inline constexpr double degreesPerRadian = 57.29577950560105;

/// 0 up to, but never, 360.
double Angle0to360(double angle);

/// As Angle0to360(), but 360 itself stays 360.
double Angle360(double angle);

/// -180 to 180; both ends stay what they are.
double Angle180(double angle);
irr::core::vector3d<double> Angle180(const irr::core::vector3d<double>& angles);

/// -90 to 90: beyond a pole the latitude comes down on the other side.
double Latitudinize(double angle);

/// How far `longitude` lies east of `reference`, -180 to 180.
double transformLongitude(double longitude, double reference);

/// a - b, -180 to 180. The angles must lie within one turn of each other.
double AngleDiff(double a, double b);

/// The angle between two headings, 0 to 180. They must lie within one turn of each other.
double headingDiff(double a, double b);

/// Weight of a sample that lies `x` away from the middle of a bell curve: 1 in the middle, never normalised.
double gauss(double x, double sigma);

/// Milliseconds between two readings of the 32-bit clock, right across its wrap after 49.7 days.
/// Never negative, whichever reading is the later one.
std::int32_t TimeDiff(std::uint32_t a, std::uint32_t b);
