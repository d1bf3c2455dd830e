#pragma once

#include <span>

#include "foundation/irrlicht.h"

/// Lets several rays vote, since one alone errs where it grazes the outline. The box lies around the polygon.
/// Coordinates are metres: crossings of neighbouring edges within 2 m count as one.
bool isInsidePolygon(std::span<const irr::core::vector2d<double>> polygon, irr::core::vector2d<double> point,
                     irr::core::vector2d<double> boxMin, irr::core::vector2d<double> boxMax, int rays);
