/*
 * Maps the four kinds of large data to folders on disk and keeps their places in an ini file.
 * Paths are resolved against folders held in memory, which are loaded from that file, set directly
 * or changed by a move. What is stored is the place without the hidden folder; the hidden folder
 * is cut off on saving and put back on loading. Further functions look for existing data and list
 * places with room for them.
 */
#include "shell/system/DataLocations.h"

#include <sys/stat.h>

#include <algorithm>
#include <cstdio>
#include <cstring>
#include <filesystem>
#include <functional>

#include "foundation/files/disk.h"
#include "foundation/files/files.h"
#include "foundation/text/strings.h"
#include "shell/system/fileTree.h"

namespace {

struct FolderKind {
    const char* key;        // of its place in data/data.ini
    const char* subfolder;  // which is also how paths to it begin
    const char* name;       // for the user
};
// The order must be that of the enum Folder, because one index serves this table, the folders and
// the flags for moves.
constexpr FolderKind kinds[] = {{"Backgrounds", "Images/", "Background maps"},
                                {"Terrain", "Terrain/", "Terrain"},
                                {"Data", "ChartData/", "Charts"},
                                {"Logs", "Logs/", "Recorded flights"}};

constexpr char hiddenFolder[] = ".Aurilon/";
constexpr char placesFile[] = "data/data.ini";

// The kind has to be spelled as in the table, with its '/': "Terrain/" gives 1. Anything else
// gives 4, one past the end, which callers use as an index without a check.
std::size_t getIndex(const std::string& kind) {
    return static_cast<std::size_t>(std::ranges::find(kinds, kind, &FolderKind::subfolder) - kinds);
}

// Expects a path that ends in the hidden folder and cuts off its nine characters:
// "/mnt/disk/.Aurilon/" becomes "/mnt/disk/", with the '/' kept.
std::string getPlace(const std::string& folder) {
    return folder.substr(0, folder.size() - std::strlen(hiddenFolder));
}

/// Makes the folder for a kind of data, and the data folder above it. Returns those that are new.
std::vector<std::string> makeFolders(const std::string& dataFolder, const std::string& kind) {
    std::vector<std::string> made;
    // The upper folder comes first, since mkdir makes one level only. Folders that were there
    // already aren't listed, so that undoing a move can't touch them.
    for (const std::string& folder : {dataFolder, dataFolder + kind})
        if (mkdir(folder.c_str(), 0770) == 0) made.push_back(folder);
    return made;
}

}  // namespace

std::string DataLocations::getName(const std::string& kind) { return kinds[getIndex(kind)].name; }

std::string DataLocations::getDataFolder(const std::string& place) {
    return cleanPath(place + "/" + hiddenFolder);
}

std::string DataLocations::getAbsolutePath(const std::string& path) const {
    if (path.starts_with('/')) return path;
    // The subfolder stays in the path, as the stored folders end before it: "Terrain/a" becomes
    // "/mnt/disk/.Aurilon/Terrain/a".
    for (int i = 0; i < FolderCount; ++i)
        if (path.starts_with(kinds[i].subfolder)) return folders_[i] + path;
    return appHome_ + path;
}

IniFile DataLocations::readSettings() const { return IniFile(appHome_ + placesFile); }

bool DataLocations::saveSettings(const IniFile& settings) const {
    return settings.save(appHome_ + placesFile);
}

bool DataLocations::savePaths() const {
    // Starts from the stored file, so that keys which aren't set below survive.
    IniFile ini = readSettings();
    // A new file also names the chart vendor, and an account that nobody has yet.
    for (const auto& [key, value] : {std::pair("Vendor", "Aurilon"), std::pair("SubId", "")})
        if (!ini.isAvailable("", key)) ini.set("", key, value);
    for (int i = 0; i < FolderCount; ++i) {
        // A folder set to something else has no place that could be stored, so its old entry
        // stays.
        if (!folders_[i].ends_with(hiddenFolder)) continue;
        // Has to come before the new place is set, or the two would always be equal and no folder
        // would be made.
        if (ini.get("", kinds[i].key) != getPlace(folders_[i])) makeFolders(folders_[i], kinds[i].subfolder);
        ini.set("", kinds[i].key, getPlace(folders_[i]));
    }
    return saveSettings(ini);
}

bool DataLocations::arePlacesStored() const {
    const IniFile ini = readSettings();
    // An empty entry counts as missing.
    return std::ranges::none_of(kinds,
                                [&ini](const FolderKind& kind) { return ini.get("", kind.key).empty(); });
}

void DataLocations::loadPaths() {
    const IniFile ini = readSettings();
    for (int i = 0; i < FolderCount; ++i) {
        // The working directory can change later, so a missing place must not mean another one then.
        std::error_code error;
        // Nothing is put between the two, so a stored place has to end in '/'.
        const std::string folder = ini.get("", kinds[i].key) + hiddenFolder;
        folders_[i] = cleanPath(std::filesystem::absolute(folder, error).string());
    }
    // Folders and file agree again, so no kind counts as moved.
    hasMoved_ = {};
}

// Works in an order that can be undone: makes the folders, stores the new place, and only then
// changes the folder in memory. The settings are a copy, so the caller's stay as they were.
bool DataLocations::move(const std::string& kind, const std::string& folder, IniFile settings) {
    const std::size_t index = getIndex(kind);
    const std::vector<std::string> made = makeFolders(folder, kind);
    settings.set("", kinds[index].key, getPlace(folder));
    // Saving can fail after the new file has taken its place.
    if (isThere(folder + kind) &&
        (saveSettings(settings) || readSettings().get("", kinds[index].key) == getPlace(folder))) {
        folders_[index] = folder;
        return hasMoved_[index] = true;
    }
    // Backwards, the inner folder before the outer one, because a folder can be removed only when
    // it is empty. For the same reason one that has got files meanwhile stays.
    for (auto empty = made.rbegin(); empty != made.rend(); ++empty) std::remove(empty->c_str());
    return false;
}

bool DataLocations::hasMoved(const std::string& kind) const {
    return kind.empty() ? std::ranges::count(hasMoved_, true) > 0 : hasMoved_[getIndex(kind)];
}

std::string DataLocations::findPlaceOf(const std::string& folder,
                                       const std::vector<MountPoint>& places) const {
    // A stored place wins without a look at the disk, so it is returned even when the disk isn't
    // plugged in.
    std::string best = readSettings().get("", kinds[getIndex(folder)].key);
    if (best.ends_with('/')) best.pop_back();
    if (!best.empty()) return best;
    std::uint64_t most = 0;
    for (const MountPoint& place : places) {
        const std::string path = getDataFolder(place.path) + folder;
        if (!isThere(path)) continue;
        std::uint64_t bytes = 0;
        countFileSize(path, bytes);
        // The first place that has the folder is taken even with 0 bytes in it; a later one needs
        // strictly more. Of 0, 5 and 5 bytes the second wins.
        if (!best.empty() && bytes <= most) continue;
        best = place.path;
        most = bytes;
    }
    return best;
}

std::vector<DataLocations::MissingData> DataLocations::getMissingData() const {
    std::vector<MissingData> missing;
    for (int i = 0; i < FolderCount; ++i)
        if (const std::string folder = folders_[i] + kinds[i].subfolder; !isThere(folder))
            missing.push_back({kinds[i].name, getPlace(folders_[i]), folder});
    return missing;
}

std::vector<MountPoint> DataLocations::getUsableDirs() const {
    std::vector<MountPoint> places = getUsableMountPoints("/proc/mounts");
    const auto add = [&places](const std::string& name, const std::string& path) {
        if (auto place = findMountPoint(name, path)) places.push_back(std::move(*place));
    };
    const std::string userHome = getUserHome();
    add("User home: " + userHome, userHome);
    // Drops the '/' at the end: "/opt/app/" becomes "/opt/app".
    const std::string program = appHome_.substr(0, appHome_.rfind('/'));
    add(program, program);
    // Stable, so places with equal free space keep their order, mounted disks before the user's
    // home and the program's folder.
    std::ranges::stable_sort(places, std::greater(), &MountPoint::free);
    return places;
}

bool DataLocations::isOwnSetting(const std::string& path) const {
    std::error_code error;  // what can't be resolved can't be written either
    // Both paths are resolved first, so that neither ".." nor a symbolic link hides where a file
    // lies. The '/' at the end keeps a neighbour such as "database/x" from passing for a file in
    // "data".
    const std::string settings = std::filesystem::weakly_canonical(appHome_ + "data", error).string() + "/";
    return std::filesystem::weakly_canonical(path, error).string().starts_with(settings);
}
