/*
 * Loads meshes through the scene's cache and manages their copies in the driver's hardware
 * buffers.
 */
#include "graphics/meshes.h"

using namespace irr;

scene::IMesh* getMeshHWMapped(scene::ISceneManager& scene, const io::path& file) {
    // Has to be asked before getMesh, which puts the file into the cache.
    const bool isKnown = scene.getMeshCache()->isMeshLoaded(file);
    scene::IAnimatedMesh* const loaded = scene.getMesh(file);
    scene::IMesh* const mesh = loaded ? loaded->getMesh(0) : nullptr;
    // Marking a known mesh dirty would have its unchanged buffers uploaded again.
    if (mesh && !isKnown) {
        mesh->setHardwareMappingHint(scene::EHM_STATIC);
        mesh->setDirty();
    }
    return mesh;
}

void removeMeshHardwareBuffers(video::IVideoDriver& driver, const scene::IMesh& mesh) {
    for (u32 i = 0; i < mesh.getMeshBufferCount(); ++i) driver.removeHardwareBuffer(mesh.getMeshBuffer(i));
}
