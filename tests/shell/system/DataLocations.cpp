/*
 * Relative paths are turned into absolute ones, the places for them are stored in data/data.ini
 * below the home folder and loaded again, and disks are listed as candidates. Most of this works
 * on real folders inside a TemporaryFolder, where a second DataLocations with the same home plays
 * the next start of the program. Folders are made in a stored place that is there, but a place or
 * folder that has gone missing is reported and not replaced.
 */
#include "shell/system/DataLocations.h"

#include <gmock/gmock.h>

#include "foundation/text/IniFile.h"
#include "foundation/text/numberFormats.h"
#include "support/ownMounts.h"

namespace fs = std::filesystem;
using testing::Contains;
using testing::Field;
using testing::Not;

TEST(DataLocations, FindFiles) {
    DataLocations locations("/home/");
    locations.setImagePath("/images/.Aurilon/");
    locations.setTerrainPath("/terrain/.Aurilon/");
    locations.setDataPath("/charts/.Aurilon/");
    locations.setLogPath("/logs/.Aurilon/");
    // A path needs the exact folder name and a slash to go to its own location: Images and
    // images/a.png both fall back to the home folder. A path that starts with a slash stays as it
    // is.
    const std::pair<const char*, const char*> cases[] = {
        {"/Images/a.png", "/Images/a.png"},
        {"Images/a.png", "/images/.Aurilon/Images/a.png"},
        {"Terrain/1.terr", "/terrain/.Aurilon/Terrain/1.terr"},
        {"ChartData/", "/charts/.Aurilon/ChartData/"},
        {"Logs/log.txt", "/logs/.Aurilon/Logs/log.txt"},
        {"Images", "/home/Images"},
        {"images/a.png", "/home/images/a.png"},
        {"media/tick.png", "/home/media/tick.png"},
        {"", "/home/"},
    };
    for (const auto& [path, absolute] : cases) EXPECT_EQ(locations.getAbsolutePath(path), absolute);
}

TEST(DataLocations, AreFoundAgain) {
    const TemporaryFolder folder;
    const std::string home = folder.path("");
    fs::create_directories(folder.path("data"));
    fs::create_directories(folder.path("my stick"));
    IniFile ini;
    ini.set("", "SubId", "me");
    // This entry is to survive savePaths(), as the log path set below doesn't end in .Aurilon/ and
    // thus gives no place to store.
    ini.set("", "Logs", "kept/");
    ASSERT_TRUE(ini.save(folder.path("data/data.ini")));

    DataLocations moved(home);
    moved.setImagePath(folder.path("my stick/.Aurilon/"));
    moved.setTerrainPath(folder.path("/.Aurilon/"));
    moved.setDataPath(folder.path("missing/.Aurilon/"));
    moved.setLogPath("/of another form/");
    EXPECT_TRUE(moved.savePaths());

    const IniFile saved(folder.path("data/data.ini"));
    // Stored is the place that holds .Aurilon/, without that part, and the image path goes under
    // the key Backgrounds.
    EXPECT_EQ(saved.get("", "Backgrounds"), folder.path("my stick/"));
    EXPECT_EQ(saved.get("", "Logs"), "kept/");
    EXPECT_EQ(saved.get("", "SubId"), "me");

    DataLocations next(home);
    next.loadPaths();
    EXPECT_EQ(next.getImagePath(), moved.getImagePath());
    EXPECT_EQ(next.getTerrainPath(), folder.path(".Aurilon/"));
    EXPECT_TRUE(fs::is_directory(folder.path("my stick/.Aurilon/Images")));
    EXPECT_TRUE(fs::is_directory(folder.path(".Aurilon/Terrain")));
    EXPECT_FALSE(fs::exists(folder.path("missing"))) << "The disk isn't there, so nothing may take its place";
    const auto liesIn = [](const std::string& place) {
        return Field("place", &DataLocations::MissingData::place, place);
    };
    EXPECT_THAT(next.getMissingData(), Contains(liesIn(folder.path("missing/"))));

    EXPECT_TRUE(next.arePlacesStored());

    // The first pass finds .Aurilon without Images; the last line of the loop adds Logs, so that
    // the second finds a disk with other data. Either way the folder counts as missing and isn't
    // made anew.
    for (const char* what : {"no stick", "another stick"}) {
        fs::remove_all(folder.path("my stick/.Aurilon/Images"));
        DataLocations without(home);
        without.loadPaths();
        EXPECT_THAT(without.getMissingData(), Contains(liesIn(folder.path("my stick/")))) << what;
        EXPECT_FALSE(fs::exists(folder.path("my stick/.Aurilon/Images"))) << what;
        fs::create_directories(folder.path("my stick/.Aurilon/Logs"));
    }
}

TEST(DataLocations, StayWhereTheyWereWithoutSettings) {
    const TemporaryFolder folder;
    const fs::path before = fs::current_path();
    // Without settings the place is taken from the working directory, so this must be the
    // temporary folder while loadPaths() runs. The path is checked after changing back, which
    // shows that it was fixed on loading.
    fs::current_path(folder.path());
    DataLocations locations(folder.path("home/"));
    EXPECT_FALSE(locations.arePlacesStored());
    locations.loadPaths();
    fs::current_path(before);
    EXPECT_EQ(locations.getTerrainPath(), folder.path(".Aurilon/"));
    EXPECT_TRUE(fs::is_empty(folder.path())) << "They may be anywhere, so nothing takes their place";
}

TEST(DataLocations, AreKnownFromSettingsOrFromWhatIsThere) {
    const TemporaryFolder folder;
    for (const char* path : {"data", "a/.Aurilon/Logs", "b/.Aurilon/Logs/2024", "b/.Aurilon/Terrain"})
        fs::create_directories(folder.path(path));
    writeBytes(folder.path("a/.Aurilon/Logs/log.txt"), "started");
    writeBytes(folder.path("b/.Aurilon/Logs/2024/flight.dat"), "a whole flight");
    // For Logs, b wins although a comes first and has the larger numbers: the file in b, 14 bytes
    // and one folder deeper, outweighs the 7 bytes in a.
    const std::vector<MountPoint> places{{"", folder.path("a"), 2, 2}, {"", folder.path("b"), 1, 1}};
    const DataLocations locations(folder.path("/"));
    EXPECT_EQ(locations.findPlaceOf("Logs/", places), folder.path("b"));
    EXPECT_EQ(locations.findPlaceOf("Terrain/", places), folder.path("b")) << "it was to lie there";
    EXPECT_EQ(locations.findPlaceOf("Images/", places), "");
    // The setting goes before what is found on the disks, even for a place that isn't in the list,
    // and loses its slash at the end.
    writeBytes(folder.path("data/data.ini"), "Logs = /media/stick/\n");
    EXPECT_EQ(locations.findPlaceOf("Logs/", places), "/media/stick");
}

TEST(UsableDirs, AreDisksThatCanBeWritten) {
    const TemporaryFolder folder;
    inOwnMounts([&folder] {
        const std::string names[] = {"my stick", "memory", "locked", "changes", "protected"};
        for (const std::string& name : names) fs::create_directory(folder.path(name));
        // Binding a folder to itself makes it a mount of its own without a real disk.
        const auto bind = [](const std::string& path, unsigned long flags) {
            return mount(path.c_str(), path.c_str(), nullptr, MS_BIND | flags, nullptr);
        };
        ASSERT_EQ(bind(folder.path("my stick"), 0), 0);
        ASSERT_EQ(bind(folder.path("locked"), 0), 0);
        // A bind mount ignores the read-only flag when it is made, so a second call has to set it.
        ASSERT_EQ(bind(folder.path("locked"), MS_REMOUNT | MS_RDONLY), 0);
        ASSERT_EQ(mount("none", folder.path("memory").c_str(), "tmpfs", 0, nullptr), 0);
        ASSERT_EQ(mount("none", folder.path("changes").c_str(), "tmpfs", 0, nullptr), 0);
        // The overlay needs both folders on one file system. They are made after the tmpfs is
        // mounted, which would hide them otherwise.
        for (const char* name : {"changes/upper", "changes/work"}) fs::create_directory(folder.path(name));
        const std::string layers = "lowerdir=" + folder.path("locked") +
                                   ",upperdir=" + folder.path("changes/upper") +
                                   ",workdir=" + folder.path("changes/work");
        ASSERT_EQ(mount("none", folder.path("protected").c_str(), "overlay", 0, layers.c_str()), 0);
        setenv("HOME", folder.path().c_str(), 1);

        const std::vector<MountPoint> places = DataLocations(folder.path("my stick/")).getUsableDirs();
        const auto hasPath = [](const std::string& path) { return Field(&MountPoint::path, path); };
        EXPECT_THAT(places, Contains(hasPath(folder.path("my stick"))).Times(2));
        EXPECT_THAT(places, Contains(Field(&MountPoint::name, "User home: " + folder.path())));
        EXPECT_THAT(places, Not(Contains(hasPath(folder.path("memory")))));
        EXPECT_THAT(places, Not(Contains(hasPath(folder.path("locked")))));
        EXPECT_THAT(places, Not(Contains(hasPath("/proc"))));
        EXPECT_TRUE(std::ranges::find(places, folder.path("protected"), &MountPoint::path)->isOverlay);
        EXPECT_FALSE(std::ranges::find(places, folder.path("my stick"), &MountPoint::path)->isOverlay);
        EXPECT_TRUE(std::ranges::is_sorted(places, std::greater(), &MountPoint::free));
        EXPECT_GT(places[0].free, 0u);
        EXPECT_GT(places[0].total, places[0].free);
    });
}

TEST(HumanReadableSpace, HasUnits) {
    // The unit changes at 100 times a power of 1024, but the number is divided by powers of 1000:
    // 102400 is 100 * 1024 and gives 0.1024, shown as 0.10MB. One byte less is still 102.40KB.
    const std::pair<double, const char*> cases[] = {
        {0, "0.00KB"},         {102399, "102.40KB"},  {102400, "0.10MB"},
        {50000000, "50.00MB"}, {104857600, "0.10GB"}, {31470000000, "31.47GB"},
    };
    for (const auto& [bytes, text] : cases) EXPECT_EQ(getHumanReadableSpace(bytes), text);
}
