#pragma once

#include <cmath>

#include "foundation/irrlicht.h"

/// √(width × height) of the screen, in pixels: controls grow with it in both orientations alike.
inline double getScreenRoot(const irr::video::IVideoDriver& driver) {
    const irr::core::dimension2du& size = driver.getScreenSize();
    return std::sqrt(double(size.Width) * size.Height);
}
