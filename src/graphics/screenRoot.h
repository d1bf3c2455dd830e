#pragma once

#include <cmath>

#include "foundation/irrlicht.h"

/// √(width × height) of the screen, in pixels: controls grow with it in both orientations alike.
inline double getScreenRoot(const irr::video::IVideoDriver& driver) {
    const irr::core::dimension2du& size = driver.getScreenSize();
    return std::sqrt(double(size.Width) * size.Height);
}

/// A button that a finger can hit, as parts of the screen root.
inline constexpr double buttonWidthPerRoot = 0.12649, buttonHeightPerRoot = 0.049410625;
