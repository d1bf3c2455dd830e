#include "bench/SampleFlight.h"
#include "bench/support.h"
#include "procedures/ProcedureManager.h"
#include "procedures/direct/DirectProcedure.h"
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
    plan.addProcedure(std::make_unique<DirectProcedure>(
        ChartPosition{10.2, 47.9}, plan.findProcedureFactorybyType(IProcedure::TYPE_DIRECT)));
    plan.setCurrentProcedure(0);
    ASSERT_TRUE(plan.calculateCourseList(true, false));

    Map3D view(context, {.options = {}, .useSkyBox = true});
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
    const irr::u32 textures = window.driver.getTextureCount();
    EXPECT_EQ(countAllocations(), 0);
    EXPECT_EQ(window.driver.getTextureCount(), textures);
}
