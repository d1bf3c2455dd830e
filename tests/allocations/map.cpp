// A map that follows the aircraft over a chart that it has drawn.

#include "bench/support.h"
#include "map2d/MapProgram.h"
#include "support/terrain.h"

using FollowingMap = MapProgram;

TEST_F(FollowingMap, AllocatesNothingAndOpensNoFile) {
    spots.withLabels = true;
    std::vector<std::pair<std::string, ChartPosition>> many;
    // The spots form a grid of ten by ten, 60 pixels apart across and 40 down: number 37 lies at
    // {420, 120}.
    for (int i = 0; i < 100; ++i) many.emplace_back("SPOT", positionAt({60 * (i % 10), 40 * (i / 10)}));
    installSpots(many);
    solveLabels();
    stopTerrain(*context.terrainManager);
    spots.calls.clear();

    long own = 0, files = 0;
    for (int i = 0; i < 10; ++i) {
        flyTo({start.longitude + i * 0.002, start.latitude}, 90);
        // Both counters are read after flyTo, so that moving the aircraft doesn't count, but the
        // frame in wait does.
        const long ownBefore = allocations - irrlichtAllocations, filesBefore = openedFiles;
        wait(0.04);
        own += allocations - irrlichtAllocations - ownBefore;
        files += openedFiles - filesBefore;
    }
    EXPECT_EQ(own, 0) << "apart from those of Irrlicht's GUI elements";
    EXPECT_EQ(files, 0);
    EXPECT_TRUE(spots.calls.empty());
    // The labels must still be there, or a map that draws nothing would pass.
    EXPECT_EQ(parts().labels.getBoxes().size(), 100u);
}
