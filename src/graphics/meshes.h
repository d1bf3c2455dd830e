#pragma once

#include "foundation/irrlicht.h"

/// The mesh of a file, which is read once and then stays on the graphics card. It belongs to the scene's mesh
/// cache. Null when there is none.
irr::scene::IMesh* getMeshHWMapped(irr::scene::ISceneManager& scene, const irr::io::path& file);

/// Has the driver forget its copies of the mesh's buffers, which it knows by their address alone. To be
/// called before the mesh goes.
void removeMeshHardwareBuffers(irr::video::IVideoDriver& driver, const irr::scene::IMesh& mesh);
