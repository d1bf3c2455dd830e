#include "graphics/meshes.h"

void removeMeshHardwareBuffers(irr::video::IVideoDriver& driver, const irr::scene::IMesh& mesh) {
    for (irr::u32 i = 0; i < mesh.getMeshBufferCount(); ++i)
        driver.removeHardwareBuffer(mesh.getMeshBuffer(i));
}
