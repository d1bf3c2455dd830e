#pragma once

#include "foundation/irrlicht.h"

/// Resizes the window as its user would. False when it doesn't take its new size.
bool resizeWindow(irr::IrrlichtDevice& device, irr::core::dimension2du size);
