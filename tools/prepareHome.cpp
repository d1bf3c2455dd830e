// Prepares a folder in which the program asks nothing and listens to a receiver:
// prepareHome <installed program> <folder> [<sources of a land to invent>]. What an earlier run has left
// there stays. While the program runs there, nothing is touched and the exit status is 3.
// With a land, for a sample flight, the folder links to the program as it was built last. Without one it is a
// cockpit and gets a copy, which outlives the build.

#include <fcntl.h>

#include <cstdio>
#include <filesystem>
#include <iostream>
#include <sstream>
#include <string>

#include "devices/gdl90/GDL90SensorFactory.h"
#include "foundation/files/files.h"
#include "foundation/files/replaceFile.h"
#include "packager/packager.h"
#include "samplePlan.h"
#include "sensors/core/sensorSettings.h"
#include "shell/system/DataLocations.h"
#include "shell/system/HomeLock.h"
#include "shell/system/defaultSettings.h"
#include "shell/system/fileTree.h"
#include "shell/system/firstData.h"

namespace fs = std::filesystem;

namespace {

constexpr int receiverFactory = 6;
constexpr int isInUse = 3;

IniFile getSettings() {
    IniFile settings = getStandardConfig();
    setSensorCount(settings, 2);
    setFactory(settings, 1, receiverFactory, GDL90SensorFactory::name);
    const std::string receiver = getSensorSection(1);
    settings.set(receiver, "port", "4000");
    settings.set(receiver, "flavor", "Generic");
    settings.set(receiver, "useSerial", "0");
    for (const ISensorData::Type type : GDL90Sensor::getTypes()) setSource(settings, type, 1);
    return settings;
}

bool keepDataIn(const std::string& home) {
    DataLocations locations(home);
    const std::string folder = home + ".Aurilon/";
    locations.setImagePath(folder);
    locations.setTerrainPath(folder);
    locations.setDataPath(folder);
    locations.setLogPath(folder);
    return locations.savePaths();
}

/// Swaps two files or folders at once, so that a power cut leaves no gap. Not every disk can do that.
bool exchange(const fs::path& one, const fs::path& other) {
    return renameat2(AT_FDCWD, one.c_str(), AT_FDCWD, other.c_str(), RENAME_EXCHANGE) == 0;
}

/// Where there is no room for it the former program stays. A power cut leaves the old or the new one of each
/// part.
void install(const fs::path& program, const fs::path& folder, bool asLinks) {
    const fs::path arriving = folder / "arriving";
    const auto parts = {"aurilon", "media"};
    fs::remove_all(arriving);
    fs::create_directory(arriving);
    try {
        for (const char* part : parts)
            asLinks ? fs::create_symlink(program / part, arriving / part)
                    : fs::copy(program / part, arriving / part, fs::copy_options::recursive);
        if (!asLinks && !flushDisk(arriving)) throw std::runtime_error("not on the disk");
    } catch (const std::runtime_error&) {
        fs::remove_all(arriving);
        throw std::runtime_error("No room for the program in " + folder.string());
    }
    for (const char* part : parts) {
        if (exchange(arriving / part, folder / part)) continue;
        fs::remove_all(folder / part);
        fs::rename(arriving / part, folder / part);
    }
    fs::remove_all(arriving);
}

/// False when the settings couldn't be written.
bool prepare(const fs::path& program, const fs::path& folder, bool isCockpit) {
    fs::create_directories(folder / "data");
    install(program, folder, !isCockpit);
    const fs::path config = folder / "desktopConfig.ini";
    if (!fs::exists(config)) {
        constexpr std::size_t sizeLimit = 1 << 20;
        const auto first = readFile(program / config.filename(), sizeLimit);
        if (!first || !replaceFile(config, *first)) return false;
    }

    const std::string home = folder.string() + "/";
    if (hasFirstData(home)) return true;
    return replaceFile(home + "data/preferences.ini", "settings = 0\nstyle = 0\n") &&
           replaceFile(home + "data/builtInConfig.ini", "autoSensors = 1\nserialPort = None\n") &&
           createFirstData(home, getSettings(), [&home] { return keepDataIn(home); });
}

/// With the plan of a flight over it. Once: the pilot may remove both.
void inventLand(const fs::path& sources, const fs::path& folder) {
    const fs::path marker = folder / "data/sampleLand";
    if (fs::exists(marker)) return;
    std::ostringstream progress;
    makePackages(
        {.folder = folder / ".Aurilon", .sources = {sources}, .name = "Sample Island (invented)", .seed = 1},
        progress);
    const fs::path plans = folder / "data/fpl.ini";
    if (!fs::exists(plans) && !makeSamplePlan().save(plans))
        throw std::runtime_error("Can't write " + plans.string());
    if (!replaceFile(marker, "")) throw std::runtime_error("Can't write " + marker.string());
}

}  // namespace

int main(int count, char** arguments) {
    if (count != 3 && count != 4) {
        std::cerr << "Prepares a folder to fly in: prepareHome <installed program> <folder> [<land>]\n";
        return 1;
    }
    try {
        const fs::path folder = fs::absolute(arguments[2]);
        const HomeLock lock(folder);
        if (!lock.take()) return isInUse;
        if (!prepare(fs::canonical(arguments[1]), folder, count == 3))
            throw std::runtime_error("Can't write the settings in " + folder.string());
        if (count == 4) inventLand(arguments[3], folder);
        return 0;
    } catch (const std::runtime_error& error) {
        std::cerr << error.what() << '\n';
    }
    return 1;
}
