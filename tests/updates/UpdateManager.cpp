/*
 * Plays whole stories of installing, removing and moving data, through taps and direct calls,
 * against mirrors in temporary folders. Downloads go on in the background and their results come
 * in through updates.Update(), so tests call it repeatedly until a row, file or state appears. A
 * missing disk is played by renaming the .Aurilon folder below the home folder. Changes to terrain
 * wait for the next start, which takeUpWhatWaits() plays on the same context. Three system
 * functions are replaced here, to count how often the calling thread waits for a disk and to hold
 * up an installation on purpose.
 */
#include "updates/UpdateManager.h"

#include <fcntl.h>
#include <sys/resource.h>
#include <sys/stat.h>
#include <sys/syscall.h>
#include <unistd.h>

#include <atomic>
#include <csignal>
#include <cstring>

#include "charts/IChart.h"
#include "devices/logs/LogFileForwarder.h"
#include "foundation/files/files.h"
#include "foundation/text/utf8.h"
#include "net/LocalServer.h"
#include "packager/packager.h"
#include "panels/instruments/Flight.h"
#include "procedures/ListeningScreen.h"
#include "procedures/ProcedureManager.h"
#include "procedures/flyDirectTo.h"
#include "sensors/core/RecordingHost.h"
#include "sensors/core/SensorManager.h"
#include "sensors/records/Altitude_Data.h"
#include "sensors/records/Position_Data.h"
#include "shell/system/SystemManager.h"
#include "shell/system/dataMoves.h"
#include "support/Pilot.h"
#include "support/terrain.h"
#include "terrain/PointCall.h"
#include "terrain/TerrainManager.h"
#include "terrain/terrainFolder.h"
#include "terrain/tiles/tileFiles.h"
#include "updates/TestMirror.h"
#include "updates/dataFolderMove.h"

// A stick with a bad contact takes seconds for each of these, and so does a slow card that is written to.

static thread_local int waitsForDisk = 0;

// Stands in for the C library's function in the whole test program. Paths without "/.Aurilon/"
// aren't counted, as they don't concern the data disk. The work is passed to fstatat(), since a
// call of stat() would come back here without end.
extern "C" int stat(const char* path, struct stat* about) noexcept {
    waitsForDisk += std::strstr(path, "/.Aurilon/") != nullptr;
    return fstatat(AT_FDCWD, path, about, 0);
}

// The counter exists once per thread, so what a background thread syncs doesn't show in the count
// that a test reads. The system call is made directly because the name fsync now means this
// function.
extern "C" int fsync(int file) {
    ++waitsForDisk;
    return static_cast<int>(syscall(SYS_fsync, file));
}

// While this is true, a thread that enters syncfs() stays there. Whoever sets it must clear it and
// notify, or the installation never ends.
static std::atomic<bool> isCardBusy = false;

extern "C" int syncfs(int file) noexcept {
    ++waitsForDisk;
    // Returns at once if the flag is false. A sleeping thread looks at the flag again when it is
    // notified, so clearing it isn't enough.
    isCardBusy.wait(true);
    return static_cast<int>(syscall(SYS_syncfs, file));
}

// The fixture works with the context's own UpdateManager. Some tests build another one over the
// same context, to see what a later start makes of the files and the queue that are left.
class Packages : public Pilot {
protected:
    // Looked up anew for each call, because windows close and reopen during a test. at() throws if
    // no list box is open, so the package window has to be there first.
    irr::gui::IGUIListBox& getList() { return *findAll<irr::gui::IGUIListBox>().at(0); }

    // Compares the first row and no other, so the expected package must come first in the list. A
    // failed ASSERT_TRUE leaves this helper but not the test that called it, which goes on with
    // its next line.
    void waitForRow(const std::wstring& text) {
        ASSERT_TRUE(waitUntil([&] {
            updates.Update();
            return getList().getItemCount() > 0 && getList().getListItem(0) == text;
        })) << convertWStringToUtf8String(text);
    }
    void selectFirstRow() {
        frame();
        // The point lies 50 to the right of and 15 below the list's corner. It hits the first row
        // as long as the list isn't scrolled and its rows keep about their height.
        tap(getList().getAbsolutePosition().UpperLeftCorner + irr::core::position2di(50, 15));
    }

    /// 700 m high, around 10.5 east, 47.5 north.
    Package offerHills() {
        // The tile is written here first and then read back as bytes. This folder may vanish on
        // return, since the mirror has written its own copy by then.
        const TemporaryFolder source;
        const auto heights = std::make_unique<HeightGrid>();
        heights->fill(700);
        EXPECT_TRUE(writeLeafTile(source.path("/"), 10, 47, *heights));
        // Without this entry showPackages() wouldn't know the mirror. Tests that call install()
        // alone pass the mirror themselves.
        writeBytes(home.path("data/server.ini"), "mirrors = " + mirror.path("/") + "\n");
        return mirror.offer("hills", "terrain", {{hillsFile, readBytes(source.path(hillsFile))}});
    }

    /// As the next start does.
    void takeUpWhatWaits() {
        // The order matters: recover() first puts waiting tiles into the terrain folder or takes
        // removed ones out, and dirtyCheck() then brings the terrain in line with the files it
        // finds.
        PackageStore(*context.systemManager).recover();
        context.terrainManager->dirtyCheck(true);
    }

    // Has to be the id of the tile that offerHills() writes for 10, 47, otherwise no file of this
    // name would be found in its source folder.
    const std::string hillsFile = std::to_string(getLeafId(10, 47)) + ".terr";
    UpdateManager& updates = *context.updateManager;
    TestMirror mirror;
};

TEST_F(Packages, TakeANewUserFromNothingToAChart) {
    updates.checkInstalled();
    EXPECT_TRUE(isSaid(L"tap \"Folder...\""));
    EXPECT_FALSE(findText(L"Setup")) << "the menu is away";
    tapText(L"Close");
    EXPECT_TRUE(panels.isAcceptMessagesEnabled());

    const TemporaryFolder userHome;
    const std::string realHome = getUserHome();
    // The folder dialog is to show catalogue.json without a walk through other folders, so the
    // mirror is made in the user's home. HOME belongs to the whole process and is put back as soon
    // as the dialog is done, lest later tests inherit it.
    setenv("HOME", userHome.path("").c_str(), 1);
    std::ostringstream report;
    makePackages({.folder = userHome.path("/"),
                  .sources = {AURILON_SOURCE "/tools/sampleLand"},
                  .name = "Island",
                  .asMirror = true},
                 report);
    openData(L"Packages");
    tapAndAnswer(L"Folder...", {at(L"catalogue.json"), at(L"Open")});
    setenv("HOME", realHome.c_str(), 1);
    waitForRow(L"Island (0.1 MB)");
    selectFirstRow();
    tapText(L"Install");
    waitForRow(L"Island (0.1 MB) - installed");
    tapText(L"Exit now");
    EXPECT_TRUE(context.shallExit());
    // Plays the start that follows the exit: the chart reads its packages again, and the element
    // from the sample land must then be found once.
    context.chart->reloadPackages();
    EXPECT_EQ(context.chart->getMatchingChartElements("XSMP", 10).size(), 1u);
}

TEST_F(Packages, OfTerrainGoOnAfterAFailureAndCountFromTheNextStart) {
    const Package hills = offerHills();
    Flight flight{*context.sensorManager};
    flight.measure(Position_Data(10.2, 47.5, 0));
    flight.measure(Altitude_Data(3000, 0));
    ProcedureManager& plan = *context.procedureManager;
    // Plans the flight anew for each question. From 10.2 to 10.8 east at 47.5 north the course
    // crosses the tile of 10, 47, so the answer is 700 with the hills and 0 without them. The
    // value -1 means that no point call came in time, which keeps a timeout apart from flat
    // ground.
    const auto getHighestGround = [&] {
        flyDirectTo(plan, ChartPosition{10.8, 47.5});
        const bool isThere =
            updateTerrainUntil(*context.terrainManager, [&] { return plan.getLastPointCall(); });
        return isThere ? plan.getLastPointCall()->maxHeight : -1;
    };
    EXPECT_EQ(getHighestGround(), 0);

    // The catalogue stays readable while the package's own folder is gone. So the row still
    // appears, but fetching the files fails.
    std::filesystem::rename(mirror.path("hills"), mirror.path("unplugged"));
    updates.showPackages();
    updates.install(hills, {Mirror(mirror.path("/"))});
    waitForRow(L"hills (1.2 MB)");
    EXPECT_TRUE(isSaid(L"The connection failed."));
    tapText(L"OK");
    // The failed package stays in the queue on disk, which is what continueUpgrades() takes up
    // below.
    EXPECT_TRUE(IniFile(home.path("data/Packages/queue.ini")).isSectionAvailable("hills"));

    std::filesystem::rename(mirror.path("unplugged"), mirror.path("hills"));
    updates.continueUpgrades(false);
    waitForRow(L"hills (1.2 MB) - installed");
    EXPECT_TRUE(isSaid(L"The change counts from the next start of Aurilon."));
    tapText(L"Later");
    // The row already says installed, yet the tiles still wait outside the folder that the terrain
    // is read from. The height therefore stays 0 until takeUpWhatWaits() has run.
    EXPECT_TRUE(listTiles(context.getPath("Terrain/")).empty());
    EXPECT_EQ(getHighestGround(), 0);
    takeUpWhatWaits();
    EXPECT_TRUE(fileExist(context.getPath("Terrain/" + hillsFile)));
    EXPECT_FALSE(isTerrainDirty(context.getPath("Terrain/")));
    EXPECT_EQ(getHighestGround(), 700);

    // Runs updates for a given time, whatever happens. The comma makes each round call Update()
    // first and then judge by the clock alone.
    const auto updateFor = [this](double seconds) {
        const double end = getSecs() + seconds;
        return waitUntil([&] { return updates.Update(), getSecs() > end; });
    };
    std::filesystem::rename(home.path(".Aurilon"), home.path("unplugged"));
    context.terrainManager->pauseThread(true);  // as if other land lay ahead
    context.terrainManager->pauseThread(false);
    EXPECT_EQ(getHighestGround(), 0);
    {
        // Collects the messages while the disk is away. The block ends before the disk returns, so
        // the screen is gone by then.
        const ListeningScreen screen(context);
        ASSERT_TRUE(waitUntil([&] { return updates.Update(), !screen.messages.empty(); }));
        EXPECT_THAT(screen.messages.at(0).first,
                    testing::HasSubstr(L"Disk missing: Background maps, Terrain, "));
    }
    std::filesystem::rename(home.path("unplugged"), home.path(".Aurilon"));
    // The return of the disk is noticed by Update(), not by the rename, so some time has to pass
    // before the height is asked for.
    EXPECT_TRUE(updateFor(2));
    EXPECT_EQ(getHighestGround(), 700) << "its disk is back";

    updates.continueUpgrades(false);
    EXPECT_FALSE(updates.isFetching("hills")) << "all is there";

    rotate();
    selectFirstRow();
    tapText(L"Remove");
    tapText(L"Yes, remove it");
    waitForRow(L"hills (1.2 MB)");
    EXPECT_FALSE(findText(L"Setup")) << "the menu is away";
    EXPECT_EQ(getHighestGround(), 700) << "no mountain disappears in flight";
    takeUpWhatWaits();
    EXPECT_TRUE(listTiles(context.getPath("Terrain/")).empty()) << "nor are coarser levels left";
}

// A chart package asks for an exit once it is installed, while tiles don't. The island is
// therefore the one that could push its question in front of the open one about removing the
// streets.
TEST_F(Packages, ThatArriveWaitForTheAnswerToAQuestion) {
    const std::vector<Mirror> mirrors{Mirror(mirror.path("/"))};
    updates.install(mirror.offer("streets", "tiles", {{"3_4_2.png", "tile"}}), mirrors);
    ASSERT_TRUE(waitUntil([&] { return updates.Update(), !updates.isFetching("streets"); }));
    updates.showPackages();
    selectFirstRow();
    tapText(L"Remove");
    const Package island = mirror.offer("island", "chart", {{"Elements.dat", "a"}});
    updates.install(island, mirrors);
    const auto isOnDisk = [&] {
        return readBytes(context.getPath("ChartData/incoming/island/Elements.dat")) == "a";
    };
    ASSERT_TRUE(waitUntil([&] { return updates.Update(), isOnDisk(); }));
    // That something doesn't appear can't be waited for. These extra rounds, after the file is
    // known to be on disk, give the manager ample chance to ask too early.
    for (int i = 0; i < 20; ++i) {
        updates.Update();
        delay(5);
    }
    EXPECT_FALSE(findText(L"Exit now"));
    tapText(L"Yes, remove it");
    // Answering the first question must not count as an answer to the second, which appears in a
    // later update.
    EXPECT_FALSE(context.shallExit());
    ASSERT_TRUE(waitUntil([&] { return updates.Update(), findText(L"Exit now"); }));
    EXPECT_EQ(updates.getInstalled().size(), 1u) << "the island";
}

TEST_F(Packages, MoveToAnotherDiskBeforeTheOldFilesGo) {
    const std::string old = context.getPath("Terrain/1.terr");
    writeBytes(old, "heights");
    const TemporaryFolder disk;
    writeBytes(disk.path("file"), "");
    // Two targets are refused, a plain file and the disk where the data already are. Neither
    // attempt may change the path in use.
    EXPECT_FALSE(moveDataFolder(window.device, *context.systemManager, "Terrain/", disk.path("file")));
    EXPECT_FALSE(moveDataFolder(window.device, *context.systemManager, "Terrain/", home.path("/")));
    EXPECT_EQ(context.getPath("Terrain/1.terr"), old);

    ASSERT_TRUE(moveDataFolder(window.device, *context.systemManager, "Terrain/", disk.path("/")));
    EXPECT_EQ(readBytes(old), "heights") << "it is still in use";
    // After a successful move the running program still reads from the old folder, so a second
    // move has to wait for the next start.
    EXPECT_FALSE(moveDataFolder(window.device, *context.systemManager, "Terrain/", home.path("/")))
        << "files there are open";
    // Plays a start with nothing but the home folder known. loadPaths() comes first, because
    // finishMoves() needs the new places to decide whether the old files may go.
    const auto start = [this] {
        DataLocations next(home.path("/"));
        next.loadPaths();
        finishMoves(next);
        return next.getAbsolutePath("Terrain/1.terr");
    };
    // With the new disk away, a start must keep the old files. When it is back, the next start
    // finishes the same move, so the pending removal has to survive the first one.
    std::filesystem::rename(disk.path(".Aurilon"), disk.path("unplugged"));
    start();
    EXPECT_EQ(readBytes(old), "heights") << "it is the only one";
    std::filesystem::rename(disk.path("unplugged"), disk.path(".Aurilon"));
    const std::string moved = start();
    EXPECT_NE(moved, old);
    EXPECT_EQ(readBytes(moved), "heights");
    EXPECT_FALSE(fileExist(old));
}

TEST_F(Packages, StayForOtherDevicesIfThePilotWants) {
    const std::string shared = context.getPath("Terrain/1.terr");
    writeBytes(shared, "heights");
    const TemporaryFolder disk;
    ASSERT_TRUE(moveDataFolder(window.device, *context.systemManager, "Terrain/", disk.path("/"),
                               {.removesOriginals = false}));
    // This object learns nothing from the move but what is on disk. The wish to keep the originals
    // must therefore have been stored along with the new path.
    DataLocations next(home.path("/"));
    next.loadPaths();
    finishMoves(next);
    EXPECT_EQ(readBytes(next.getAbsolutePath("Terrain/1.terr")), "heights");
    EXPECT_TRUE(fileExist(shared));
}

TEST_F(Packages, StayAtTheirFormerPlaceWhenTheNewOneIsLostAtOnce) {
    const std::string flight = context.getPath("Logs/1970-01-01.dat");
    writeBytes(flight, "a flight");
    DataLocations& locations = *context.systemManager;
    {
        // The temporary folder is deleted at the end of this block, so the new place is lost
        // before any start could finish the move. The original is then the last copy.
        const TemporaryFolder disk;
        ASSERT_TRUE(moveDataFolder(window.device, locations, "Logs/", disk.path("/")));
    }
    locations.loadPaths();
    finishMoves(locations);
    const TemporaryFolder disk;
    ASSERT_TRUE(moveDataFolder(window.device, locations, "Logs/", disk.path("/")));
    locations.loadPaths();
    // After loadPaths() this path leads to the new disk, so the line overwrites the copy made by
    // the move. The names still match but the contents don't, and finishMoves() must keep the old
    // file as the last one with "a flight".
    writeBytes(context.getPath("Logs/1970-01-01.dat"), "another flight, by the same clock");
    finishMoves(locations);
    EXPECT_EQ(readBytes(flight), "a flight");
}

TEST_F(Packages, ThatHaveLostFilesAreMissing) {
    const Package hills = offerHills();
    updates.install(hills, {Mirror(mirror.path("/"))});
    ASSERT_TRUE(waitUntil([&] { return updates.Update(), !updates.isFetching("hills"); }));
    // The tiles wait for the next start and aren't in the terrain folder yet, but the package must
    // not be reported as incomplete for that.
    updates.checkInstalled();
    EXPECT_FALSE(findText(L"Install")) << "all is there";
    takeUpWhatWaits();

    std::filesystem::remove(context.getPath("Terrain/" + hillsFile));
    updates.checkInstalled();
    waitForRow(L"hills (1.2 MB) - missing");
    tapText(L"Later");
    // Installing the same version again is the way to repair a package that has lost a file.
    updates.install(hills, {Mirror(mirror.path("/"))});
    waitForRow(L"hills (1.2 MB) - installed");

    std::filesystem::rename(home.path(".Aurilon"), home.path("unplugged"));
    // Without its disk the files can't be deleted, so the removal is refused with the place named,
    // instead of merely forgetting the package.
    updates.remove(hills);
    EXPECT_TRUE(isSaid(L"hills was not removed.\nThese data are missing:\nTerrain: "));
    std::filesystem::rename(home.path("unplugged"), home.path(".Aurilon"));
}

TEST_F(Packages, AreCalledNewOnlyWhenTheyAre) {
    // The order counts: version 10 comes first and is the one installed. The mirror then offers 9
    // and 11, while the installed version remains 10, so the state compares the two numbers and
    // not just whether they differ.
    const std::pair<int, const wchar_t*> cases[] = {
        {10, L"installed"}, {9, L"newer one installed"}, {11, L"new version"}};
    for (const auto& [version, state] : cases) {
        const Package streets = mirror.offer("streets", "tiles", {{"3_4_2.png", "tile"}}, version);
        if (version == 10) updates.install(streets, {Mirror(mirror.path("/"))});
        writeBytes(home.path("data/server.ini"), "mirrors = " + mirror.path("/") + "\n");
        updates.showPackages();
        waitForRow(std::wstring(L"streets (1.2 MB) - ") + state);
    }
}

TEST_F(Packages, OfFlightsJoinThoseThatAreThere) {
    const std::string flight(100000, 'a');
    std::filesystem::create_directories(context.getPath("Logs/2024"));
    writeBytes(context.getPath("Logs/2024/flight.dat"), flight);
    writeBytes(context.getPath("Logs/other.dat"), "another flight");
    const TemporaryFolder disk;
    const std::string logs = disk.path(".Aurilon/Logs/");
    std::filesystem::create_directories(logs + "2024");
    // As long as the flight, 99999 + 1 = 100000 bytes, and different in the last byte alone. A
    // comparison by size or by the beginning would take the two for the same and lose one.
    const std::string different = std::string(99999, 'a') + "b";
    writeBytes(logs + "2024/flight.dat", different);
    writeBytes(logs + "other.dat", "another flight");
    writeBytes(logs + "log.txt", "of that run");
    ASSERT_TRUE(moveDataFolder(window.device, *context.systemManager, "Logs/", disk.path("/")));
    const std::string old = home.path(".Aurilon/Logs/2024/flight.dat");
    EXPECT_TRUE(fileExist(old));
    context.systemManager->loadPaths();
    finishMoves(*context.systemManager);
    EXPECT_EQ(context.getPath("Logs/"), logs);
    EXPECT_TRUE(readBytes(logs + "2024/flight.dat") == different);
    // A different file of the same name gets a number before its ending. An equal one, such as
    // other.dat, isn't stored twice.
    EXPECT_TRUE(readBytes(logs + "2024/flight-2.dat") == flight);
    EXPECT_EQ(readBytes(logs + "other.dat"), "another flight");
    EXPECT_EQ(readBytes(logs + "log.txt"), "of that run");
    // The folder 2024, other.dat and log.txt. A fourth entry would be a duplicate or a remnant of
    // the copying.
    EXPECT_EQ(std::distance(std::filesystem::directory_iterator(logs), {}), 3);
    EXPECT_FALSE(fileExist(old));
}

TEST_F(Packages, StayWhereTheyAreWhenAMoveFails) {
    namespace fs = std::filesystem;
    const std::string small = context.getPath("Logs/2024/a.dat"), large = context.getPath("Logs/2024/b.dat");
    fs::create_directories(context.getPath("Logs/2024"));
    writeBytes(small, "a flight");
    writeBytes(large, std::string(700000, 'x'));
    const TemporaryFolder disk;
    rlimit limit;
    getrlimit(RLIMIT_FSIZE, &limit);
    // The limit lies between the two files: 8 bytes pass and 700000 don't, so the move fails after
    // it has begun. The hard limit is kept, since an ordinary process couldn't raise it again.
    const rlimit smaller{500000, limit.rlim_max};
    // By default this signal ends the process when a file grows past the limit. Ignored, it lets
    // the write fail with an error that the move can report.
    signal(SIGXFSZ, SIG_IGN);
    setrlimit(RLIMIT_FSIZE, &smaller);
    const FolderMoveResult result =
        moveDataFolder(window.device, *context.systemManager, "Logs/", disk.path("/"));
    setrlimit(RLIMIT_FSIZE, &limit);

    EXPECT_FALSE(result);
    EXPECT_NE(result.failure.find("b.dat"), std::string::npos) << result.failure;
    EXPECT_TRUE(fs::is_empty(disk.path()));
    EXPECT_EQ(context.getPath("Logs/2024/a.dat"), small);
    EXPECT_TRUE(fileExist(small) && fs::file_size(large) == 700000);
    // No removal may be noted for a move that failed, or a later start could delete the originals.
    EXPECT_EQ(readBytes(home.path("data/remList.txt")), "");

    // Equal files now lie at the place where the move would have put them. They alone must not
    // make finishMoves() believe that there is a move to finish.
    const std::string byHand = disk.path(".Aurilon/Logs");
    fs::create_directories(byHand);
    fs::copy(context.getPath("Logs/2024"), byHand + "/2024");
    finishMoves(*context.systemManager);
    EXPECT_TRUE(fileExist(byHand + "/2024/a.dat") && fileExist(byHand + "/2024/b.dat"));
}

TEST_F(Packages, OfAnotherDiskAreNotTakenForThose) {
    const Package hills = mirror.offer("hills", "terrain", {{"1.terr", "a"}});
    updates.install(hills, {Mirror(mirror.path("/"))});
    ASSERT_TRUE(waitUntil([&] { return updates.Update(), !updates.isFetching("hills"); }));
    std::filesystem::rename(home.path(".Aurilon"), home.path("unplugged"));
    std::filesystem::create_directories(home.path(".Aurilon/Terrain"));
    // The path is that of the installed tile, but the content is another. A file name is no proof
    // that this is the disk the package went to, so nothing is listed as installed and remove()
    // must leave the file.
    writeBytes(home.path(".Aurilon/Terrain/1.terr"), "of another device");
    updates.showPackages();
    EXPECT_TRUE(updates.getInstalled().empty());
    updates.remove(hills);
    EXPECT_EQ(readBytes(home.path(".Aurilon/Terrain/1.terr")), "of another device");
}

TEST_F(Packages, AreNotInstalledWhereTheirDiskIsMissing) {
    const std::string folder = context.systemManager->getTerrainPath();
    std::filesystem::rename(folder, home.path("unplugged"));
    // With these two folders present, the message names the background maps and the terrain and no
    // other kind.
    for (const char* present : {"ChartData", "Logs"})  // on another disk in its place
        std::filesystem::create_directories(folder + present);
    updates.checkInstalled();
    const std::wstring place = convertUtf8ToWString(home.path(""));
    EXPECT_TRUE(isSaid(L"These data are missing:\nBackground maps: " + place + L"\nTerrain: " + place));
    tapText(L"OK");
    std::filesystem::remove_all(folder);
    updates.showPackages();
    updates.install(mirror.offer("hills", "terrain", {{"1.terr", "a"}}), {Mirror(mirror.path("/"))});
    EXPECT_TRUE(isSaid(L"hills was not installed."));
    EXPECT_FALSE(updates.isFetching("hills"));
    // A refused installation must not create the folder either, or the data would seem to be
    // present at a place where their disk is missing.
    EXPECT_FALSE(std::filesystem::exists(folder));
    std::filesystem::rename(home.path("unplugged"), folder);
}

TEST_F(Packages, MoveByTapsButNotUnderARecording) {
    const TemporaryFolder userHome;
    if (!findMountPoint("", userHome.path(""))) GTEST_SKIP() << "Temporary files are on no disk here";
    const std::string realHome = getUserHome();
    setenv("HOME", userHome.path("").c_str(), 1);
    // Searched at the moment of the tap and by its beginning, since the rest of the caption
    // depends on the disk. Without such an element there is no point to tap.
    const Place toUserHome = [this]() -> std::optional<irr::core::position2di> {
        for (const auto* element : findAll<irr::gui::IGUIElement>())
            if (std::wstring(element->getText()).starts_with(L"User home"))
                return element->getAbsolutePosition().getCenter();
        return {};
    };
    writeBytes(context.getPath("Logs/flight.dat"), "a flight");
    SensorManager& sensors = *context.sensorManager;
    // Declared before the forwarder that refers to it, which is deleted further down, so the host
    // outlives it.
    RecordingHost host;
    sensors.addSensorForwarder(
        0, std::make_unique<LogFileForwarder>(host, context.getPath("Logs/now.dat"), DataSources()));
    openData(L"Packages");
    tapAndAnswer(L"Move data", {at(L"Recorded flights"), answering(L"A flight is being recorded.")});

    sensors.deleteSensorForwarder(0);
    std::filesystem::create_directories(userHome.path(".Aurilon/Logs"));
    writeBytes(userHome.path(".Aurilon/Logs/flight.dat"), "an older one");
    // Leaves a move that was begun and never ended, with a half-copied flight in its working
    // folder. The next move to the same place must clear this away and not take its content for a
    // flight.
    const std::string cutOff = beginMove(*context.systemManager, "Logs/", userHome.path(".Aurilon/"));
    writeBytes(cutOff + "flight.dat", "fills the disk, which was pulled out and is back");
    tapAndAnswer(L"Move data", {at(L"Recorded flights"), toUserHome, at(L"Add mine to them")});
    EXPECT_EQ(readBytes(userHome.path(".Aurilon/Logs/flight.dat")), "an older one");
    EXPECT_EQ(readBytes(userHome.path(".Aurilon/Logs/flight-2.dat")), "a flight");
    EXPECT_FALSE(std::filesystem::exists(cutOff));
    tapText(L"Later");

    writeBytes(context.getPath("Terrain/1.terr"), "land");
    std::filesystem::create_directories(userHome.path(".Aurilon/Terrain"));
    writeBytes(userHome.path(".Aurilon/Terrain/._1.terr"), "left by a Mac, and no data");
    // No answer about joining data is given here, in contrast to the flights above. The target
    // folder holds nothing but a file that doesn't count as data, so that question must not come
    // up.
    tapAndAnswer(L"Move data", {at(L"Terrain"), toUserHome});
    EXPECT_EQ(readBytes(userHome.path(".Aurilon/Terrain/1.terr")), "land");
    setenv("HOME", realHome.c_str(), 1);
    tapText(L"Later");
    updates.install(mirror.offer("hills", "terrain", {{"1.terr", "a"}}), {Mirror(mirror.path("/"))});
    EXPECT_TRUE(isSaid(L"Please restart Aurilon first."));
}

TEST_F(Packages, ThatArriveLeaveAnOpenWindowInFrontOfTheMenu) {
    openData(L"Logbook");
    updates.install(mirror.offer("hills", "terrain", {{"1.terr", "a"}}), {Mirror(mirror.path("/"))});
    ASSERT_TRUE(waitUntil([&] { return updates.Update(), !updates.getInstalled().empty(); }));
    // One tap closes the logbook. If the arrival had opened a further window with such a button,
    // the next search would find it.
    tapText(L"Close");
    EXPECT_FALSE(findText(L"Close"));
}

TEST_F(Packages, ThatArriveInFlightLeaveThePilotHisPage) {
    panels.nextPage();
    const int page = panels.getCurrentPage();
    // On the first page the test would prove nothing, since a jump back to it couldn't be seen.
    ASSERT_NE(page, 0);
    updates.install(mirror.offer("hills", "terrain", {{"1.terr", "a"}}), {Mirror(mirror.path("/"))});
    ASSERT_TRUE(waitUntil([&] { return updates.Update(), !updates.getInstalled().empty(); }));
    EXPECT_EQ(panels.getCurrentPage(), page);

    updates.install(mirror.offer("island", "chart", {{"Elements.dat", "a"}}), {Mirror(mirror.path("/"))});
    ASSERT_TRUE(waitUntil([&] { return updates.Update(), !updates.isFetching("island"); }));
    EXPECT_EQ(updates.getInstalled().size(), 2u);
    // The question could also come one round after the fetching has ended, so one more update runs
    // before its absence is checked. It is kept back until the pilot opens the packages himself.
    updates.Update();
    EXPECT_FALSE(findText(L"Exit now")) << "under a finger that steers the map";
    updates.showPackages();
    updates.Update();
    EXPECT_TRUE(findText(L"Exit now"));
}

TEST_F(Packages, ThatArriveHoldUpNoFrame) {
    updates.install(mirror.offer("island", "chart", {{"Elements.dat", "a"}}), {Mirror(mirror.path("/"))});
    // Read after install(), so whatever that call waits for itself is left out. From here on the
    // calling thread may not wait for the disk at all.
    const int before = waitsForDisk;
    // A count of zero would mean that the replaced functions aren't reached, and the comparison
    // below would then hold without proving anything.
    ASSERT_GT(before, 0) << "they aren't counted";
    const double end = getSecs() + 2;  // the disks are watched, too
    ASSERT_TRUE(
        waitUntil([&] { return updates.Update(), !updates.isFetching("island") && getSecs() > end; }));
    EXPECT_EQ(waitsForDisk, before);
    EXPECT_EQ(updates.getInstalled().size(), 1u);
    EXPECT_FALSE(IniFile(home.path("data/Packages/queue.ini")).isSectionAvailable("island"));
}

TEST_F(Packages, CanBeCancelledUntilTheyAreBeingInstalled) {
    const std::vector<Mirror> mirrors{Mirror(mirror.path("/"))};
    const Package coast = mirror.offer("coast", "chart", {{"Elements.dat", "a"}}),
                  island = mirror.offer("island", "tiles", {{"3_4_2.png", "b"}}),
                  streets = mirror.offer("streets", "tiles", {{"3_4_3.png", "c"}});
    // Never installed, as the counterpart to the others. The mirror keeps its entries sorted by
    // id, so the rows are coast 0, island 1, streets 2 and swamp 3.
    mirror.offer("swamp", "tiles", {{"3_4_4.png", "d"}});
    const auto updateUntil = [this](const auto& condition) {
        return waitUntil([&] { return updates.Update(), condition(); });
    };
    updates.install(streets, mirrors);
    ASSERT_TRUE(updateUntil([&] { return !updates.isFetching("streets"); }));
    writeBytes(home.path("data/server.ini"), "mirrors = " + mirror.path("/") + "\n");
    updates.showPackages();
    ASSERT_TRUE(updateUntil([&] { return getList().getItemCount() == 4; }));

    const auto select = [this](int row) {
        getList().setSelected(row);
        updates.Update();
    };
    // Writes the captions of a row, then "; ". If the first row can be cancelled and the other
    // three offer nothing, the text is "Cancel ; ; ; ; ".
    const auto listButtons = [&] {  // those that can be pressed, for each package
        std::string text;
        for (int row = 0; row < 4; ++row) {
            select(row);
            for (const wchar_t* caption : {L"Install", L"Cancel", L"Remove"})
                if (const auto* const button = findText(caption); button && button->isEnabled())
                    text += convertWStringToUtf8String(caption) + " ";
            text += "; ";
        }
        return text;
    };
    // Set before the first install(), so that the island is sure to be caught in syncfs(). The
    // coast, queued behind it, can still download but not be installed. This thread must not reach
    // syncfs() itself until the flag is cleared.
    isCardBusy = true;
    updates.install(island, mirrors);
    updates.install(coast, mirrors);
    const std::string folder = context.getPath("ChartData/incoming/coast");
    EXPECT_TRUE(updateUntil([&] { return updates.isInstalling() && fileExist(folder + "/Elements.dat"); }));
    EXPECT_EQ(listButtons(), "Cancel ; ; ; ; ") << "the coast only waits, the island is being installed";
    select(0);
    tapText(L"Cancel");
    EXPECT_EQ(listButtons(), "; ; ; ; ");
    isCardBusy = false;
    // The island now finishes, since it was past cancelling, while the coast is dropped together
    // with its downloaded file.
    isCardBusy.notify_all();
    EXPECT_TRUE(updateUntil([&] { return !updates.isFetching("coast"); }));
    EXPECT_EQ(listButtons(), "Install ; Install Remove ; Install Remove ; Install ; ");
    EXPECT_FALSE(std::filesystem::exists(folder));
}

TEST_F(Packages, ThatAreRefusedLeaveNothing) {
    const Package hills = mirror.offer("hills", "terrain", {{"1.terr", "a"}, {"2.terr", "b"}});
    // Another byte of the same length: the size in files.json still fits, and only the checksum
    // tells the difference. The first file is correct but must go as well.
    writeBytes(mirror.path("hills/2.terr"), "c");
    updates.install(hills, {Mirror(mirror.path("/"))});
    ASSERT_TRUE(waitUntil([&] { return updates.Update(), !updates.isFetching("hills"); }));
    EXPECT_TRUE(updates.getInstalled().empty());
    EXPECT_TRUE(std::filesystem::is_empty(context.getPath("Terrain/incoming")));

    // No package of this name is in the queue here. A new manager may clear its own remnants, but
    // not a half download that another device has left on the disk.
    const std::string ofAnotherDevice = context.getPath("Terrain/incoming/valleys/3.terr");
    std::filesystem::create_directory(context.getPath("Terrain/incoming/valleys"));
    writeBytes(ofAnotherDevice, "half");
    UpdateManager next(context);
    EXPECT_TRUE(fileExist(ofAnotherDevice));
}

TEST_F(Packages, ThatWaitForTheNextStartAreNoUnfinishedDownloads) {
    const Package hills = offerHills();
    updates.install(hills, {Mirror(mirror.path("/"))});
    ASSERT_TRUE(waitUntil([&] { return updates.Update(), !updates.isFetching("hills"); }));
    std::filesystem::rename(home.path(".Aurilon"), home.path("unplugged"));
    UpdateManager(context).continueUpgrades(true);  // asks nothing
    std::filesystem::rename(home.path("unplugged"), home.path(".Aurilon"));

    const std::string inTheWay = context.getPath("Terrain/" + hillsFile);
    // A folder with something in it can't be replaced by a file of the same name. So recover()
    // fails for this tile, and the failure has to be kept until checkInstalled() can report it.
    std::filesystem::create_directories(inTheWay + "/x");
    takeUpWhatWaits();
    UpdateManager next(context);
    next.continueUpgrades(true);
    next.showPackages();
    next.checkInstalled();
    EXPECT_TRUE(isSaid(L"hills was not installed.\nThe disk is full or can't be written."));
    tapText(L"OK");
    std::filesystem::remove_all(inTheWay);
    // The tile is still waiting after the failure, so the next start succeeds without a new
    // download.
    takeUpWhatWaits();
    EXPECT_TRUE(fileExist(inTheWay));
}

TEST_F(Packages, ThatAreGivenUpLeaveNothing) {
    const Package hills = mirror.offer("hills", "terrain", {{"1.terr", "a"}, {"2.terr", "b"}});
    std::filesystem::remove(mirror.path("hills/2.terr"));
    updates.install(hills, {Mirror(mirror.path("/"))});
    ASSERT_TRUE(waitUntil([&] { return updates.Update(), !updates.isFetching("hills"); }));
    // A file that can't be fetched leaves the good ones in place, to be used when the download
    // goes on. That differs from a wrong checksum, after which nothing is kept.
    ASSERT_TRUE(fileExist(context.getPath("Terrain/incoming/hills/1.terr")));

    // The answer is laid ready beforehand, because the question comes up inside
    // continueUpgrades().
    tapInDialog({L"Give them up"});
    updates.continueUpgrades(true);
    EXPECT_FALSE(updates.isFetching("hills"));
    EXPECT_FALSE(std::filesystem::exists(context.getPath("Terrain/incoming/hills")));
    EXPECT_FALSE(IniFile(home.path("data/Packages/queue.ini")).isSectionAvailable("hills"));
}

TEST_F(Packages, ThatAreGivenUpWithoutTheirDiskGoWhenItIsBack) {
    const Package hills = mirror.offer("hills", "terrain", {{"1.terr", "a"}, {"2.terr", "b"}});
    std::filesystem::remove(mirror.path("hills/2.terr"));
    updates.install(hills, {Mirror(mirror.path("/"))});
    ASSERT_TRUE(waitUntil([&] { return updates.Update(), !updates.isFetching("hills"); }));
    std::filesystem::rename(home.path(".Aurilon"), home.path("unplugged"));
    tapInDialog({L"Give them up"});
    updates.continueUpgrades(true);
    // Another disk with a terrain folder takes the place of the missing one. The manager built on
    // it must not take the absence of the files there as a sign that they are deleted, and has to
    // keep the note.
    std::filesystem::create_directories(home.path(".Aurilon/Terrain"));
    UpdateManager(context).continueUpgrades(true);  // asks nothing, since another disk is there
    std::filesystem::remove_all(home.path(".Aurilon"));
    std::filesystem::rename(home.path("unplugged"), home.path(".Aurilon"));
    EXPECT_TRUE(fileExist(context.getPath("Terrain/incoming/hills/1.terr")));
    // Building the manager is enough: it finds the right disk again, deletes what was given up and
    // then drops the entry from the queue.
    const UpdateManager next(context);
    EXPECT_FALSE(std::filesystem::exists(context.getPath("Terrain/incoming/hills")));
    EXPECT_FALSE(IniFile(home.path("data/Packages/queue.ini")).isSectionAvailable("hills"));
}

TEST_F(Packages, AreFoundWhereTheirDiskIsNow) {
    const TemporaryFolder userHome;
    if (!findMountPoint("", userHome.path(""))) GTEST_SKIP() << "Temporary files are on no disk here";
    const std::string realHome = getUserHome();
    setenv("HOME", userHome.path("").c_str(), 1);
    writeBytes(context.getPath("Terrain/1.terr"), "heights");
    std::filesystem::rename(home.path(".Aurilon"), userHome.path(".Aurilon"));
    // Accepts the place only if its caption also says that such data are there, so the tap takes
    // up the existing folder instead of copying to it.
    const Place marked = [this]() -> std::optional<irr::core::position2di> {
        for (const auto* element : findAll<irr::gui::IGUIElement>())
            if (const std::wstring text = element->getText();
                text.starts_with(L"User home") && text.ends_with(L" free, has such data)"))
                return element->getAbsolutePosition().getCenter();
        return {};
    };
    openData(L"Packages");
    tapAndAnswer(L"Move data", {at(L"Terrain"), marked});
    setenv("HOME", realHome.c_str(), 1);
    EXPECT_EQ(readBytes(context.getPath("Terrain/1.terr")), "heights");
    EXPECT_EQ(context.systemManager->getMissingData().size(), 3u) << "of the other kinds nobody was asked";
}
