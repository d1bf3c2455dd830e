/*
 * Runs the update that builds the coarser terrain levels from the leaves, and checks its files and
 * the heights read through them. A test writes leaf tiles into the fixture's folder, runs
 * TerrainUpdate or finishTerrainFolder, and then asks the tree's root or opens single tiles. The
 * tree keeps a cache, which has to be cleared when files that were read have changed. The thread
 * budget is checked by itself, and its effect by comparing two folders byte for byte.
 */
#include <gmock/gmock.h>

#include "foundation/files/Logger.h"
#include "foundation/geo/geodesy.h"
#include "terrain/TerrainTree.h"
#include "terrain/terrainFolder.h"
#include "terrain/update/TerrainUpdate.h"

namespace fs = std::filesystem;

struct Levels : testing::Test, TerrainTree {
    static constexpr std::uint64_t muchMemory = 8'000'000'000;
    bool update(UpdateDisplay display = {}) {
        return TerrainUpdate(root, folder.path(), std::move(display)).OnUpdate(muchMemory, 8);
    }
};

TEST_F(Levels, GetAsManyThreadsAsProcessorAndMemoryAllow) {
    // Twice the cores are used up to 8 threads, or as many as there are cores if that is more: 7
    // gives 8, and 40 gives 40. Memory then limits each stage for itself: 536870912 bytes allow no
    // thread for the levels but still all 8 for the borders. A budget of 0 does not stop an
    // update, as the next test shows.
    const struct {
        std::uint64_t memory;
        int cores, cpu, levels, borders;
    } cases[] = {{1'000'000'000, 4, 8, 2, 8}, {536'870'912, 4, 8, 0, 8},
                 {muchMemory, 1, 2, 2, 2},    {muchMemory, 3, 6, 6, 6},
                 {muchMemory, 7, 8, 8, 8},    {muchMemory, 40, 40, 30, 40},
                 {400'000'000, 4, 8, 0, 0},   {0, 4, 8, 0, 0}};
    for (const auto& [memory, cores, cpu, levels, borders] : cases) {
        const ThreadBudget budget(root, memory, cores);
        EXPECT_EQ(std::tie(budget.cpuMaxThreads, budget.maxThreadCount, budget.maxSyncThreadCount),
                  std::tie(cpu, levels, borders))
            << memory << " bytes, " << cores << " cores";
    }
}

TEST_F(Levels, AreMeansWithTheirNeighboursBordersWhateverTheThreads) {
    TerrainTree alone;
    for (TerrainTree* tree : {static_cast<TerrainTree*>(this), &alone}) {
        MMData west = makeFlat(100);
        west.at(5, 10) = voidHeight, west.at(5, 11) = 15;
        tree->write(find(10, 47, 11, 46), west);
        tree->write(find(11, 47, 12, 46), makeFlat(200));
        tree->write(find(12, 47, 13, 46), makeFlat(300));
        tree->write(find(10, 46, 11, 45), makeFlat(-401));
        tree->write(find(12, 46, 13, 45), makeFlat(500));
        writeBytes(tree->getPath(find(13, 47, 14, 46)), "damaged");
    }
    const std::string leafFile = readBytes(getPath(find(11, 47, 12, 46)));
    ASSERT_TRUE(update());

    const MMData pair = load(find(10, 47, 12, 46));
    // Two leaf columns make one here, so column 599 is the last of the western leaf and 600 the
    // first of the eastern. The 8 is the mean of 15 and a void, counted as 0, rounded up. The last
    // row and column come from the neighbours to the south and east, the corner from the one
    // between them, and a missing neighbour gives 0.
    const struct {
        int row, column, height;
    } samples[] = {{0, 0, 100},    {1199, 599, 100},  {0, 600, 200},   {1199, 1199, 200}, {5, 5, 8},
                   {0, 1200, 300}, {1199, 1200, 300}, {1200, 0, -401}, {1200, 1199, 0},   {1200, 1200, 500}};
    for (const auto& [row, column, height] : samples)
        EXPECT_EQ(pair.at(row, column), height) << row << ", " << column;
    EXPECT_EQ(load(find(12, 47, 14, 46)).at(600, 900), 0) << "the damaged leaf";
    for (const double density : {200., 100., 30., 6., 2., 0.1, 0.})
        EXPECT_EQ(root.getHeight({11.5, 46.5}, density, true, false), 200) << density;
    EXPECT_EQ(readBytes(getPath(find(11, 47, 12, 46))), leafFile);
    // After the leading 0 the finer levels come first and the root, with its id 0, last. Leaves
    // are not listed.
    EXPECT_THAT(readBytes(folder.path("common.ti")),
                testing::MatchesRegex("0\n([0-9]+\n){10}26631\n0\n"));  // levels 5 to 2: 4, 4, 1, 1

    // With no memory and one core the files must be the same to the byte, so the result may not
    // depend on how the work is shared out.
    ASSERT_TRUE(TerrainUpdate(alone.root, alone.folder.path()).OnUpdate(0, 1));
    EXPECT_EQ(listTiles(alone.folder.path()), listTiles(folder.path()));
    for (const auto& file : fs::directory_iterator(folder.path()))
        EXPECT_TRUE(readBytes(file.path()) == readBytes(alone.folder.path() / file.path().filename()))
            << file;
}

TEST_F(Levels, KeepEverySummitForWideAreas) {
    MMData data = makeFlat(100);
    data.at(333, 777) = 4000;
    write(find(8, 48, 9, 47), data);
    write(find(6, 47, 7, 46), makeFlat(-5));
    const auto getHighest = [this](ChartPosition middle, double side) {
        return root.getHighest(middle, {side, side}, side);
    };
    const ChartPosition summit{8 + 777 / 1200., 48 - 333 / 1200.};
    for (const bool isOld : {false, true}) {
        if (isOld) {  // as earlier versions of the program leave a folder
            for (const int id : listTiles(folder.path())) fs::remove(getSummitsPath(folder.path(), id));
            cache.clear();
            // Without the summit files the means of the coarser levels answer, and these have
            // flattened the single sample of 4000.
            EXPECT_LT(getHighest(summit, 30000), 1000);
            ASSERT_TRUE(TerrainUpdate(root, folder.path()).addSummits(muchMemory, 8));
        } else {
            ASSERT_TRUE(update());
        }
        cache.clear();
        for (const double side : {10., 700., 1500., 3000., 6000., 30000., 200000.})
            EXPECT_EQ(getHighest(summit, side), 4000) << side;
        // Five sides further west the box must give the plain again, so a coarse summit may not
        // spill over that far.
        for (const double side : {700., 1500., 3000.})
            EXPECT_EQ(getHighest({summit.longitude - 5 * side / metresPerDegree, summit.latitude}, side), 100)
                << side;
        EXPECT_EQ(getHighest({6.5, 46.5}, 3000), -5);
    }

    fs::remove(getPath(find(8, 48, 9, 47)));
    ASSERT_TRUE(update());
    cache.clear();
    EXPECT_EQ(getHighest(summit, 6000), 0);
}

TEST_F(Levels, RepeatLongitude0At360) {
    write(find(0, 48, 1, 47), makeFlat(70));
    write(find(359, 48, 360, 47), makeFlat(30));
    ASSERT_TRUE(finishTerrainFolder(folder.path()));
    // The rows all lie at 47.5 degrees north and the seam at 360 degrees. The root spans 400
    // degrees in 1200 steps, which puts 360 on column 1080; in the node from 352 to 368 it is
    // column 600.
    const struct {
        MMTerrainNode& node;
        int row, seam;
    } cases[] = {{root, 315, 1080},
                 {find(320, 60, 400, 20), 375, 600},
                 {find(352, 52, 368, 44), 675, 600},
                 {find(352, 48, 360, 44), 150, 1200},
                 {find(356, 48, 360, 46), 300, 1200},
                 {find(358, 48, 360, 47), 600, 1200}};
    for (const auto& [node, row, seam] : cases) {
        SCOPED_TRACE(node.getId());
        const MMData data = load(node);
        EXPECT_EQ(data.at(row, seam - 1), 30);
        EXPECT_EQ(data.at(row, seam), 70);
        // A seam in the last column has nothing to its right. In the wider nodes the column at 360
        // and the next one repeat the land from 0 on, and the one after them stays 0.
        if (seam == tileSteps) continue;
        EXPECT_EQ(data.at(row, seam + 1), 70);
        EXPECT_EQ(data.at(row, seam + 2), 0);
    }
    EXPECT_EQ(readBytes(folder.path("dirty.ini")).find('1'), std::string::npos);
}

TEST_F(Levels, WithoutLeavesAreNotUsed) {
    MMTerrainNode& stale = find(8, 48, 10, 47);
    write(stale, makeFlat(5));
    ASSERT_TRUE(update());
    EXPECT_FALSE(load(stale).heights);
    EXPECT_EQ(readBytes(folder.path("common.ti")), "0\n");
}

TEST_F(Levels, StayInUseAfterACancel) {
    addTerrain(folder.path(), 8, 47, [](ChartPosition) { return 400; });
    int frames = 0;
    UpdateDisplay display;
    // Returning true cancels, so the update ends at its first frame, and the levels that were
    // there before must go on answering.
    display.showProgress = [&frames](const std::wstring& text, double) {
        EXPECT_TRUE(text.starts_with(L"Calculating terrain levels. This will take some time.\nYour CPU"));
        return ++frames > 0;
    };
    EXPECT_FALSE(update(display));
    EXPECT_EQ(frames, 1);
    EXPECT_TRUE(fs::exists(folder.path("common.ti")));
    for (const double density : {100., 30., 6., 2., 0.1, 0.})
        EXPECT_EQ(root.getHeight({8.5, 47.5}, density, true, false), 400) << density;
}

TEST_F(Levels, ThatCantBeSavedKeepTheFolderDirty) {
    write(find(8, 48, 9, 47), makeFlat(5));
    // A folder in the place of the tile file makes writing fail for this one node, the parent of
    // the leaf.
    fs::create_directory(folder.path("27859.terr"));
    const Logger log(folder.path("/"));
    EXPECT_FALSE(isTerrainDirty(folder.path()));
    EXPECT_FALSE(finishTerrainFolder(folder.path()));
    EXPECT_TRUE(isTerrainDirty(folder.path()));
    EXPECT_THAT(readBytes(folder.path("log.txt")),
                testing::HasSubstr("Error writing file: " + folder.path("27859.terr")));
    EXPECT_TRUE(load(root).heights) << "the others are written";
}
