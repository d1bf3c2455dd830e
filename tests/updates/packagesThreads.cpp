/*
 * Checks how packages are fetched, installed, replaced and removed, against real files in
 * temporary folders. A package offered by the mirror is fetched by the download thread into the
 * incoming folder that PackageStore names, and the finished Download is then handed to install().
 * A chart gets a numbered folder of its own at once, while terrain and raster charts wait in the
 * incoming folder until recover() runs, as it would at the next program start. Most expectations
 * therefore come in pairs, before and after start(). The first tests cover file names, the
 * catalogue and the download queue, the last one the map tiles.
 */
#include <gmock/gmock.h>
#include <signal.h>
#include <sys/resource.h>

#include <fstream>

#include "charts/backgrounds/bgFile.h"
#include "foundation/files/files.h"
#include "foundation/text/strings.h"
#include "net/LocalServer.h"
#include "shell/system/DataLocations.h"
#include "support/ownMounts.h"
#include "terrain/terrainFolder.h"
#include "updates/OSMTileUpdater.h"
#include "updates/TestMirror.h"
#include "updates/packages/DownloadQueueFile.h"
#include "updates/packages/DownloadThread.h"
#include "updates/packages/PackageStore.h"
#include "updates/packages/fileNames.h"

using enum Download::Outcome;

// Names come from outside and end up in paths, so a name must match its kind exactly. Anything
// with a folder in it, a sign, a leading zero or a trailing character is refused, and so is a
// number past the end: 133150 is accepted, 133151 is not. Tiles are zoom_x_y, and zoom z has 2^z
// columns: 11_2047_0 is the last column of 2048, while 2_4_0 lies outside the columns 0 to 3.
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

    // Bad entries are dropped one by one and don't spoil the rest: an id with a path in it, an
    // unknown kind and a bare number go, and only c-1 is left. Text that isn't JSON gives no
    // catalogue at all, which differs from an empty one.
    const auto catalogue =
        parseCatalogue(R"({"packages": [{"id": "../a", "kind": "chart"}, {"id": "b", "kind": "code"}, 7,
        {"id": "c-1", "kind": "tiles", "name": "C", "version": "2a", "bytes": 5}]})");
    ASSERT_EQ(catalogue.value().size(), 1u);
    EXPECT_EQ(catalogue->front().version, "2a");
    EXPECT_FALSE(parseCatalogue("<html>"));
}

// Taking an entry off the queue must work even when no block is free, or a finished download would
// still be listed after a restart.
TEST(DownloadQueue, GetsShorterOnAFullDisk) {
    inOwnMounts([] {
        const TemporaryFolder disk;
        ASSERT_EQ(mount("none", disk.path("").c_str(), "tmpfs", 0, "size=64k"), 0);
        DownloadQueueFile queue(disk.path("queue.ini"));
        for (const char* id : {"hills", "valleys"}) {
            Package package;
            package.id = id;
            queue.add({package, {}, {}});
        }
        // 100000 bytes are more than the 64k of the tmpfs, so this write runs until the disk is
        // full. The stream is a temporary, so it is flushed and closed before the queue is
        // touched.
        std::ofstream(disk.path("flight.dat")) << std::string(100000, 'x');
        queue.remove("hills");
        // A second DownloadQueueFile reads what is really on the disk, not what the first one may
        // remember.
        const std::vector<Download> left = DownloadQueueFile(disk.path("queue.ini")).read();
        ASSERT_EQ(left.size(), 1u);
        EXPECT_EQ(left[0].package.id, "valleys");
    });
}

// Gives each test a home folder of its own, a mirror and a download thread. Nothing but the files
// carries over between the steps, since the helpers make a new PackageStore for each call, as a
// restarted program would.
class PackageFiles : public testing::Test {
protected:
    PackageFiles() {
        for (const char* folder :
             {"data", ".Aurilon/Images", ".Aurilon/Terrain", ".Aurilon/ChartData", ".Aurilon/Logs"})
            std::filesystem::create_directories(home.path(folder));
        // loadPaths() reads these places from data.ini, so the file has to be saved before the
        // call.
        IniFile places;
        for (const char* key : {"Backgrounds", "Terrain", "Data", "Logs"})
            places.set("", key, home.path("/"));
        EXPECT_TRUE(places.save(home.path("data/data.ini")));
        locations.loadPaths();
    }

    // Blocks until the download has ended, well or badly, and returns it with its outcome. It
    // doesn't install anything, so a test can look at or spoil the incoming folder in between.
    Download fetch(const Package& package, std::vector<Mirror> mirrors) {
        downloads.add({package, std::move(mirrors), PackageStore(locations).getIncomingFolder(package)});
        return waitForDownload();
    }
    Download waitForDownload() {
        std::optional<Download> download;
        // The lambda keeps what it took in download, because a later call to takeFinished() need
        // not give it again. If the wait runs out, the expectation fails first and value() then
        // throws, which ends the test.
        EXPECT_TRUE(waitUntil([&] { return (download = downloads.takeFinished()).has_value(); }));
        return download.value();
    }
    void start() const { PackageStore(locations).recover(); }
    // The first mirror is a folder that doesn't exist, so each install also shows that the
    // download moves on to the next mirror.
    PackageStore::Result install(const Package& package) {
        const Download download = fetch(package, {Mirror(home.path("nothing")), Mirror(mirror.path("/"))});
        EXPECT_EQ(download.outcome, Complete);
        return PackageStore(locations).install(download);
    }
    // The id has to be installed, since the iterator that find() gives is dereferenced unchecked.
    PackageStore::Result remove(const std::string& id) const {
        const auto packages = PackageStore(locations).getInstalled();
        return PackageStore(locations).remove(*std::ranges::find(packages, id, &Package::id));
    }
    // Gives "id version;" for each package, with " in part" before the semicolon when files of it
    // are missing, such as "hills 2 in part;". No packages give an empty string, so tests can
    // append file contents to it and compare both at once.
    std::string listInstalled() const {
        std::string list;
        for (const auto& package : PackageStore(locations).getInstalled())
            list += package.id + " " + package.version + (package.isWhole ? ";" : " in part;");
        return list;
    }
    // A file that can't be read counts as "none". Tests join several reads, so "noneBnoned" means
    // none, B, none, d.
    std::string read(const std::string& file) const {
        return readFile(locations.getAbsolutePath(file), 1 << 24).value_or("none");
    }

    /// What a web server would answer from the mirror's folder.
    std::string serve(const std::string& request) const {
        // Cuts the path out of the request line. In "GET /hills/1.terr HTTP/1.1" the text " HTTP"
        // starts at 17, and 17 - 5 leaves the 12 characters of "hills/1.terr" after "GET /".
        const std::string bytes = readBytes(mirror.path(request.substr(5, request.find(" HTTP") - 5)));
        const std::size_t range = request.find("Range: bytes=");
        if (range == request.npos) return LocalServer::page(bytes);
        // 13 is the length of "Range: bytes=", and stoul stops at the dash behind the number. The
        // answer runs to the end of the file, whose last byte is size - 1: from 59900 of 100000
        // bytes gives "bytes 59900-99999/100000".
        const std::size_t from = std::stoul(request.substr(range + 13));
        return LocalServer::page(bytes.substr(from), "206 Partial Content",
                                 "Content-Range: bytes " + std::to_string(from) + "-" +
                                     std::to_string(bytes.size() - 1) + "/" + std::to_string(bytes.size()) +
                                     "\r\n");
    }

    // The order matters: locations is built from home, and downloads comes last so that it is
    // destroyed before the folders it writes to.
    const TemporaryFolder home;
    DataLocations locations{home.path("/")};
    TestMirror mirror;
    DownloadThread downloads;
    static constexpr auto done = PackageStore::Result::Done;
};

// An update goes into a new folder beside the old one, and only the record, the .sci file, changes
// over at once. The old files may be open in the running program, so they stay until start().
TEST_F(PackageFiles, OfAChartWaitForTheNextStartToGo) {
    writeBytes(home.path("data/recent"), "places");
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

    EXPECT_EQ(remove("land"), done);
    EXPECT_TRUE(PackageStore(locations).getInstalled().empty());
    // p000 and p001 have no record any more, but their files still lie there until start(), so the
    // next chart has to take p002.
    EXPECT_EQ(install(mirror.offer("other", "chart", {{"Names.dat", "third"}})), done);
    EXPECT_EQ(read("ChartData/p002/Names.dat"), "third") << "a number that is still in use isn't free";

    start();
    EXPECT_EQ(read("ChartData/p000/Elements.dat") + read("ChartData/p001/Elements.dat"), "nonenone");
    EXPECT_EQ(read("ChartData/p002/Names.dat"), "third");
    EXPECT_EQ(read("data/recent"), "places");
}

// These files have fixed names and can't lie side by side like chart folders. The new version is
// therefore listed at once, while the file in place changes only at start().
TEST_F(PackageFiles, OfTerrainAndRasterChartsComeAndGoAtAStart) {
    for (const auto& [kind, name, path] : {std::tuple("terrain", "1.terr", "Terrain/1.terr"),
                                           {"image", "vfr_1.png", "Images/Aurilon_Backgrounds/vfr_1.png"}}) {
        EXPECT_EQ(install(mirror.offer(kind, kind, {{name, "old"}})), done);
        EXPECT_EQ(listInstalled() + read(path), kind + std::string(" 1;none"));
        start();
        // Version 3 arrives before a start has put version 2 in place. The one that waited is
        // dropped, and the old file stays until version 3 replaces it.
        EXPECT_EQ(install(mirror.offer(kind, kind, {{name, "never used"}}, 2)), done);
        EXPECT_EQ(install(mirror.offer(kind, kind, {{name, "new"}}, 3)), done);
        EXPECT_EQ(listInstalled() + read(path), kind + std::string(" 3;old"));
        start();
        EXPECT_EQ(listInstalled() + read(path), kind + std::string(" 3;new"));
        EXPECT_EQ(remove(kind), done);
        EXPECT_EQ(listInstalled() + read(path), "new");
        start();
        EXPECT_EQ(read(path), "none");
    }
}

// Removing a package may only delete files that it really put in place. Whatever lay there before,
// or came there since, belongs to the user.
TEST_F(PackageFiles, ThatWereNeverReplacedStayWhenThePackageGoes) {
    namespace fs = std::filesystem;
    const std::string first = locations.getAbsolutePath("Terrain/1.terr"),
                      second = locations.getAbsolutePath("Terrain/2.terr");
    const Package hills = mirror.offer("hills", "terrain", {{"1.terr", "new"}, {"2.terr", "new"}});
    const auto removeHills = [&] {
        EXPECT_EQ(remove("hills"), done);
        EXPECT_TRUE(PackageStore(locations).removeIncoming(hills));
    };
    writeBytes(first, "mine");
    EXPECT_EQ(install(hills), done);
    // The package goes before any start, so "mine" was never overwritten and must survive.
    removeHills();
    start();
    EXPECT_EQ(listInstalled() + read("Terrain/1.terr"), "mine");

    EXPECT_EQ(install(hills), done);
    // A folder with something in it stands where 2.terr belongs, so start() gets 1.terr into place
    // and then can't go on. The removal that follows has to tell the two apart: 1.terr goes, and
    // the user's later 2.terr stays.
    fs::create_directories(second + "/in the way");
    start();
    EXPECT_EQ(read("Terrain/1.terr"), "new") << "it got that far";
    removeHills();
    fs::remove_all(second);
    writeBytes(second, "mine");
    start();
    EXPECT_EQ(listInstalled() + read("Terrain/1.terr") + read("Terrain/2.terr"), "nonemine");
}

TEST_F(PackageFiles, ThatGetLostWhileTheyWaitLeaveTheOldOnes) {
    EXPECT_EQ(install(mirror.offer("hills", "terrain", {{"1.terr", "old"}, {"2.terr", "old"}})), done);
    start();
    const Package next = mirror.offer("hills", "terrain", {{"1.terr", "new"}, {"2.terr", "new"}}, 2);
    const std::string incoming = PackageStore(locations).getIncomingFolder(next);
    // First the whole waiting folder is lost, then only one of its two files. In the second round
    // 1.terr is still there, yet it must not be put in place alone: the result is "oldold", not a
    // mix of versions.
    for (const std::string& lost : {incoming, incoming + "2.terr"}) {
        EXPECT_EQ(install(next), done);
        std::filesystem::remove_all(lost);
        EXPECT_EQ(listInstalled(), "hills 2 in part;");
        start();
        EXPECT_EQ(listInstalled() + read("Terrain/1.terr") + read("Terrain/2.terr"), "hills 1;oldold");
    }
}

// A fetch that breaks off must not cost the user the version that already waits, so the two can't
// share one incoming folder.
TEST_F(PackageFiles, ThatWaitStayUntilTheirSuccessorIsWhole) {
    const PackageStore store(locations);
    const std::vector<Mirror> mirrors{Mirror(mirror.path("/"))};
    for (const std::string version : {"1", "3"}) {  // they wait in the first folder, then in the second
        EXPECT_EQ(install(mirror.offer("hills", "terrain", {{"1.terr", version}}, std::stoi(version))), done);
        const Package next = mirror.offer("hills", "terrain", {{"1.terr", "half"}, {"2.terr", "half"}}, 2);
        // With this file gone from the mirror the fetch gets 1.terr and then fails, which leaves a
        // half package beside the waiting one.
        std::filesystem::remove(mirror.path("hills/2.terr"));
        EXPECT_EQ(fetch(next, mirrors).outcome, Unreachable);
        EXPECT_TRUE(store.hasIncoming(next));
        EXPECT_EQ(listInstalled(), "hills " + version + ";");
    }
    start();
    EXPECT_EQ(listInstalled() + read("Terrain/1.terr"), "hills 3;3");

    // 1.terr has the same bytes as in the fetch that broke off, so the copy already there can
    // serve version 4 too, and the new content of 2.terr is what is still needed.
    const Package next = mirror.offer("hills", "terrain", {{"1.terr", "half"}, {"2.terr", "whole"}}, 4);
    EXPECT_TRUE(fileExist(store.getIncomingFolder(next) + "1.terr")) << "it goes on from there";
    EXPECT_EQ(install(next), done);
    start();
    EXPECT_EQ(listInstalled() + read("Terrain/1.terr") + read("Terrain/2.terr"), "hills 4;halfwhole");
    EXPECT_TRUE(std::filesystem::is_empty(locations.getAbsolutePath("Terrain/incoming")));
}

TEST_F(PackageFiles, ThatNeighboursShareStayUntilBothAreGone) {
    EXPECT_EQ(install(mirror.offer("west", "terrain", {{"1.terr", "a"}, {"2.terr", "b"}})), done);
    EXPECT_EQ(install(mirror.offer("east", "terrain", {{"2.terr", "b"}, {"3.terr", "c"}})), done);
    start();
    EXPECT_EQ(install(mirror.offer("east", "terrain", {{"2.terr", "B"}, {"4.terr", "d"}}, 2)), done);
    EXPECT_EQ(remove("west"), done);
    start();
    EXPECT_EQ(
        read("Terrain/1.terr") + read("Terrain/2.terr") + read("Terrain/3.terr") + read("Terrain/4.terr"),
        "noneBnoned");
    EXPECT_TRUE(isTerrainDirty(locations.getAbsolutePath("Terrain/")));

    // Tiles don't wait for a start. The name 3_4_2.png is split at the underscores into the
    // folders 3 and 4 and the file 2.png.
    EXPECT_EQ(install(mirror.offer("streets", "tiles", {{"3_4_2.png", "tile"}})), done);
    EXPECT_EQ(read("Images/tiles/3/4/2.png"), "tile");
}

// The index of a chart kind lists the area numbers found in the file names, so vfr_7.png and
// vfr_9.png give 7 and 9. It has to follow each installation and removal once start() has carried
// it out.
TEST_F(PackageFiles, OfRasterChartsAreIndexedAndOfOneKind) {
    const std::string index = locations.getAbsolutePath("Images/Aurilon_vfr.bg");
    EXPECT_EQ(install(mirror.offer("north", "image", {{"vfr_7.png", "n"}})), done);
    EXPECT_EQ(install(mirror.offer("south", "image", {{"vfr_9.png", "s"}})), done);
    const Package airways = mirror.offer("airways", "image", {{"ifr_7.png", "i"}});
    // vfr charts are only waiting here and none is in place yet, but they already rule out a
    // second kind. Once the last of them is removed, airways may be installed even before the next
    // start.
    EXPECT_EQ(install(airways), PackageStore::Result::SecondChartKind) << "of those that wait";
    start();
    EXPECT_THAT(parseBgFile(index).areas, testing::UnorderedElementsAre(7, 9));
    EXPECT_EQ(read("Images/Aurilon_Backgrounds/vfr_9.png"), "s");
    EXPECT_THAT(read("Images/Aurilon_Backgrounds/dirty.ini"), testing::HasSubstr("1"));
    EXPECT_EQ(install(airways), PackageStore::Result::SecondChartKind);

    EXPECT_EQ(remove("north"), done);
    start();
    EXPECT_THAT(parseBgFile(index).areas, testing::ElementsAre(9));
    EXPECT_EQ(remove("south"), done);
    EXPECT_EQ(install(airways), done);
    start();
    EXPECT_TRUE(parseBgFile(index).areas.empty());
    EXPECT_THAT(parseBgFile(locations.getAbsolutePath("Images/Aurilon_ifr.bg")).areas,
                testing::ElementsAre(7));
}

TEST_F(PackageFiles, ThatAreWrongOrFindNoRoomLeaveTheOldOnes) {
    EXPECT_EQ(install(mirror.offer("hills", "terrain", {{"1.terr", "old"}})), done);
    start();
    const std::vector<Mirror> mirrors{Mirror(mirror.path("/"))};
    EXPECT_EQ(fetch(mirror.offer("hills", "terrain", {{"../x.terr", "new"}}), mirrors).outcome, BadFileList);
    EXPECT_EQ(fetch(mirror.offer("hills", "terrain", {}), mirrors).outcome, Empty);
    const Package package = mirror.offer("hills", "terrain", {{"1.terr", "newer"}});
    // The file should hold the five bytes "newer". These three have the right length with other
    // content, are too short, and begin rightly but go on too long, so neither the length nor the
    // beginning alone is enough.
    for (const char* bytes : {"wrong", "new", "newer still"}) {
        writeBytes(mirror.path("hills/1.terr"), bytes);
        EXPECT_EQ(fetch(package, mirrors).outcome, Damaged) << bytes;
    }

    writeBytes(mirror.path("hills/1.terr"), "newer");
    // Writing past the file size limit raises SIGXFSZ, which would end the process. When it is
    // ignored, the write fails with an error instead, much as on a full disk.
    signal(SIGXFSZ, SIG_IGN);
    rlimit limit{};
    getrlimit(RLIMIT_FSIZE, &limit);
    // Two bytes are too few for "newer". Only the soft limit is lowered, since an ordinary process
    // couldn't raise the hard one again.
    const rlimit full{2, limit.rlim_max};
    setrlimit(RLIMIT_FSIZE, &full);
    // The limit holds for the whole process, so it also reaches the download thread. The outcome
    // is kept and checked only after the limit is lifted, since a test report written to a file
    // would hit it as well.
    const Download::Outcome outcome = fetch(package, mirrors).outcome;
    setrlimit(RLIMIT_FSIZE, &limit);
    EXPECT_EQ(outcome, NoRoom);
    EXPECT_EQ(read("Terrain/1.terr"), "old");
    EXPECT_EQ(install(package), done);
    start();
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

    // The attempt that failed left p001 taken, so this one lands in p002. start() then clears both
    // the replaced p000 and the remains in p001.
    EXPECT_EQ(install(package), done);
    EXPECT_EQ(PackageStore(locations).getInstalled().at(0).version, "2");
    start();
    EXPECT_EQ(read("ChartData/p000/Elements.dat") + read("ChartData/p001/Elements.dat"), "nonenone");
    EXPECT_EQ(read("ChartData/p002/Elements.dat"), "new");
}

// Folders are renamed to play the part of disks that are swapped. What is installed, and what
// waits to go, must belong to the disk that is there, although each disk may have a p000 of its
// own.
TEST_F(PackageFiles, AreThoseOfTheDiskThatIsThere) {
    namespace fs = std::filesystem;
    const std::string reader = home.path(".Aurilon");  // whatever stick is plugged in lies there
    const Package land = mirror.offer("land", "chart", {{"Elements.dat", "land"}}),
                  hills = mirror.offer("hills", "terrain", {{"1.terr", "a"}});
    EXPECT_EQ(install(land), done);
    EXPECT_EQ(install(hills), done);
    fs::rename(reader, home.path("forgotten"));
    EXPECT_EQ(listInstalled(), "");

    // This disk has a Terrain folder but no ChartData. A chart finds no room there, because the
    // folder is not made for it; once it exists, the same package installs.
    fs::create_directories(reader + "/Terrain");
    EXPECT_EQ(fetch(land, {Mirror(mirror.path("/"))}).outcome, NoRoom) << "nobody chose it for charts";
    fs::create_directory(reader + "/ChartData");
    EXPECT_EQ(install(land), done);
    EXPECT_EQ(listInstalled(), "land 1;");
    EXPECT_EQ(remove("land"), done);
    fs::rename(reader, home.path("second"));
    fs::rename(home.path("forgotten"), reader);
    // On the second disk land was removed and waits to go. That must not touch the p000 of the
    // first disk, which is back now.
    start();
    EXPECT_EQ(listInstalled(), "hills 1;land 1;");

    fs::copy(reader, home.path("copy"), fs::copy_options::recursive);
    fs::rename(reader, home.path("first"));
    fs::rename(home.path("copy"), reader);
    EXPECT_EQ(install(mirror.offer("land", "chart", {{"Elements.dat", "newer"}}, 2)), done);
    EXPECT_EQ(remove("hills"), done);
    start();
    EXPECT_EQ(listInstalled(), "land 2;");
    EXPECT_EQ(read("ChartData/p000/Elements.dat") + read("Terrain/1.terr"), "nonenone");

    // The second disk returns with its p000 still on it, and only now can the removal asked for
    // there be carried out.
    fs::remove_all(reader);
    fs::rename(home.path("second"), reader);
    start();
    EXPECT_EQ(listInstalled(), "");
    EXPECT_FALSE(fs::exists(reader + "/ChartData/p000")) << "it was removed there";
}

TEST_F(PackageFiles, CopiedThereByHandAreReplacedByTheirPackage) {
    const std::string charts = locations.getAbsolutePath("ChartData/");
    std::filesystem::create_directories(charts + "by hand");
    for (const char* file : {"Elements.dat", "AreaLeafesAcc.dat", "AreaLeafesAcc.dat.dirty", "mine.txt"})
        writeBytes(charts + "by hand/" + file, "x");
    // A record counts as the package's predecessor when vendor and area name both match.
    // Island.sci is therefore replaced, while Other.sci, with another vendor, stays although it
    // names the same folder.
    writeBytes(charts + "Island.sci", "Vendor = Aurilon\nAreaName = land\nLocation = by hand");
    writeBytes(charts + "Other.sci", "Vendor = Another\nAreaName = land\nLocation = ../ChartData/by hand/");
    EXPECT_EQ(install(mirror.offer("land", "chart", {{"Elements.dat", "new"}})), done);
    EXPECT_EQ(read("ChartData/Island.sci"), "none");
    EXPECT_NE(read("ChartData/Other.sci"), "none");
    EXPECT_EQ(read("ChartData/by hand/Elements.dat"), "x") << "it is open";
    start();
    EXPECT_EQ(read("ChartData/by hand/Elements.dat") + read("ChartData/by hand/AreaLeafesAcc.dat"),
              "nonenone");
    // Only the chart's own files are deleted, with those derived from them such as the .dirty one.
    // The folder has to stay for the one file that isn't part of the chart.
    EXPECT_EQ(std::distance(std::filesystem::directory_iterator(charts + "by hand"), {}), 1) << "mine.txt";
    EXPECT_EQ(read("ChartData/p000/Elements.dat"), "new");
}

// A backup or a sync tool can bring back records that were already replaced. Of several versions
// of one chart the newest whole one counts, and the others are cleaned away. 9 and 10 are chosen
// because as text "9" would sort after "10".
TEST_F(PackageFiles, OfAChartThatComeBackCountOnce) {
    namespace fs = std::filesystem;
    const std::string charts = locations.getAbsolutePath("ChartData/"), backup = home.path("backup");
    const auto copyBack = [&] {
        fs::copy(backup, charts, fs::copy_options::recursive | fs::copy_options::overwrite_existing);
    };
    EXPECT_EQ(install(mirror.offer("land", "chart", {{"Elements.dat", "old"}}, 9)), done);
    EXPECT_EQ(install(mirror.offer("isle", "chart", {{"Elements.dat", "isle"}}, 8)), done);
    writeBytes(charts + "p000/mine.txt", "mine");
    fs::copy(charts, backup, fs::copy_options::recursive);
    EXPECT_EQ(install(mirror.offer("land", "chart", {{"Elements.dat", "new"}}, 10)), done);
    start();
    copyBack();
    for (const char* name : {"p001", "p002"})
        fs::copy(charts + name + ".sci", charts + name + ".sync-conflict-20270101.sci");
    // This record wasn't made by the store and has no files behind it. It is listed under its file
    // name, so it doesn't compete with the package land.
    writeBytes(charts + "Mine.sci", "Vendor = Aurilon\nAreaName = land\nChartVersion = 1\nLocation = mine");

    start();
    EXPECT_EQ(listInstalled(), "isle 8;Mine.sci 1;land 10;");
    EXPECT_EQ(read("ChartData/p000.sci") + read("ChartData/p000/Elements.dat"), "nonenone");
    EXPECT_EQ(read("ChartData/p000/mine.txt"), "mine");
    EXPECT_EQ(read("ChartData/p001/Elements.dat") + read("ChartData/p002/Elements.dat"), "islenew");
    for (const auto& entry : fs::directory_iterator(charts))
        EXPECT_EQ(entry.path().string().find("conflict"), std::string::npos) << entry.path();

    copyBack();
    // The newest version now lacks a file, so version 9 has to stay although it is older: deleting
    // it would leave no usable chart.
    fs::remove(charts + "p002/Elements.dat");
    start();
    EXPECT_EQ(read("ChartData/p000/Elements.dat"), "old") << "there is no other whole version";
}

// While a newer chart is still being copied in, its record may arrive before its files are whole.
// The old version must go on counting until then, and the part already copied must not be deleted.
TEST_F(PackageFiles, OfANewerChartCountOnceTheyAreCopiedToTheEnd) {
    namespace fs = std::filesystem;
    const std::string charts = locations.getAbsolutePath("ChartData/"), newer = home.path("newer");
    const auto copyNewer = [&] {
        fs::copy(newer, charts, fs::copy_options::recursive | fs::copy_options::overwrite_existing);
    };
    const auto offer = [&](int version) {
        return mirror.offer("land", "chart", {{"Elements.dat", "land"}, {"Names.dat", "names"}}, version);
    };
    EXPECT_EQ(install(offer(9)), done);
    EXPECT_EQ(install(offer(10)), done);
    fs::create_directory(newer);
    for (const char* part : {"p001", "p001.sci"})
        fs::copy(charts + part, newer + "/" + part, fs::copy_options::recursive);
    fs::remove_all(charts);

    // "counts" means the record is there, "stays" that only files are left without it, and "is
    // gone" that neither is found. Names.dat is looked for because the test never damages it.
    const auto getState = [&](const std::string& name) {
        return fileExist(charts + name + ".sci")          ? "counts"
               : fs::exists(charts + name + "/Names.dat") ? "stays"
                                                          : "is gone";
    };
    // Elements.dat holds the four bytes of "land", so 3 and 0 cut it short and -1 deletes it. A
    // size check has to notice the first two.
    for (const int bytes : {3, 0, -1}) {  // of four, or no such file
        SCOPED_TRACE(bytes);
        fs::create_directory(charts);
        EXPECT_EQ(install(offer(9)), done);
        copyNewer();
        bytes < 0 ? void(fs::remove(charts + "p001/Elements.dat"))
                  : fs::resize_file(charts + "p001/Elements.dat", bytes);
        // The second start finds the state that the first one left, with the record of p001
        // already gone, and must not take its files for rubbish.
        for (int i = 0; i < 2; ++i) {
            start();
            EXPECT_EQ(listInstalled() + getState("p000") + " " + getState("p001"), "land 9;counts stays");
        }
        copyNewer();
        start();
        EXPECT_EQ(listInstalled() + getState("p000") + " " + getState("p001"), "land 10;is gone counts");
        EXPECT_EQ(std::distance(fs::directory_iterator(charts), {}), 3) << "p001, its record and incoming";
        fs::remove_all(charts);
    }
}

// A folder is put where the record of east should be, so it can't be read as a file. As long as it
// is unknown which files east uses, none may be deleted or replaced. When the record is back,
// start() carries out both the removal of west and the update of east.
TEST_F(PackageFiles, StayWhileTheDiskCanNotBeRead) {
    EXPECT_EQ(install(mirror.offer("west", "terrain", {{"1.terr", "a"}, {"2.terr", "b"}})), done);
    EXPECT_EQ(install(mirror.offer("east", "terrain", {{"2.terr", "b"}})), done);
    start();
    const std::string east = locations.getAbsolutePath("Terrain/packages/p001.there"),
                      away = home.path("away");
    std::filesystem::rename(east, away);
    std::filesystem::create_directory(east);
    EXPECT_EQ(remove("west"), done);
    EXPECT_EQ(read("Terrain/1.terr") + read("Terrain/2.terr"), "ab");
    EXPECT_EQ(install(mirror.offer("east", "terrain", {{"2.terr", "B"}}, 2)),
              PackageStore::Result::WriteError);
    EXPECT_EQ(read("Terrain/2.terr"), "b");
    std::filesystem::remove(east);
    std::filesystem::rename(away, east);
    start();
    EXPECT_EQ(read("Terrain/1.terr") + read("Terrain/2.terr"), "noneB");
    EXPECT_EQ(listInstalled(), "east 2;");
}

TEST_F(PackageFiles, GoOnWhereAConnectionWasLost) {
    const std::string heights(100000, 'h');
    const Package package = mirror.offer("hills", "terrain", {{"1.terr", heights}});
    // The 60000 bytes include the headers, so a little less of the file arrives. That is why the
    // next request is expected to begin at 59 thousand and something.
    LocalServer cutting([this](const std::string& request) { return serve(request).substr(0, 60000); });
    LocalServer resuming([this](const std::string& request) { return serve(request); });
    // Drops the Range header before answering, like a server that can't resume. It sends the whole
    // file, which must then replace the part already there and not be appended to it.
    LocalServer simple(
        [this](const std::string& request) { return serve(request.substr(0, request.find("Range"))); });
    for (LocalServer* second : {&resuming, &simple}) {
        EXPECT_EQ(fetch(package, {Mirror(cutting.url())}).outcome, Unreachable);
        const Download download = fetch(package, {Mirror(second->url())});
        ASSERT_EQ(download.outcome, Complete);
        // Request 0 is for the file list and request 1 for the terrain file, so the range must be
        // in the second.
        EXPECT_THAT(second->requests().at(1), testing::HasSubstr("Range: bytes=59"));
        EXPECT_EQ(PackageStore(locations).install(download), done);
        start();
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
    // The file list and 1.terr have been asked for, so the first download now hangs in its file
    // and the second still waits in the queue. Cancelling second and then first covers both the
    // waiting and the running case, and each must leave no folder behind.
    ASSERT_TRUE(waitUntil([&] { return server.requests().size() == 2; }));
    EXPECT_EQ(downloads.getProgress().value().waitingCount, 1u);
    for (const char* id : {"second", "first"}) {
        downloads.cancel(id);
        EXPECT_EQ(waitForDownload().outcome, Cancelled);
        EXPECT_FALSE(std::filesystem::exists(home.path(id)));
    }
    EXPECT_TRUE(downloads.isIdle());
}

// The place lies just west of the 180th meridian, so the tiles around it must wrap. At zoom 11,
// 359.5 / 360 * 2048 gives column 2045, and five columns further east is column 2. At zoom 2 the
// neighbour of column 3 is column 0.
TEST(MapTiles, AreFetchedAroundAPlaceWhenTheyArePictures) {
    const std::vector<OSMTileIndex> around = OSMTileUpdater::findTilesAround({179.5, -17});
    for (const OSMTileIndex tile : {OSMTileIndex{3, 2, 2}, {0, 2, 2}, {2045, 1122, 11}, {2, 1122, 11}})
        EXPECT_THAT(around, testing::Contains(tile));
    EXPECT_LT(around.size(), 300u);

    const std::string picture = "\x89PNG\r\n\x1A\npixels";
    // Both answers come as ordinary pages, but only one begins with the PNG signature. The updater
    // has to look at the bytes, or an error page would be saved as a tile.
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
