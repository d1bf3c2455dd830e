/*
 * Checks how the program sets itself up at its start: where its data go, what is created, kept or
 * removed, and when it has to stop. Application supplies the window, fonts and drawer that
 * SystemManager needs, and its start() stands for one run of the program. Tests that mount
 * something do so within inOwnMounts, mostly to simulate disks or network cards. Clicks for a
 * dialog or message are sent before start(), which returns only when the user has answered. The
 * last tests cover the helpers for the lock, the device id and the home path on their own.
 */
#include "shell/system/SystemManager.h"

#include <gmock/gmock.h>

#include <map>

#include "foundation/text/IniFile.h"
#include "foundation/text/strings.h"
#include "graphics/drawing/Drawer2D.h"
#include "graphics/fonts/BMFontLoader.h"
#include "graphics/fonts/FlexibleFontManager.h"
#include "graphics/skin/Skin.h"
#include "gui/ICommonAppContext.h"
#include "shell/system/HomeLock.h"
#include "shell/system/appHome.h"
#include "shell/system/defaultSettings.h"
#include "shell/system/deviceId.h"
#include "shell/system/firstData.h"
#include "support/ProgramHome.h"
#include "support/TestWindow.h"
#include "support/ownMounts.h"

namespace fs = std::filesystem;
using namespace irr;

namespace {

/// As much of the application as there is when the system manager begins.
class Application : public ICommonAppContext {
public:
    explicit Application(std::string home) : home_(std::move(home)) {
        fonts.addFontLoader(std::make_unique<BMFontLoader>(fonts));
    }

    void start() {
        // The former manager has to be gone before the next one is constructed, as between two
        // runs of the program. With the assignment alone, both would exist for a moment.
        manager.reset();
        // Has the form of argv[0]: the part before the last slash is the program's home, and the
        // file itself needn't exist.
        manager = std::make_unique<SystemManager>(*this, fonts, (home_ + "/aurilon").c_str());
        manager->start();
    }

    IMultiEventReceiver* getEventReceiver() override { return nullptr; }
    Drawer2D* getDrawer() override { return &drawer; }
    IrrlichtDevice* getIrrlichtDevice() override { return &window.device; }
    FlexibleFont* getFlexibleFont() override { return nullptr; }
    int getRecommendedButtonWidth() const override { return 78; }
    int getRecommendedButtonHeight() const override { return 31; }
    // Needs a manager, which is null until start() has constructed one.
    std::string getPath(const std::string& path) const override { return manager->getAbsolutePath(path); }
    void setSoftInputVisibility(bool) override {}
    void gotoURL(const std::string&) override {}

    TestWindow window;
    Drawer2D drawer{window.device};
    FlexibleFontManager fonts{window.device};
    std::unique_ptr<SystemManager> manager;

private:
    const std::string home_;
};

// Makes a home with nothing but a link to the real media folder, so nothing is copied. Works once
// per home, because creating the link throws if it is already there.
void install(const std::string& home) {
    fs::create_directories(home);
    fs::create_directory_symlink(AURILON_HOME "/media", home + "/media");
}

/// Lets the user choose the program's own folder for all data.
void chooseHome(const std::string& home) {
    // Tests that call this before start() need no click, since the places are then known and no
    // dialog has to ask for them.
    DataLocations locations(home + "/");
    fs::create_directories(home + "/data");
    // The setters take the ".Aurilon" folder itself, whereas data.ini names the folder above it.
    const std::string folder = home + "/.Aurilon/";
    locations.setImagePath(folder);
    locations.setTerrainPath(folder);
    locations.setDataPath(folder);
    locations.setLogPath(folder);
    EXPECT_TRUE(locations.savePaths());
}

/// All files of a folder with what they hold, and all folders.
std::map<std::string, std::string> readAll(const std::string& folder) {
    std::map<std::string, std::string> files;
    // The iterator doesn't follow links to folders, so "media" appears as one entry and its
    // contents are left out.
    for (const fs::directory_entry& entry : fs::recursive_directory_iterator(folder))
        files[entry.path()] = entry.is_regular_file() ? readBytes(entry.path()) : "folder";
    return files;
}

}  // namespace

TEST(SystemManager, WritesItsDataOnce) {
    const TemporaryFolder folder;
    const std::string home = folder.path("home");
    inOwnMounts([&folder, &home] {
        install(home);
        // All places to choose from lie in this folder.
        writeBytes(folder.path("mounts"), "disk " + folder.path() + " ext4 rw 0 0\n");
        // Covers the system's list of mounts with one that names a single disk, the temporary
        // folder. The places offered then don't depend on the machine, and its real disks stay
        // untouched.
        ASSERT_EQ(mount(folder.path("mounts").c_str(), "/proc/self/mounts", nullptr, MS_BIND, nullptr), 0);
        setenv("HOME", folder.path().c_str(), 1);
        Application application(home);

        // Has to be sent before start(), which waits in the dialog; the click lies in the queue
        // until then.
        application.window.click({395, 440});  // "OK" of the dialog that asks for places
        application.start();
        for (const char* path :
             {"customElements", "Screenshots", "data/Packages", "data/calibration.ini",
              "data/extSensorConfig.ini", "data/hotspot.ini", "data/aircrafts.ini", "data/3.1_data_created"})
            EXPECT_TRUE(fs::exists(home + "/" + path)) << path;
        // A place in data.ini is the folder above ".Aurilon", so the path in use is that value
        // with ".Aurilon/" appended.
        const IniFile places(home + "/data/data.ini");
        EXPECT_EQ(places.get("", "Vendor"), "Aurilon");
        EXPECT_TRUE(places.isAvailable("", "SubId"));
        EXPECT_THAT(places.get("", "Terrain"), testing::StartsWith(folder.path()));
        EXPECT_TRUE(fs::is_directory(places.get("", "Terrain") + ".Aurilon/Terrain"));
        EXPECT_EQ(application.manager->getTerrainPath(), places.get("", "Terrain") + ".Aurilon/");
        EXPECT_EQ(IniFile(home + "/data/config.ini").getSections(), getStandardConfig().getSections());
        EXPECT_EQ(application.manager->getDeviceId().size(), 128u);

        // Contents that the program would never write itself show whether a second start replaces
        // a file. Comparing the whole folder also finds files that were added or removed.
        writeBytes(home + "/data/config.ini", "mine");
        writeBytes(home + "/data/aircrafts.ini", "mine");
        writeBytes(home + "/data/recent", "mine");
        const auto before = readAll(folder.path());
        application.start();
        EXPECT_EQ(readAll(folder.path()), before);

        // A newer version of the data has another marker.
        fs::remove(home + "/data/3.1_data_created");
        // Without the marker the first data are created again: config.ini is replaced and "recent"
        // is removed, while aircrafts.ini and the chosen places stay as they were.
        application.start();
        EXPECT_EQ(IniFile(home + "/data/config.ini").get("", "major"), "3");
        EXPECT_EQ(readBytes(home + "/data/aircrafts.ini"), "mine");
        EXPECT_FALSE(fs::exists(home + "/data/recent"));
        EXPECT_EQ(IniFile(home + "/data/data.ini").getSections(), places.getSections());

        // With data.ini unreadable the places have to be asked for again, hence another click.
        // Charts that already lie in the program's own folder make it the place for charts, though
        // terrain goes where it went before.
        writeBytes(home + "/data/data.ini", "damaged");
        fs::create_directories(home + "/.Aurilon/ChartData");
        writeBytes(home + "/.Aurilon/ChartData/World.sci", "Vendor = Aurilon\n");
        application.window.click({395, 440});
        application.start();
        EXPECT_EQ(application.manager->getDataPath(), home + "/.Aurilon/") << "where the charts are";
        EXPECT_EQ(application.manager->getTerrainPath(), places.get("", "Terrain") + ".Aurilon/");
    });
}

TEST(FirstData, KeepSettingsThatWereThere) {
    const ProgramHome home;
    writeBytes(home.path("data/config.ini"), "font = mine\n");
    ASSERT_TRUE(createFirstData(home.path("/"), getStandardConfig(), [] { return true; }));
    // The new config.ini takes the name, so the user's settings survive under another one.
    EXPECT_EQ(IniFile(home.path("data/config.old.ini")).get("", "font"), "mine");
}

TEST(SystemManager, KnowsWhyNothingCanBeSaved) {
    const TemporaryFolder home;
    inOwnMounts([&home] {
        // The 48 KiB are enough for the folder and the link that install() makes, but not for the
        // first data.
        ASSERT_EQ(mount("none", home.path().c_str(), "tmpfs", 0, "size=48k"), 0);
        install(home.path());
        // Tries to create the data first and asks for the reason afterwards, so that the reason is
        // judged by the state the attempt leaves behind.
        const auto fail = [&home] {
            EXPECT_FALSE(createFirstData(home.path("/"), getStandardConfig(), [] { return true; }));
            return SystemManager::getSavingError(home.path("/"));
        };
        EXPECT_THAT(fail(), testing::HasSubstr(L"too full"));
        // Read-only and larger at once: with 1 MiB the lack of space is no longer the reason, so
        // the message must come from the write protection.
        ASSERT_EQ(mount(nullptr, home.path().c_str(), nullptr, MS_REMOUNT | MS_RDONLY, "size=1m"), 0);
        EXPECT_THAT(fail(), testing::HasSubstr(L"can't write"));

        // Leaving out MS_RDONLY makes the disk writable again, and the same home that failed twice
        // can now be set up.
        ASSERT_EQ(mount(nullptr, home.path().c_str(), nullptr, MS_REMOUNT, "size=1m"), 0);
        chooseHome(home.path());
        Application(home.path()).start();
        EXPECT_TRUE(fs::exists(home.path("data/3.1_data_created")));
    });
}

TEST(SystemManager, EndsWithoutAPlaceToWrite) {
    const TemporaryFolder home;
    inOwnMounts([&home] {
        ASSERT_EQ(mount("none", home.path().c_str(), "tmpfs", 0, nullptr), 0);
        install(home.path());
        // Comes after install(), which still has to write.
        ASSERT_EQ(mount(nullptr, home.path().c_str(), nullptr, MS_REMOUNT | MS_RDONLY, nullptr), 0);
        Application application(home.path());
        // On a closed device run() returns false, so a message or dialog ends at once instead of
        // waiting for a user. start() must then end the program; if it returns, the line after it
        // reports a failure.
        application.window.device.closeDevice();
        application.start();
        ADD_FAILURE() << "Went on";
    });
}

TEST(SystemManager, EndsWithoutNetworkHardware) {
    const TemporaryFolder home;
    inOwnMounts([&home] {
        install(home.path());
        chooseHome(home.path());
        // An empty file system over this folder hides the machine's own network cards. The places
        // were chosen before, so that nothing but the missing card can stop the start.
        ASSERT_EQ(mount("none", "/sys/class/net", "tmpfs", 0, nullptr), 0);
        Application application(home.path());
        application.window.device.closeDevice();
        application.start();
        ADD_FAILURE() << "Went on";
    });
}

TEST(SystemManager, GoesOnWhenNetworkHardwareComes) {
    const TemporaryFolder home;
    inOwnMounts([&home] {
        // Plugs in a network card as soon as a mouse event arrives. Further events do no harm,
        // since create_directory accepts a folder that exists and the address is written anew.
        // Returning false lets the click go on to the button of the message.
        struct Wifi : IEventReceiver {
            bool OnEvent(const SEvent& event) override {
                if (event.EventType != EET_MOUSE_INPUT_EVENT) return false;
                fs::create_directory("/sys/class/net/wlan0");
                writeBytes("/sys/class/net/wlan0/address", "02:00:00:00:00:00\n");
                return false;
            }
        } wifi;
        install(home.path());
        chooseHome(home.path());
        ASSERT_EQ(mount("none", "/sys/class/net", "tmpfs", 0, nullptr), 0);
        Application application(home.path());
        application.window.device.setEventReceiver(&wifi);
        application.window.click({400, 240});  // arrives while the message is shown
        application.start();
        EXPECT_EQ(application.manager->getDeviceId().size(), 128u);
    });
}

TEST(SystemManager, WantsEnoughMemory) {
    EXPECT_EQ(SystemManager::getMemoryError(999000000), L"");
    // One byte below the limit: 998999999 / 1000000 is rounded down to 998, so the message never
    // claims the 999MB it asks for.
    EXPECT_EQ(SystemManager::getMemoryError(998999999),
              L"Error: Not enough memory (998MB RAM) installed.\n"
              L"At least 999MB RAM are required to run \"Aurilon\".");
}

TEST(SystemManager, RemovesOnlyListedDataOfItsOwn) {
    const TemporaryFolder folder;
    const std::string home = folder.path("home");
    install(home);
    for (const char* path : {"home/data", "disk/.Aurilon/Terrain"}) fs::create_directories(folder.path(path));
    chooseHome(home);
    const std::string gone[] = {home + "/data/recent", home + "/data/other"};
    // Each path is kept for another reason: the first lies outside the data folder, the second
    // only seems to lie in it and leads to home + "/b", the third belongs to a place that wasn't
    // chosen, and the last isn't listed.
    const std::string kept[] = {home + "/desktopConfig.ini", home + "/data/../b",
                                folder.path("disk/.Aurilon/Terrain/1.terr"), home + "/data/kept"};
    std::string list;
    for (const std::string& path : kept) {
        writeBytes(path, "");
        if (path != home + "/data/kept") list += path + "\n";
    }
    for (const std::string& path : gone) {
        writeBytes(path, "");
        list += path + "\n";
    }
    // Without the final line break, the last entry must still be recognised.
    list.pop_back();
    writeBytes(home + "/data/remList.txt", list);

    Application(home).start();
    for (const std::string& path : gone) EXPECT_FALSE(fs::exists(path)) << path;
    for (const std::string& path : kept) EXPECT_TRUE(fs::exists(path)) << path;
    EXPECT_FALSE(fs::exists(home + "/data/remList.txt"));
}

TEST(HomeLock, IsGivenOnceByEveryPath) {
    const TemporaryFolder folder;
    fs::create_directory(folder.path("home"));
    fs::create_directory_symlink("home", folder.path("link"));
    // Held by a pointer so that the lock can be given back in the middle of the test.
    auto first = std::make_unique<HomeLock>(folder.path("home/"));
    EXPECT_TRUE(first->take());
    // Reaches the same folder through the link. Constructing it takes nothing, so take() can fail
    // now and succeed later on the same object.
    const HomeLock second(folder.path("link/"));
    EXPECT_FALSE(second.take());
    EXPECT_TRUE(HomeLock(folder.path("/")).take()) << "another home";
    EXPECT_TRUE(HomeLock("/proc/none/").take()) << "nothing to lock";
    first.reset();
    EXPECT_TRUE(second.take());
}

TEST(DeviceId, ComesFromTheFirstNetworkCard) {
    const TemporaryFolder folder;
    // Adds a card or changes the address of one that exists, then returns the id that follows from
    // all cards so far.
    const auto addCard = [&folder](const std::string& name, const std::string& address) {
        fs::create_directories(folder.path(name));
        writeBytes(folder.path(name + "/address"), address + "\n");
        return computeDeviceId(folder.path());
    };
    EXPECT_EQ(computeDeviceId(folder.path("missing")), "");
    // The loopback device never counts, even with an address of its own, and a card whose address
    // is all zeros is passed over.
    EXPECT_EQ(addCard("lo", "01:00:00:00:00:00"), "");
    EXPECT_EQ(addCard("eth0", "00:00:00:00:00:00"), "");
    const std::string id = addCard("wlan0", "02:00:00:00:00:00");
    EXPECT_EQ(id.size(), 128u);
    EXPECT_EQ(addCard("wlan1", "03:00:00:00:00:00"), id);
    // eth0 has been there with zeros; now that its address is usable it comes before wlan0, and
    // the id changes.
    EXPECT_NE(addCard("eth0", "04:00:00:00:00:00"), id);
}

// What precedes the last slash is the home, relative calls count from the current folder, and a
// leading "./" is dropped. A bare name or a null pointer gives the current folder.
TEST(AppHome, FollowsFromTheCall) {
    const std::string here = fs::current_path().string() + "/";
    const std::pair<const char*, std::string> cases[] = {
        {"/opt/x/app", "/opt/x/"},
        {"./bin/app", here + "bin/"},
        {"bin/app", here + "bin/"},
        {"./app", here},
        {"app", here},
        {nullptr, here},
    };
    for (const auto& [call, home] : cases) EXPECT_EQ(getAppHomePathFromArgV0(call), home);
}
