// A frame with a message that stays the same allocates nothing, apart from Irrlicht's own elements and
// lights.

#include "bench/support.h"
#include "panels/instruments/Flight.h"
#include "sensors/records/Altitude_Data.h"
#include "sensors/records/Position_Data.h"
#include "support/RunningProgram.h"
#include "support/terrain.h"
#include "terrain/TerrainManager.h"

class PanelFrame : public RunningProgram {
protected:
    void draw() {
        engine::beginFrame(window.driver, context.skin->getBackgroundColor());
        panels.Render();
        panels.renderPagePreview({0, 450, 40, 480}, 1);
        panels.RenderAfterGUI();
        window.driver.endScene();
    }

    long countAllocations() {
        for (int i = 0; i < 3; ++i) draw();
        const long before = allocations - irrlichtAllocations;
        for (int i = 0; i < 10; ++i) draw();
        return allocations - irrlichtAllocations - before;
    }
};

TEST_F(PanelFrame, AllocatesNothing) {
    // Once, and with memory: the map's request goes to the terrain thread, and the first wide mesh is logged.
    Flight flight(*context.sensorManager);
    flight.measure(Position_Data(10, 50, 0));
    flight.measure(Altitude_Data(1000, 0));
    draw();
    TerrainManager& terrain = *context.terrainManager;
    ASSERT_TRUE(
        updateTerrainUntil(terrain, [&] { return terrain.getActiveMesh() && terrain.getActiveWideMesh(); }));

    EXPECT_EQ(countAllocations(), 0);
    panels.setMessage(this, L"TRAFFIC WARNING:\n<0.5NM +250ft  ADS-B 1x", PanelManager::RED, -1);
    EXPECT_EQ(countAllocations(), 0);
    panels.removeMessage(this);  // and fades
    EXPECT_EQ(countAllocations(), 0);
}
