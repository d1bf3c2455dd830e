// Prepares a folder in which the program asks nothing, listens to a receiver and begins with its instruments:
// prepareHome <installed program> <folder>. What an earlier run has left there stays.

#include <filesystem>
#include <iostream>
#include <string>

#include "devices/gdl90/GDL90SensorFactory.h"
#include "foundation/files/replaceFile.h"
#include "sensors/core/sensorSettings.h"
#include "shell/system/DataLocations.h"
#include "shell/system/defaultSettings.h"
#include "shell/system/firstData.h"

namespace fs = std::filesystem;

namespace {

constexpr int receiverFactory = 6;

void swapPages(IniFile& settings, const std::string& one, const std::string& other) {
    for (const auto& [section, keys] : settings.getSections()) {
        const std::string page = settings.get(section, "Page");
        if (page == one) settings.set(section, "Page", other);
        if (page == other) settings.set(section, "Page", one);
    }
}

IniFile getSettings() {
    IniFile settings = getStandardConfig();
    setSensorCount(settings, 2);
    setFactory(settings, 1, receiverFactory, GDL90SensorFactory::name);
    const std::string receiver = getSensorSection(1);
    settings.set(receiver, "port", "4000");
    settings.set(receiver, "flavor", "Generic");
    settings.set(receiver, "useSerial", "0");
    for (const ISensorData::Type type : GDL90SensorFactory::supTypes) setSource(settings, type, 1);
    swapPages(settings, "0", "5");  // that of the instruments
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

/// False when the settings couldn't be written.
bool prepare(const fs::path& program, const fs::path& folder) {
    fs::create_directories(folder / "data");
    for (const char* name : {"aurilon", "media"}) {
        fs::remove(folder / name);  // a link
        fs::create_symlink(program / name, folder / name);
    }
    fs::copy(program / "desktopConfig.ini", folder, fs::copy_options::skip_existing);

    const std::string home = folder.string() + "/";
    if (hasFirstData(home)) return true;
    return replaceFile(home + "data/preferences.ini", "settings = 0\nstyle = 0\n") &&
           replaceFile(home + "data/builtInConfig.ini", "autoSensors = 1\n") &&
           createFirstData(home, getSettings(), [&home] { return keepDataIn(home); });
}

}  // namespace

int main(int count, char** arguments) {
    if (count != 3) {
        std::cerr << "Prepares a folder to fly in: prepareHome <installed program> <folder>\n";
        return 1;
    }
    try {
        if (prepare(fs::canonical(arguments[1]), fs::absolute(arguments[2]))) return 0;
        std::cerr << "Can't write the settings in " << arguments[2] << '\n';
    } catch (const fs::filesystem_error& error) {
        std::cerr << error.what() << '\n';
    }
    return 1;
}
