/*
 * Checks what passes between the terrain manager, its thread and the panels: requests go out in
 * one exchange, and meshes, images, profiles and elevations come back in a later one. The first
 * tests drive a bare thread over computed ground, the next run the manager inside a whole program,
 * and the last start a program over a prepared terrain folder. As the work happens on another
 * thread, they wait for conditions or pause it.
 */
#include <gmock/gmock.h>

#include <semaphore>

#include "foundation/clock.h"
#include "foundation/files/files.h"
#include "panels/IPanelFactory.h"
#include "procedures/ownAircraft.h"
#include "sensors/core/SensorManager.h"
#include "sensors/records/Position_Data.h"
#include "support/RunningProgram.h"
#include "support/ownMounts.h"
#include "terrain/ComputedGround.h"
#include "terrain/TerrainManager.h"
#include "terrain/TerrainThread.h"
#include "terrain/TerrainTree.h"
#include "terrain/terrainFolder.h"
#include "terrain/tiles/tileFiles.h"

using namespace irr;
using testing::ElementsAre;

namespace {

/// All that the terrain manager tells a panel.
struct Listener : IPanel, ITerrainPointCallback {
    std::string getName() const override { return "Listener"; }
    void render(const core::recti&) override {}
    bool processEvent(const SEvent&) override { return true; }
    void OnPageChange() override {}

    // Keeps the kind and the highest height, cut to whole metres. On ground that rises to the
    // east, that number tells which request the answer belongs to.
    void OnTerrainImageResult(const ChartPosition&, const ChartPosition&, video::IImage*, bool, float, float,
                              float highest) override {
        notes.push_back("image " + std::to_string(int(highest)));
    }
    void OnPointCallResult(std::unique_ptr<PointCall> call) override {
        notes.push_back("profile " + std::to_string(int(call->maxHeight)));
    }

    std::vector<std::string> notes;
};

// The panel belongs to the caller of createPanel. The reference to a pointer in the test lets the
// test reach it all the same.
struct ListenerFactory : IPanelFactory {
    ListenerFactory(Context& context, Listener*& made) : IPanelFactory(context), made(made) {}
    std::string getName() const override { return "Listener"; }
    void loadSetupFromIni(const IniFile&, const std::string&) override {}
    bool setup(IniFile&, const std::string&) override { return true; }
    void renderPreview(const core::recti&) override {}
    std::unique_ptr<IPanel> createPanel() override {
        auto panel = std::make_unique<Listener>();
        made = panel.get();
        return panel;
    }
    Listener*& made;
};

void flyTo(Context& context, ChartPosition position) {
    ISensor& sensor = *context.sensorManager->getDefaultSensor(ISensorData::POSITION);
    *static_cast<Position_Data*>(sensor.getData(ISensorData::POSITION)) = {position.longitude,
                                                                           position.latitude, 0};
}

class TerrainInProgram : public RunningProgram {
protected:
    TerrainManager& terrain = *context.terrainManager;
};

/// The thread over computed ground.
class TerrainThreadTest : public testing::Test {
protected:
    TerrainThread::Results exchange(TerrainThread::Requests requests = {}) {
        return thread.exchange(std::move(requests), buffer, bufferWide);
    }
    // Results come out of one exchange only, so a condition that needs several has to collect them
    // itself. Gives up after 120 s; ASSERT_LT then leaves this function but not the test that
    // called it.
    template <class Condition>
    void exchangeUntil(std::optional<TerrainThread::Aircraft> aircraft, Condition condition) {
        for (const double end = getSecs() + 120; !condition(exchange({.aircraft = aircraft})); delay(2))
            ASSERT_LT(getSecs(), end);
    }

    const Counted<IrrlichtDevice> device{createDevice(video::EDT_NULL)};
    // 4000 pixels, so that fewer than 4000 samples prove an image unfinished.
    const Counted<video::IImage> image{device->getVideoDriver()->createImage(video::ECF_A8R8G8B8, {4, 1000})};
    ComputedGround ground;
    TileCache cache{"", 22};
    TerrainMesh buffer, bufferWide;
    // Declared last and so destroyed first: it works on the ground and the cache above.
    TerrainThread thread{ground, cache, *device->getSceneManager()->getMeshManipulator(), 16};
};

}  // namespace

TEST_F(TerrainThreadTest, HoldsNobodyUpAndAbandonsAnImageThatIsNoLongerWanted) {
    std::binary_semaphore started(0);
    std::atomic<int> samples = 0;
    std::atomic<bool> slow = true;
    ground.compute = [&](ChartPosition, double) {
        if (samples++ == 0) started.release();
        if (slow) delay(20);
        return 100;
    };
    Listener leaving, staying;
    exchange({.images = {{&leaving, {8, 48}, {9, 47}, image.get()}}});
    started.acquire();
    thread.requestMemoryRelease();
    thread.setPauseRequest(true);
    EXPECT_FALSE(thread.isPaused());
    EXPECT_TRUE(exchange({.images = {{&staying, {8, 48}, {9, 47}, image.get()}}}).images.empty());

    // With its caller gone the image is dropped halfway, which lets the thread reach its pause
    // early. The other caller's image stays wanted.
    thread.deleteImageRequests(&leaving);
    thread.waitUntilPaused();
    EXPECT_LT(samples, 4000);
    slow = false;
    thread.setPauseRequest(false);
    exchangeUntil({}, [&](const TerrainThread::Results& results) {
        for (const ImageCall& call : results.images) EXPECT_EQ(call.caller, &staying);
        return !results.images.empty();
    });
    // The ground function refers to locals of this test, which end before the fixture's thread
    // does. Once that has stopped, the capacity shows the memory request made in the middle of the
    // image: 22 has become 19.
    thread.stop();
    EXPECT_EQ(cache.getCapacity(), 19);
}

TEST_F(TerrainThreadTest, TellsAnElevationInTheMiddleOfAnImage) {
    std::binary_semaphore started(0);
    std::atomic<int> samples = 0;
    ground.compute = [&](ChartPosition, double) {
        if (samples++ == 0) started.release();
        delay(1);
        return 100;
    };
    Listener listener;
    exchange({.images = {{&listener, {8, 48}, {9, 47}, image.get()}}});
    started.acquire();
    // get() blocks until the thread has answered. The sample count then shows that the answer
    // didn't wait for the image's end.
    EXPECT_EQ(thread.requestElevation({8.5, 47.5}).get(), 100);
    EXPECT_LT(samples, 4000);
    thread.stop();
}

TEST_F(TerrainThreadTest, ForgetsTheGroundWithThePosition) {
    const TerrainThread::Aircraft aircraft{{8.5, 47.5}, 1000};
    // The second round sits at the same place, and yet both meshes have to come anew, so the
    // thread must have forgotten them while there was no position.
    for (int fix = 0; fix < 2; ++fix) {
        bool near = false, wide = false;
        exchangeUntil(aircraft, [&](const TerrainThread::Results& results) {
            near |= results.newMesh;
            wide |= results.newWideMesh;
            return near && wide && results.currentElevation == 100;
        });
        EXPECT_FALSE(buffer.undefined || bufferWide.undefined);

        TerrainThread::Requests requests;  // its answer proves a cycle without a position
        requests.pointCalls.push_back(std::make_unique<PointCall>(nullptr, 2, 1, 1));
        // The elevation is gone with the same exchange that takes the position away, not a cycle
        // later.
        EXPECT_EQ(exchange(std::move(requests)).currentElevation, std::nullopt);
        exchangeUntil({}, [](const TerrainThread::Results& results) { return !results.pointCalls.empty(); });
    }
    EXPECT_EQ(thread.requestElevation(aircraft.position).get(), 100) << "needs neither exchange nor aircraft";
}

TEST_F(TerrainInProgram, HandsOverInOrderWhatWasAskedLast) {
    Listener* listener = nullptr;
    panels.addPanelFactory(40, std::make_unique<ListenerFactory>(context, listener));
    IniFile layout;
    layout.setFromString("PanelCount = 1\n[P0]\nFactoryIndex = 40\n");
    panels.OnScreenChanged(layout);
    ASSERT_TRUE(listener);
    ASSERT_EQ(context.terrainManager, &terrain) << "outlives a layout";
    // Rises by 1000 m per degree from 8° E, so an image or profile names its eastern end: 8.3
    // gives 300, 8.7 gives 700.
    addTerrain(terrain, 8, 47, [](ChartPosition place) { return 1000 * (place.longitude - 8); });
    std::vector<std::string>& notes = listener->notes;

    const Counted<video::IImage> image(window.driver.createImage(video::ECF_A8R8G8B8, {64, 64}));
    const auto requestImage = [&](double east) {
        terrain.requestTerrainImage(listener, {east - 0.05, 47.55}, {east, 47.5}, image.get());
    };
    const auto requestProfile = [&](double east) {
        auto call = std::make_unique<PointCall>(listener, 2, 0.001, 1000);
        call->positions = {{8.1, 47.5}, {east, 47.5}};
        terrain.requestHeightPoints(std::move(call));
    };
    // Asked again before any Update, the listener's second request of a kind replaces the first:
    // 200 and 600 must not arrive.
    requestImage(8.2), requestImage(8.3);
    requestProfile(8.6), requestProfile(8.7);
    flyTo(context, {8.5, 47.5});
    terrain.Update(1000);
    requestImage(8.4);  // has to wait for the one at the thread
    const auto letThreadWork = [this] {
        terrain.pauseThread(false);
        delay(10);
        terrain.pauseThread(true);  // between two cycles
    };
    // Results wait for the manager's next exchange, 500 ms after the last: with one at 1000, an
    // Update at 1499 must deliver nothing and one at 1500 may.
    for (std::uint32_t nowMs = 1000; notes.empty(); terrain.Update(nowMs += 500)) {
        letThreadWork();
        terrain.Update(nowMs + 499);
        ASSERT_THAT(notes, testing::IsEmpty());
    }
    EXPECT_THAT(std::exchange(notes, {}), ElementsAre("image 300", "profile 700"));
    EXPECT_NEAR(terrain.getAverageTerrainElevationInVicinity(), 500, 1);
    EXPECT_EQ(terrain.getActiveMesh()->getMeshBuffer(0)->getVertexCount(), 181u * 181);
    EXPECT_TRUE(terrain.getActiveWideMesh());
    terrain.pauseThread(false);
    ASSERT_TRUE(updateTerrainUntil(terrain, [&] { return std::ranges::count(notes, "image 400") == 1; }));

    // In flight, a panel asks and leaves at any moment.
    notes.clear();
    double east = 8.5;
    const scene::IMesh* shown = terrain.getActiveMesh();
    int exchanges = 0;
    ASSERT_TRUE(updateTerrainUntil(terrain, [&] {
        flyTo(context, {east += 0.0005, 47.5});
        // Each round withdraws the image asked for in the round before, so that none of them may
        // arrive.
        terrain.deleteTerrainImageRequestsFromCaller(listener);
        requestImage(8.2);
        context.OnMustFreeMemory();
        if (terrain.getActiveMesh() != shown) ++exchanges;
        shown = terrain.getActiveMesh();
        return exchanges >= 4;  // each of the three meshes has had its turn
    }));
    // The requests hold plain pointers to the panel and the image, so the last one has to go
    // before both do.
    terrain.deleteTerrainImageRequestsFromCaller(listener);
    EXPECT_THAT(notes, testing::Not(testing::Contains("image 200")));
    panels.unload();
}

TEST_F(TerrainInProgram, AddsTheSummitsThatEarlierVersionsDidNotCompute) {
    addTerrain(terrain, 8, 47, [](ChartPosition) { return 1000; });
    const std::string& folder = terrain.getTerrainPath();
    EXPECT_TRUE(setTerrainDirty(folder, false));
    EXPECT_FALSE(lacksSummits(folder));
    // This form of the file, unlike the one setTerrainDirty has just written, counts as lacking
    // summits.
    writeBytes(folder + "dirty.ini", "dirty = 0\n");
    EXPECT_TRUE(lacksSummits(folder));
    const std::string level = readBytes(folder + "27859.terr");

    terrain.dirtyCheck(true);
    EXPECT_FALSE(lacksSummits(folder));
    EXPECT_TRUE(fileExist(getSummitsPath(folder, 27859)));
    // Only the summits are added; the level itself stays byte for byte. A failed == prints no
    // binary file.
    EXPECT_TRUE(readBytes(folder + "27859.terr") == level);
}

TEST(TerrainAtStart, LeavesANearlyFullDiskAlone) {
    const ProgramHome home;
    const std::string folder = getTerrainFolder(home);
    inOwnMounts([&] {
        ASSERT_EQ(mount("none", folder.c_str(), "tmpfs", 0, "size=32m"), 0);
        writeTileFast(folder, getLeafId(8, 47), *TerrainTree::makeFlat(237).heights);
        writeBytes(folder + "dirty.ini", "dirty = 0\n");
        // The start has to clear away this leftover, and with 32 MB it may not leave a new one.
        // Remounting with 40 MB keeps the files and gives room enough.
        writeBytes(getSummitsPath(folder, 27859), "of an attempt that has filled the disk");
        TestWindow window;
        Application context(&window.device, home.program.c_str(), true);
        EXPECT_TRUE(lacksSummits(folder));
        EXPECT_FALSE(fileExist(getSummitsPath(folder, 27859)));

        ASSERT_EQ(mount(nullptr, folder.c_str(), nullptr, MS_REMOUNT, "size=40m"), 0);
        context.terrainManager->dirtyCheck(true);
        EXPECT_FALSE(lacksSummits(folder));
        EXPECT_TRUE(fileExist(getSummitsPath(folder, 27859)));
    });
}

TEST(TerrainAtStart, IsFinishedAndGivesTheHeightAboveGround) {
    TestWindow window;
    const ProgramHome home;
    const std::string folder = getTerrainFolder(home);
    // Has to be there before the Application, which finishes the terrain while it starts.
    writeTileFast(folder, getLeafId(8, 47), *TerrainTree::makeFlat(237).heights);
    writeBytes(folder + "dirty.ini", "dirty = 2\n");
    Application context(&window.device, home.program.c_str(), true);
    EXPECT_FALSE(isTerrainDirty(folder));
    EXPECT_EQ(readBytes(folder + "common.ti"), "0\n27859\n27858\n27857\n27697\n26631\n0\n");

    TerrainManager& terrain = *context.terrainManager;
    const Navigation navigation(context);
    EXPECT_FALSE(navigation.getTerrainElevation());
    IniFile settings(home.path("data/config.ini"));
    settings.set("", "DISTANCE", "SM");
    context.reloadAllSettings(settings, false);
    flyTo(context, {8.5, 47.5});
    ASSERT_TRUE(updateTerrainUntil(
        terrain, [&] { return navigation.getTerrainElevation() == 237 && !terrain.isWholeMeshUndefined(); }));
    const scene::IMeshBuffer& mesh = *terrain.getActiveMesh()->getMeshBuffer(0);
    // The distance setting SM makes grid cells of 804.672 m, half a statute mile. A texture unit
    // holds 100 cells, and the 20 km from the north-west to the south-west corner come to 24.85.
    EXPECT_NEAR(100 * (mesh.getTCoords(0).Y - mesh.getTCoords(180 * 181).Y), 20000 / 804.672, 0.001);

    const double altitude = findOwnAltitude(*context.sensorManager).value();
    const auto getHeight = [&] { return findHeightAboveGround(*context.sensorManager, &terrain); };
    EXPECT_EQ(getHeight(), altitude - 237);
    // 0.01° is about 750 m here, so the ground below the aircraft is missing, but the mesh, 10 km
    // to each side, still reaches the tile.
    flyTo(context, {7.99, 47.5});
    EXPECT_TRUE(updateTerrainUntil(terrain, [&] { return !getHeight(); })) << "beside the only tile";
    EXPECT_FALSE(terrain.isWholeMeshUndefined());
    flyTo(context, {-30, 47.5});
    EXPECT_TRUE(updateTerrainUntil(terrain, [&] { return getHeight() == altitude; }))
        << "the sea needs no tile";
    flyTo(context, {8.5, 47.5});
    EXPECT_TRUE(updateTerrainUntil(terrain, [&] { return getHeight() == altitude - 237; }));

    // Without sensors there is no position, and the manager has to give up its elevation.
    context.sensorManager->unload();
    EXPECT_TRUE(updateTerrainUntil(terrain, [&] { return !terrain.getCurrentElevation(); }));
    EXPECT_FALSE(navigation.getTerrainElevation());
}
