#pragma once

#include "foundation/irrlicht.h"

/// Has the driver forget its copies of the mesh's buffers, which it knows by their address alone. To be called
/// before the mesh goes.
void removeMeshHardwareBuffers(irr::video::IVideoDriver& driver, const irr::scene::IMesh& mesh);
