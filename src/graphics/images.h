#pragma once

#include "foundation/irrlicht.h"

/// The colour between pixels: the nearer of the four around the place count more, those outside the image
/// not at all. Transparent black where none is left.
irr::video::SColor getInterpolatedColor(const irr::video::IImage& image, double x, double y);
