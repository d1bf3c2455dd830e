/*
 * Makes terrain tiles from a height function and moves a terrain manager through time without
 * waiting for real frames. addTerrain samples one square degree, then descends from the root of
 * the tile tree to that degree's leaf and updates each tile on the way, so all zoom levels agree.
 * With a manager at hand, its thread is paused meanwhile.
 */
#include "support/terrain.h"

#include <zlib.h>

#include <cmath>
#include <vector>

#include "foundation/clock.h"
#include "foundation/files/ByteWriter.h"
#include "foundation/math/angles.h"
#include "support/ProgramHome.h"
#include "terrain/TerrainManager.h"
#include "terrain/terrainFolder.h"
#include "terrain/tiles/MMTerrainNode.h"
#include "terrain/tiles/TileCache.h"
#include "terrain/tiles/tileFiles.h"

// Tests aren't optimised, so the loops over millions of samples use plain pointers.

namespace {

// Steps per degree at which the height function is asked, about 40,000 calls in all. The finer
// samples of the tiles are interpolated.
constexpr int coarseSteps = 200;
using CoarseGrid = std::vector<std::vector<double>>;  // rows from the north, with one to spare each way

// Row 0 is the northern edge and row 200 the southern one. Row and column 201 lie just outside, so
// that interpolation on the far edges still finds a neighbour.
CoarseGrid sample(int westDeg, int southDeg, const HeightFunction& getHeight) {
    CoarseGrid grid(coarseSteps + 2);
    for (int row = 0; row < coarseSteps + 2; ++row)
        for (int column = 0; column < coarseSteps + 2; ++column)
            grid[row].push_back(
                getHeight({westDeg + 1.0 * column / coarseSteps, southDeg + 1 - 1.0 * row / coarseSteps}));
    return grid;
}

/// Sets the samples of a node's tile that lie in the leaf.
void paint(HeightGrid& heights, const MMTerrainNode& node, ChartPosition leafCorner, const CoarseGrid& grid) {
    const ChartPosition corner = node.getNWEdge();
    // Samples per degree shrink as the tile widens: one that spans 4 degrees has tileSteps / 4.
    // Rounding removes the floating-point error of the edges.
    const double columnsPerDeg = tileSteps / std::round(node.getSEEdge().longitude - corner.longitude);
    const double rowsPerDeg = tileSteps / std::round(corner.latitude - node.getSEEdge().latitude);
    const long left = std::lround((leafCorner.longitude - corner.longitude) * columnsPerDeg);
    const long top = std::lround((corner.latitude - leafCorner.latitude) * rowsPerDeg);
    // Includes both ends, because neighbouring degrees share the samples on their border.
    for (int row = 0; row <= rowsPerDeg; ++row) {
        // At 400 rows per degree, row 3 has y = 1.5, halfway between the coarse rows 1 and 2.
        const double y = row * coarseSteps / rowsPerDeg, down = y - int(y);
        const double *north = grid[int(y)].data(), *south = grid[int(y) + 1].data();
        double line[coarseSteps + 2];
        // Interpolates from north to south once per row, which leaves the inner loop only the step
        // from west to east.
        for (int i = 0; i < coarseSteps + 2; ++i) line[i] = north[i] + (south[i] - north[i]) * down;
        std::int16_t* const samples = &heights[(top + row) * tileSide + left];
        for (int column = 0; column <= columnsPerDeg; ++column) {
            const double x = column * coarseSteps / columnsPerDeg, west = line[int(x)];
            samples[column] = std::int16_t(std::lround(west + (line[int(x) + 1] - west) * (x - int(x))));
        }
    }
}

}  // namespace

void addTerrain(const std::string& terrainFolder, int westDeg, int southDeg,
                const HeightFunction& getHeight) {
    const CoarseGrid grid = sample(westDeg, southDeg, getHeight);
    const int leafId = getLeafId(westDeg, southDeg);
    TileCache cache(terrainFolder, 1);
    MMTerrainNode root(cache);
    for (MMTerrainNode* node = &root;;) {
        MMData data = node->loadCorrespondingData(terrainFolder);
        // A tile that exists is loaded and painted over, so degrees added earlier stay in it. Only
        // a node without heights gets a new grid.
        if (!data.heights) data.heights = std::make_unique<HeightGrid>();
        paint(*data.heights, *node, {Angle0to360(westDeg), southDeg + 1.0}, grid);
        writeTileFast(terrainFolder, node->getId(), *data.heights);
        if (node->isLeaf()) return;
        // Relies on ids that count depth first, with subtrees of equal size. If each child's
        // subtree has 5 ids, leaf 17 below node 10 gives (17 - 10 - 1) / 5 = 1, the child with the
        // ids 16 to 20.
        node = &node->getChild((leafId - node->getId() - 1) / (node->getChild(0).countChildren() + 1));
    }
}

void addTerrain(TerrainManager& terrain, int westDeg, int southDeg, const HeightFunction& getHeight) {
    terrain.pauseThread(true);
    std::filesystem::create_directories(terrain.getTerrainPath());
    addTerrain(terrain.getTerrainPath(), westDeg, southDeg, getHeight);
    terrain.pauseThread(false);
}

std::string getTerrainFolder(const ProgramHome& home) {
    const std::string folder = home.path(".Aurilon/Terrain/");
    std::filesystem::create_directories(folder);
    return folder;
}

bool updateTerrainUntil(TerrainManager& terrain, const std::function<bool()>& condition) {
    // Static, so that time goes on from one call to the next and never jumps back for a manager
    // that is updated again.
    static std::uint32_t nowMs = 1'000'000'000;  // far from the clock that frames go by
    // The condition comes first: when it holds already, Update isn't called. The limit of 120
    // seconds is real time, unlike nowMs.
    for (const double end = getSecs() + 120; !condition(); delay(2)) {
        if (getSecs() > end) return false;
        terrain.Update(nowMs += 500);
    }
    return true;
}

void stopTerrain(TerrainManager& terrain) {
    terrain.pauseThread(true);
    int handOversLeft = 2;  // a request waits until its caller's last image is delivered
    // The counter is compared before it falls, so the condition sees 2, 1 and 0, and Update runs
    // exactly twice.
    updateTerrainUntil(terrain, [&] { return handOversLeft-- == 0; });
}

void writeTileFast(const std::string& terrainFolder, int id, const HeightGrid& heights) {
    // The most that zlib can need for this input. compress2 then replaces it with the size really
    // used.
    uLongf size = compressBound(sizeof heights);
    std::string packed(size, 0);
    ASSERT_EQ(compress2(reinterpret_cast<Bytef*>(packed.data()), &size,
                        reinterpret_cast<const Bytef*>(heights.data()), sizeof heights, Z_BEST_SPEED),
              Z_OK);
    ByteWriter file;
    // The file begins with the unpacked size in four bytes, followed by the zlib stream without
    // the unused rest of the buffer.
    file.little<std::int32_t>(sizeof heights);
    file.text({packed.data(), size});
    writeBytes(getTilePath(terrainFolder, id), file.getBytes());
}
