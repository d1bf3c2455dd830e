#pragma once

#include "foundation/irrlicht.h"

namespace engine {

/// Keeps damaged PNG and JPEG files, and those that claim to be immense, from Irrlicht's loaders.
void guardImageLoaders(irr::IrrlichtDevice& device);

}  // namespace engine
