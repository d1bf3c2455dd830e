/*
 * Checks that loading a mesh marks its buffers as static once, and that asking for the cached mesh
 * again leaves a changed hint alone.
 */
#include "graphics/meshes.h"

#include "support/TestWindow.h"

using namespace irr;

TEST(Meshes, StayOnTheGraphicsCardOnceTheyAreRead) {
    TestWindow window;
    scene::ISceneManager& scene = *window.device.getSceneManager();
    const char* const file = AURILON_HOME "/media/plane.b3d";
    EXPECT_EQ(getMeshHWMapped(scene, "none.b3d"), nullptr);
    scene::IMesh* const mesh = getMeshHWMapped(scene, file);
    ASSERT_TRUE(mesh && mesh->getMeshBufferCount() > 0);
    EXPECT_EQ(mesh->getMeshBuffer(0)->getHardwareMappingHint_Vertex(), scene::EHM_STATIC);
    EXPECT_EQ(mesh->getMeshBuffer(0)->getHardwareMappingHint_Index(), scene::EHM_STATIC);

    mesh->setHardwareMappingHint(scene::EHM_NEVER);  // somebody knows better
    EXPECT_EQ(getMeshHWMapped(scene, file), mesh);
    EXPECT_EQ(mesh->getMeshBuffer(0)->getHardwareMappingHint_Vertex(), scene::EHM_NEVER);
    // This needs the mesh and the driver, so it comes before the cache is cleared, which may free
    // the mesh.
    removeMeshHardwareBuffers(window.driver, *mesh);
    scene.getMeshCache()->clear();
}
