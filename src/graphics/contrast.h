#pragma once

#include "foundation/irrlicht.h"

/// From 1, alike, to 21, black on white. By WCAG 2, which also says what small letters need.
double getContrast(irr::video::SColor one, irr::video::SColor other);
inline constexpr double readableContrast = 4.5;

/// Black or white: the one that stands out more from a colour, and is always readable with it.
irr::video::SColor getOpposite(irr::video::SColor colour);
