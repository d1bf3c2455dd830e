#pragma once

#include <cstdint>

// Altitudes in the info bytes of elements: -500 m to 9000 m in equal steps. What lies beyond gets the code of
// the nearer end.

/// The lower limit of an airspace.
std::uint16_t encode12BitAltitude(double metres);
/// Looks only at the low 12 bits, so it takes readKindInfo() as it is.
double decode12BitAltitude(unsigned code);

/// The top of an obstruction.
std::uint16_t encode16BitObstacleAltitude(double metres);
double decode16BitAltitude(unsigned code);
