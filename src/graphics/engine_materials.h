#pragma once

#include "foundation/irrlicht.h"

// Between the engine's own files.
namespace engine {

/// Gives a new driver the layer's own material types.
void addBlending(irr::video::IVideoDriver& driver);

/// Upper limit for drawBuffer().
extern irr::u8 maxAnisotropy;

}  // namespace engine
