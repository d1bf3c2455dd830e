/*
 * Times the steps by which terrain reaches the screen: starting the thread, finishing a folder,
 * reading a tile, building both meshes and filling an image. Apart from the start of the thread,
 * they work on one artificial tile, which Mountains writes to a temporary folder at first use and
 * deletes at the end of the program. The mesh manipulator and the images come from a device with
 * the null driver, so no display is needed.
 */
#include <benchmark/benchmark.h>
#include <unistd.h>

#include <cmath>
#include <filesystem>

#include "foundation/Counted.h"
#include "terrain/ImageCall.h"
#include "terrain/TerrainThread.h"
#include "terrain/terrainFolder.h"
#include "terrain/tiles/MMTerrainNode.h"
#include "terrain/tiles/TileCache.h"
#include "terrain/tiles/tileFiles.h"

using namespace irr;

namespace {

/// One tile of rough mountains north-east of 8° east, 47° north, with all its levels.
struct Mountains {
    Mountains() {
        MMData data{std::make_unique<HeightGrid>()};
        // The waves and the roughness add up to at most 908 around 1500, so heights stay between
        // 592 and 2408 and fit into 16 bits.
        for (int row = 0; row < tileSide; ++row)
            for (int column = 0; column < tileSide; ++column)
                data.at(row, column) = std::int16_t(
                    1500 + 900 * std::sin(row / 41.) * std::cos(column / 29.) + 8 * std::sin(row * column));
        std::filesystem::create_directory(folder);
        // The tile has to be written before the folder is finished. If either fails there is
        // nothing to measure, so the program ends.
        if (!writeLeafTile(folder, 8, 47, *data.heights) || !finishTerrainFolder(folder)) std::abort();
    }
    ~Mountains() { std::filesystem::remove_all(folder); }

    // The order of the members matters: the cache is made with the folder's name and the root with
    // the cache. Both exist before the constructor's body has written the tile.
    const std::string folder =
        std::filesystem::temp_directory_path() / ("aurilon-terrain-" + std::to_string(getpid()));
    TileCache cache{folder, 22};
    MMTerrainNode root{cache};
};

Mountains& getMountains() {
    // Made once, by whichever benchmark asks first, so its cost must fall outside the timed loops:
    // the callers fetch it before them.
    static Mountains mountains;
    return mountains;
}

IrrlichtDevice& getDevice() {
    static IrrlichtDevice* const device = createDevice(video::EDT_NULL);
    return *device;
}

const scene::IMeshManipulator& getManipulator() {
    return *getDevice().getSceneManager()->getMeshManipulator();
}

}  // namespace

static void startTerrain(benchmark::State& state) {
    const scene::IMeshManipulator& manipulator = getManipulator();
    for (auto _ : state) {
        TileCache cache("", 22);
        MMTerrainNode root(cache);
        // The thread is declared last and so destroyed first, while the root and the cache it was
        // given still exist. Its end is part of the measured time.
        const TerrainThread thread(root, cache, manipulator, 181);
    }
}
// Real time includes what this thread spends waiting for the other one, which its own processor
// time would leave out.
BENCHMARK(startTerrain)->Unit(benchmark::kMillisecond)->UseRealTime();

static void finishTerrainOfOneTile(benchmark::State& state) {
    const std::string& folder = getMountains().folder;
    // The constructor of Mountains has finished this folder once already, so each iteration
    // repeats the work on a finished folder.
    for (auto _ : state) benchmark::DoNotOptimize(finishTerrainFolder(folder));
}
BENCHMARK(finishTerrainOfOneTile)->Unit(benchmark::kMillisecond)->UseRealTime();

static void loadTerrainTile(benchmark::State& state) {
    const std::string path = getTilePath(getMountains().folder, getLeafId(8, 47));
    // One grid serves all iterations, so its allocation is not measured.
    const auto heights = std::make_unique<HeightGrid>();
    for (auto _ : state) benchmark::DoNotOptimize(readTile(path, *heights));
}
BENCHMARK(loadTerrainTile)->Unit(benchmark::kMillisecond);

static void buildBothTerrainMeshes(benchmark::State& state) {
    TerrainMeshBuilder builder(getMountains().root, getManipulator(), 181);
    TerrainMesh near, wide;
    for (auto _ : state) {
        // Builder and meshes are kept between iterations, so the builder is told to forget first;
        // otherwise later rounds could find their work already done.
        builder.forgetBuilds();
        builder.buildNearMesh(near, {8.5, 47.5}, 3000);
        builder.buildWideMesh(wide, {8.5, 47.5});
    }
}
BENCHMARK(buildBothTerrainMeshes)->Unit(benchmark::kMillisecond)->Iterations(10);

static void fillTerrainImage(benchmark::State& state) {
    // The side is 256 or 1024 pixels, so the second run fills sixteen times as many.
    const auto side = static_cast<u32>(state.range(0));
    const Counted<video::IImage> image(
        getDevice().getVideoDriver()->createImage(video::ECF_A8R8G8B8, {side, side}));
    MMTerrainNode& root = getMountains().root;
    // The area from 8.1 to 8.9 east and 47.2 to 47.8 north lies wholly inside the one tile that
    // exists.
    for (auto _ : state)
        ImageCall{nullptr, {8.1, 47.8}, {8.9, 47.2}, image.get()}.fill(root, [] { return true; });
}
BENCHMARK(fillTerrainImage)->Unit(benchmark::kMillisecond)->Arg(256)->Arg(1024);
