#include <gmock/gmock.h>
#include <signal.h>
#include <sys/resource.h>

#include "charts/backgrounds/bgFile.h"
#include "foundation/files/files.h"
#include "net/LocalServer.h"
#include "shell/system/DataLocations.h"
#include "shell/system/removalList.h"
#include "terrain/terrainFolder.h"
#include "updates/OSMTileUpdater.h"
#include "updates/TestMirror.h"
#include "updates/packages/DownloadThread.h"
#include "updates/packages/PackageStore.h"
#include "updates/packages/fileNames.h"

using enum Download::Outcome;

TEST(PackageLists, NameOnlyFilesOfTheirKind) {
    using enum Package::Kind;
    for (const auto& [kind, name] : {std::pair{Chart, "Names.dat"},
                                     {Terrain, "133150.terr"},
                                     {Image, "ifrh_431575.png"},
                                     {Tiles, "11_2047_0.png"}})
        EXPECT_TRUE(isFileOfKind(name, kind)) << name;
    for (const auto& [kind, name] : {std::pair{Chart, "../Names.dat"},
                                     {Terrain, "../1.terr"},
                                     {Terrain, "133151.terr"},
                                     {Terrain, "-1.terr"},
                                     {Terrain, "01.terr"},
                                     {Terrain, "1.terr/../x"},
                                     {Terrain, "Names.dat"},
                                     {Image, "vfr_.png"},
                                     {Tiles, "12_0_0.png"},
                                     {Tiles, "2_4_0.png"},
                                     {Tiles, "2_0_0.png_"}})
        EXPECT_FALSE(isFileOfKind(name, kind)) << name;

    const auto catalogue =
        parseCatalogue(R"({"packages": [{"id": "../a", "kind": "chart"}, {"id": "b", "kind": "code"}, 7,
        {"id": "c-1", "kind": "tiles", "name": "C", "version": "2a", "bytes": 5}]})");
    ASSERT_EQ(catalogue.value().size(), 1u);
    EXPECT_EQ(catalogue->front().version, "2a");
    EXPECT_FALSE(parseCatalogue("<html>"));
}

class PackageFiles : public testing::Test {
protected:
    PackageFiles() {
        for (const char* folder : {"data", ".Aurilon"}) std::filesystem::create_directory(home.path(folder));
        IniFile places;
        for (const char* key : {"Backgrounds", "Terrain", "Data", "Logs"})
            places.set("", key, home.path("/"));
        EXPECT_TRUE(places.save(home.path("data/data.ini")));
        locations.loadPaths();
    }

    Download fetch(const Package& package, std::vector<Mirror> mirrors) {
        downloads.add({package, std::move(mirrors), PackageStore(locations).getIncomingFolder(package)});
        return waitForDownload();
    }
    Download waitForDownload() {
        std::optional<Download> download;
        EXPECT_TRUE(waitUntil([&] { return (download = downloads.takeFinished()).has_value(); }));
        return download.value();
    }
    /// Each time by another store, as after a restart.
    PackageStore::Result install(const Package& package) {
        const Download download = fetch(package, {Mirror(home.path("nothing")), Mirror(mirror.path("/"))});
        EXPECT_EQ(download.outcome, Complete);
        return PackageStore(locations).install(download);
    }
    std::string read(const std::string& file) const {
        return readFile(locations.getAbsolutePath(file), 1 << 24).value_or("none");
    }

    /// What a web server would answer from the mirror's folder.
    std::string serve(const std::string& request) const {
        const std::string bytes = readBytes(mirror.path(request.substr(5, request.find(" HTTP") - 5)));
        const std::size_t range = request.find("Range: bytes=");
        if (range == request.npos) return LocalServer::page(bytes);
        const std::size_t from = std::stoul(request.substr(range + 13));
        return LocalServer::page(bytes.substr(from), "206 Partial Content",
                                 "Content-Range: bytes " + std::to_string(from) + "-" +
                                     std::to_string(bytes.size() - 1) + "/" + std::to_string(bytes.size()) +
                                     "\r\n");
    }

    const TemporaryFolder home;
    DataLocations locations{home.path("/")};
    TestMirror mirror;
    DownloadThread downloads;
    static constexpr auto done = PackageStore::Result::Done;
};

TEST_F(PackageFiles, OfAChartWaitForTheNextStartToGo) {
    EXPECT_EQ(install(mirror.offer("land", "chart", {{"Elements.dat", "old"}})), done);
    IniFile settings(home.path("data/data.ini"));
    settings.set("", "Vendor", "Another");  // which the update doesn't become of
    ASSERT_TRUE(settings.save(home.path("data/data.ini")));
    EXPECT_EQ(install(mirror.offer("land", "chart", {{"Elements.dat", "new"}}, 2)), done);
    EXPECT_EQ(read("ChartData/p000/Elements.dat"), "old") << "it is open";
    EXPECT_EQ(read("ChartData/p001/Elements.dat"), "new");
    EXPECT_THAT(IniFile(locations.getAbsolutePath("ChartData/p001.sci")).getSection(""),
                testing::ElementsAre(std::pair("AreaName", "land"), std::pair("ChartVersion", "2"),
                                     std::pair("Location", "p001/"), std::pair("Vendor", "Aurilon")));
    EXPECT_EQ(read("ChartData/p000.sci"), "none");
    EXPECT_EQ(read("data/remList.txt"), locations.getAbsolutePath("data/recent\n"));

    EXPECT_EQ(PackageStore(locations).remove("land"), done);
    EXPECT_TRUE(PackageStore(locations).getInstalled().empty());
    EXPECT_EQ(install(mirror.offer("other", "chart", {{"Names.dat", "third"}})), done);
    EXPECT_EQ(read("ChartData/p002/Names.dat"), "third") << "a number that is still in use isn't free";

    const auto countRemovals = [this] { return std::ranges::count(read("data/remList.txt"), '\n'); };
    const auto before = countRemovals();
    EXPECT_EQ(install(mirror.offer("last", "chart", {{"Names.dat", "4"}})), done);
    EXPECT_EQ(countRemovals(), before);
    writeBytes(locations.getAbsolutePath("ChartData/World.sci"), "Vendor = Aurilon\n");
    EXPECT_EQ(install(mirror.offer("between", "chart", {{"Names.dat", "5"}})), done);
    EXPECT_EQ(countRemovals(), before + 1) << "the ids of its elements change";

    PackageStore(locations).recover();
    EXPECT_EQ(read("ChartData/p000/Elements.dat") + read("ChartData/p001/Elements.dat"), "nonenone");
    EXPECT_EQ(read("ChartData/p002/Names.dat"), "third");
}

TEST_F(PackageFiles, ThatNeighboursShareStayUntilBothAreGone) {
    EXPECT_EQ(install(mirror.offer("west", "terrain", {{"1.terr", "a"}, {"2.terr", "b"}})), done);
    EXPECT_EQ(install(mirror.offer("east", "terrain", {{"2.terr", "b"}, {"3.terr", "c"}})), done);
    EXPECT_EQ(install(mirror.offer("east", "terrain", {{"2.terr", "B"}, {"4.terr", "d"}}, 2)), done);
    EXPECT_EQ(PackageStore(locations).remove("west"), done);
    EXPECT_EQ(
        read("Terrain/1.terr") + read("Terrain/2.terr") + read("Terrain/3.terr") + read("Terrain/4.terr"),
        "noneBnoned");
    EXPECT_TRUE(isTerrainDirty(locations.getAbsolutePath("Terrain/")));

    EXPECT_EQ(install(mirror.offer("streets", "tiles", {{"3_4_2.png", "tile"}})), done);
    EXPECT_EQ(read("Images/tiles/3/4/2.png"), "tile");
}

TEST_F(PackageFiles, OfRasterChartsAreIndexedAndOfOneKind) {
    const std::string index = locations.getAbsolutePath("Images/Aurilon_vfr.bg");
    EXPECT_EQ(install(mirror.offer("north", "image", {{"vfr_7.png", "n"}})), done);
    EXPECT_EQ(install(mirror.offer("south", "image", {{"vfr_9.png", "s"}})), done);
    EXPECT_THAT(parseBgFile(index).areas, testing::UnorderedElementsAre(7, 9));
    EXPECT_EQ(read("Images/Aurilon_Backgrounds/vfr_9.png"), "s");
    EXPECT_THAT(read("Images/Aurilon_Backgrounds/dirty.ini"), testing::HasSubstr("1"));
    const Package airways = mirror.offer("airways", "image", {{"ifr_7.png", "i"}});
    EXPECT_EQ(install(airways), PackageStore::Result::SecondChartKind);

    EXPECT_EQ(PackageStore(locations).remove("north"), done);
    EXPECT_THAT(parseBgFile(index).areas, testing::ElementsAre(9));
    EXPECT_EQ(PackageStore(locations).remove("south"), done);
    EXPECT_EQ(install(airways), done);
}

TEST_F(PackageFiles, ThatAreWrongOrFindNoRoomLeaveTheOldOnes) {
    EXPECT_EQ(install(mirror.offer("hills", "terrain", {{"1.terr", "old"}})), done);
    const std::vector<Mirror> mirrors{Mirror(mirror.path("/"))};
    EXPECT_EQ(fetch(mirror.offer("hills", "terrain", {{"../x.terr", "new"}}), mirrors).outcome, BadFileList);
    EXPECT_EQ(fetch(mirror.offer("hills", "terrain", {}), mirrors).outcome, Empty);
    const Package package = mirror.offer("hills", "terrain", {{"1.terr", "newer"}});
    for (const char* bytes : {"wrong", "new", "newer still"}) {
        writeBytes(mirror.path("hills/1.terr"), bytes);
        EXPECT_EQ(fetch(package, mirrors).outcome, Damaged) << bytes;
    }

    writeBytes(mirror.path("hills/1.terr"), "newer");
    signal(SIGXFSZ, SIG_IGN);
    rlimit limit{};
    getrlimit(RLIMIT_FSIZE, &limit);
    const rlimit full{2, limit.rlim_max};
    setrlimit(RLIMIT_FSIZE, &full);
    const Download::Outcome outcome = fetch(package, mirrors).outcome;
    setrlimit(RLIMIT_FSIZE, &limit);
    EXPECT_EQ(outcome, NoRoom);
    EXPECT_EQ(read("Terrain/1.terr"), "old");
    EXPECT_EQ(install(package), done);
    EXPECT_EQ(read("Terrain/1.terr"), "newer");
}

TEST_F(PackageFiles, OfAnInstallationThatWasCutOffAreCleanedUp) {
    EXPECT_EQ(install(mirror.offer("land", "chart", {{"Elements.dat", "old"}})), done);
    const Package package =
        mirror.offer("land", "chart", {{"Elements.dat", "new"}, {"Names.dat", "names"}}, 2);
    const Download download = fetch(package, {Mirror(mirror.path("/"))});
    std::filesystem::remove(download.folder + "Names.dat");  // it gets no further than a kill would let it
    EXPECT_EQ(PackageStore(locations).install(download), PackageStore::Result::WriteError);
    EXPECT_EQ(PackageStore(locations).getInstalled().at(0).version, "1");
    EXPECT_EQ(read("ChartData/p001.sci") + read("data/remList.txt"), "nonenone");

    EXPECT_EQ(install(package), done);
    EXPECT_EQ(PackageStore(locations).getInstalled().at(0).version, "2");
    PackageStore(locations).recover();
    EXPECT_EQ(read("ChartData/p000/Elements.dat") + read("ChartData/p001/Elements.dat"), "nonenone");
    EXPECT_EQ(read("ChartData/p002/Elements.dat"), "new");
}

TEST_F(PackageFiles, OfAnotherDiskStayAfterAnInstallationThatWasCutOff) {
    const Package hills = mirror.offer("hills", "terrain", {{"1.terr", "a"}, {"2.terr", "b"}});
    const Download download = fetch(hills, {Mirror(mirror.path("/"))});
    std::filesystem::remove(download.folder + "2.terr");
    EXPECT_EQ(PackageStore(locations).install(download), PackageStore::Result::WriteError);
    const std::string ours = home.path(".Aurilon"), unplugged = home.path("unplugged");
    std::filesystem::rename(ours, unplugged);
    PackageStore(locations).recover();
    EXPECT_FALSE(std::filesystem::is_empty(home.path("data/Packages"))) << "it waits for its disk";

    std::filesystem::create_directories(ours + "/Terrain");
    writeBytes(ours + "/Terrain/1.terr", "a");
    PackageStore(locations).recover();
    EXPECT_EQ(read("Terrain/1.terr"), "a");

    std::filesystem::remove_all(ours);
    std::filesystem::rename(unplugged, ours);
    PackageStore(locations).recover();
    EXPECT_EQ(read("Terrain/1.terr"), "none");
    EXPECT_TRUE(std::filesystem::is_empty(home.path("data/Packages")));
}

TEST_F(PackageFiles, GoFromTheirOwnDiskOnly) {
    namespace fs = std::filesystem;
    const std::string reader = home.path(".Aurilon");  // whatever stick is plugged in lies there
    const std::vector<std::string> files{"ChartData/p000.sci", "ChartData/p000/Elements.dat",
                                         "Terrain/1.terr"};
    const auto countFiles = [&] {
        return std::ranges::count_if(files, [&](const std::string& file) { return read(file) != "none"; });
    };
    const auto start = [&] {
        removeListedFiles(locations);
        PackageStore(locations).recover();
    };
    for (const bool isOfEarlierVersion : {false, true}) {
        SCOPED_TRACE(isOfEarlierVersion);
        EXPECT_EQ(install(mirror.offer("land", "chart", {{"Elements.dat", "land"}})), done);
        EXPECT_EQ(install(mirror.offer("hills", "terrain", {{"1.terr", "a"}})), done);
        if (isOfEarlierVersion) {
            for (const auto& file : fs::directory_iterator(home.path("data/Packages"))) {
                IniFile record(file.path());
                record.set("", "listed", "");
                ASSERT_TRUE(record.save(file.path()));
            }
            for (const auto& entry : fs::directory_iterator(reader))
                if (entry.is_regular_file()) fs::remove(entry);
            start();
        }
        for (const char* data : {"ChartData", "Terrain"}) {
            fs::create_directories(home.path("friend"));
            fs::copy(reader + "/" + data, home.path("friend/") + data, fs::copy_options::recursive);
        }
        writeBytes(home.path("friend/user-friend.txt"), "ChartData/\nTerrain/\n");
        fs::rename(reader, home.path("mine"));
        fs::rename(home.path("friend"), reader);
        start();
        for (const char* id : {"land", "hills"}) {
            EXPECT_TRUE(PackageStore(locations).isMissing(id));
            EXPECT_EQ(PackageStore(locations).remove(id), done);
        }
        start();
        EXPECT_EQ(countFiles(), 3);
        EXPECT_TRUE(PackageStore(locations).getInstalled().empty());

        fs::remove_all(reader);
        fs::rename(home.path("mine"), reader);
        EXPECT_EQ(countFiles(), 3);
        start();
        EXPECT_EQ(countFiles(), 0);
        EXPECT_TRUE(fs::is_empty(home.path("data/Packages")));
    }
}

TEST_F(PackageFiles, OnACopiedDiskAreOursUnlessAnotherDeviceUsesIt) {
    namespace fs = std::filesystem;
    const std::string reader = home.path(".Aurilon"), copy = home.path("copy");
    for (const bool isUsedByOthers : {false, true}) {
        SCOPED_TRACE(isUsedByOthers);
        EXPECT_EQ(install(mirror.offer("land", "chart", {{"Elements.dat", "land"}})), done);
        fs::copy(reader, copy, fs::copy_options::recursive);
        if (isUsedByOthers) {
            writeBytes(copy + "/user-friend.txt", "ChartData/\n");
            EXPECT_EQ(PackageStore(locations).remove("land"), done);
        }
        fs::rename(reader, home.path("mine"));
        fs::rename(copy, reader);
        PackageStore(locations).recover();
        EXPECT_EQ(PackageStore(locations).isMissing("land"), false);
        if (!isUsedByOthers) {
            EXPECT_EQ(PackageStore(locations).remove("land"), done);
        }
        PackageStore(locations).recover();
        EXPECT_EQ(read("ChartData/p000/Elements.dat"), isUsedByOthers ? "land" : "none");
        fs::remove_all(reader);
        fs::rename(home.path("mine"), reader);
        PackageStore(locations).recover();
        fs::remove_all(reader + "/ChartData");
        fs::create_directory(reader + "/ChartData");
    }
}

TEST_F(PackageFiles, ThatAnotherDeviceHasInstalledTooStayForIt) {
    const TemporaryFolder device;
    std::filesystem::create_directory(device.path("data"));
    DataLocations others(device.path("/"));
    others.setTerrainPath(locations.getTerrainPath());
    const Package hills = mirror.offer("hills", "terrain", {{"1.terr", "a"}});
    EXPECT_EQ(install(hills), done);
    EXPECT_EQ(PackageStore(others).install(fetch(hills, {Mirror(mirror.path("/"))})), done);
    EXPECT_EQ(install(hills), done);
    EXPECT_EQ(PackageStore(locations).remove("hills"), done);
    EXPECT_EQ(read("Terrain/1.terr"), "a");
    EXPECT_EQ(PackageStore(others).remove("hills"), done);
    EXPECT_EQ(read("Terrain/1.terr"), "none");
}

TEST_F(PackageFiles, GoOnWhereAConnectionWasLost) {
    const std::string heights(100000, 'h');
    const Package package = mirror.offer("hills", "terrain", {{"1.terr", heights}});
    LocalServer cutting([this](const std::string& request) { return serve(request).substr(0, 60000); });
    LocalServer resuming([this](const std::string& request) { return serve(request); });
    LocalServer simple(
        [this](const std::string& request) { return serve(request.substr(0, request.find("Range"))); });
    for (LocalServer* second : {&resuming, &simple}) {
        EXPECT_EQ(fetch(package, {Mirror(cutting.url())}).outcome, Unreachable);
        const Download download = fetch(package, {Mirror(second->url())});
        ASSERT_EQ(download.outcome, Complete);
        EXPECT_THAT(second->requests().at(1), testing::HasSubstr("Range: bytes=59"));
        EXPECT_EQ(PackageStore(locations).install(download), done);
        EXPECT_EQ(read("Terrain/1.terr"), heights);
    }
}

TEST_F(PackageFiles, CanBeCancelledWhileTheServerIsSilent) {
    const Package first = mirror.offer("first", "terrain", {{"1.terr", "a"}}),
                  second = mirror.offer("second", "terrain", {{"2.terr", "b"}});
    LocalServer server([this](const std::string& request) {
        return request.find(".terr") == request.npos ? serve(request) : "";
    });
    for (const Package& package : {first, second})
        downloads.add({package, {Mirror(server.url())}, home.path(package.id + "/")});
    ASSERT_TRUE(waitUntil([&] { return server.requests().size() == 2; }));
    EXPECT_EQ(downloads.getProgress().value().waitingCount, 1u);
    for (const char* id : {"second", "first"}) {
        downloads.cancel(id);
        EXPECT_EQ(waitForDownload().outcome, Cancelled);
        EXPECT_FALSE(std::filesystem::exists(home.path(id)));
    }
    EXPECT_TRUE(downloads.isIdle());
}

TEST(MapTiles, AreFetchedAroundAPlaceWhenTheyArePictures) {
    const std::vector<OSMTileIndex> around = OSMTileUpdater::findTilesAround({179.5, -17});
    for (const OSMTileIndex tile : {OSMTileIndex{3, 2, 2}, {0, 2, 2}, {2045, 1122, 11}, {2, 1122, 11}})
        EXPECT_THAT(around, testing::Contains(tile));
    EXPECT_LT(around.size(), 300u);

    const std::string picture = "\x89PNG\r\n\x1A\npixels";
    LocalServer store([&](const std::string& request) {
        return LocalServer::page(request.starts_with("GET /2/3/2.png") ? picture : "<html>");
    });
    const TemporaryFolder folder;
    OSMTileUpdater updater;
    updater.start({{0, 2, 2}, {3, 2, 2}}, store.url(), folder.path("tiles/"));
    ASSERT_TRUE(waitUntil([&] { return !updater.isRunning(); }));
    EXPECT_EQ(updater.getProgress().saved, 1u);
    EXPECT_EQ(readBytes(folder.path("tiles/2/3/2.png")), picture);
    EXPECT_FALSE(fileExist(folder.path("tiles/2/0/2.png")));
}
