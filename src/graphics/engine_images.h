#pragma once

#include "foundation/irrlicht.h"

namespace engine {

/// Keeps damaged PNG and JPEG files, those that claim to be immense, and all other formats from Irrlicht's
/// loaders.
void guardImageLoaders(irr::IrrlichtDevice& device);

}  // namespace engine
