#pragma once

#include <span>

#include "foundation/irrlicht.h"

/// Whether a ray from the point crosses the closed outline an odd number of times. Any unit will do, and the
/// outline may repeat points.
bool isInsidePolygon(std::span<const irr::core::vector2d<double>> polygon, irr::core::vector2d<double> point);
