/*
 * Renders the view ahead over flat terrain with a direct route in the plan. Data, terrain and
 * route must be in place before the view is built and drawn, and the first ten frames may still
 * allocate.
 */
#include "bench/SampleFlight.h"
#include "bench/support.h"
#include "procedures/ProcedureManager.h"
#include "procedures/flyDirectTo.h"
#include "sensors/core/SensorManager.h"
#include "support/TestWindow.h"
#include "support/terrain.h"
#include "terrain/TerrainManager.h"
#include "view3d/Map3D.h"

TEST(ViewAheadFrame, AllocatesNothing) {
    TestWindow window;
    SampleFlight flight(window.device);
    Context& context = flight.getContext();
    flight.report();
    context.sensorManager->Update();
    TerrainManager& terrain = *context.terrainManager;
    addTerrain(terrain, 10, 47, [](ChartPosition) { return 100; });
    ASSERT_TRUE(updateTerrainUntil(terrain, [&] { return !terrain.isWholeMeshUndefined(); }));
    ProcedureManager& plan = *context.procedureManager;
    ASSERT_TRUE(flyDirectTo(plan, ChartPosition{10.2, 47.9}));

    Map3D view(context, {.options = {}, .useSkyBox = true});
    // Sensors and plan are updated before the counter is read, so that the count covers nothing
    // but the call of render.
    const auto countAllocations = [&] {
        long own = 0;
        for (int i = 0; i < 10; ++i) {
            flight.report();
            context.sensorManager->Update();
            plan.Update(false);
            engine::beginFrame(window.driver, 0xff000000);
            const long before = allocations - irrlichtAllocations;
            view.render({0, 0, 400, 440});
            own += allocations - irrlichtAllocations - before;
            window.driver.endScene();
        }
        return own;
    };
    countAllocations();
    // The number of textures is taken after the first round, since a texture made in each frame
    // would be a leak that the other counter may not show.
    const irr::u32 textures = window.driver.getTextureCount();
    EXPECT_EQ(countAllocations(), 0);
    EXPECT_EQ(window.driver.getTextureCount(), textures);
}
