#include "shell/system/DataLocations.h"

#include <sys/stat.h>

#include <algorithm>
#include <cstring>
#include <filesystem>
#include <functional>

#include "foundation/files/Logger.h"
#include "foundation/files/files.h"
#include "foundation/text/IniFile.h"
#include "foundation/text/strings.h"
#include "shell/system/DiskUse.h"
#include "shell/system/KnownFile.h"
#include "shell/system/fileTree.h"

namespace {

struct FolderKind {
    const char* key;        // of its place in data/data.ini
    const char* subfolder;  // which is also how paths to it begin
};
constexpr FolderKind kinds[] = {
    {"Backgrounds", "Images/"}, {"Terrain", "Terrain/"}, {"Data", "ChartData/"}, {"Logs", "Logs/"}};

constexpr char hiddenFolder[] = ".Aurilon/";
constexpr char placesFile[] = "data/data.ini";

/// Where the folder was when it was last there.
std::string getSeenKey(const FolderKind& kind) { return std::string(kind.key) + "Seen"; }

/// Empty when it isn't known. A damaged file may have lost one of the two keys.
std::string getPlace(const IniFile& ini, const FolderKind& kind) {
    return ini.get("", kind.key, ini.get("", getSeenKey(kind)));
}

}  // namespace

std::string DataLocations::getAbsolutePath(const std::string& path) const {
    if (path.starts_with('/')) return path;
    for (int i = 0; i < FolderCount; ++i)
        if (path.starts_with(kinds[i].subfolder)) return folders_[i] + path;
    return appHome_ + path;
}

bool DataLocations::savePaths() const {
    IniFile ini(appHome_ + placesFile);
    // A new file also names the chart vendor, and an account that nobody has yet.
    for (const auto& [key, value] : {std::pair("Vendor", "Aurilon"), std::pair("SubId", "")})
        if (!ini.isAvailable("", key)) ini.set("", key, value);
    std::array<std::string, FolderCount> formerFolders = folders_;
    for (int i = 0; i < FolderCount; ++i) {
        if (!folders_[i].ends_with(hiddenFolder)) continue;
        const std::string place = folders_[i].substr(0, folders_[i].size() - std::strlen(hiddenFolder));
        const std::string formerPlace = ini.get("", kinds[i].key);
        if (formerPlace != place) mkdir(folders_[i].c_str(), 0770);
        if (!formerPlace.empty()) formerFolders[i] = cleanPath(formerPlace + hiddenFolder);
        ini.set("", kinds[i].key, place);
        std::error_code error;
        if (std::filesystem::is_directory(folders_[i], error)) ini.set("", getSeenKey(kinds[i]), place);
    }
    if (!ini.save(appHome_ + placesFile)) return false;
    for (int i = 0; i < FolderCount; ++i)
        if (formerFolders[i] != folders_[i]) moveUse(kinds[i].subfolder, formerFolders[i], folders_[i]);
    return true;
}

void DataLocations::moveUse(const std::string& kind, const std::string& from, const std::string& to) const {
    DiskUse former(*this, from), next(*this, to);
    next.ours.insert(kind);
    for (const std::string& name : former.ours)
        if (name.starts_with(kind)) next.ours.insert(name);
    const bool isLeft = std::erase_if(former.ours, [&](const auto& name) { return name.starts_with(kind); });
    // In this order, since both may be one folder by two names.
    if ((isLeft && !former.save()) || !next.save()) writeLog("Can't note the use of " + to + "\n");
}

bool DataLocations::arePlacesStored() const {
    const IniFile ini(appHome_ + placesFile);
    return std::ranges::none_of(kinds,
                                [&ini](const FolderKind& kind) { return getPlace(ini, kind).empty(); });
}

void DataLocations::loadPaths() {
    IniFile ini(appHome_ + placesFile);
    bool isNew = false;
    for (int i = 0; i < FolderCount; ++i) {
        const std::string place = getPlace(ini, kinds[i]);
        // The working directory can change later, so a missing place must not mean another one then.
        std::error_code error;
        folders_[i] = cleanPath(std::filesystem::absolute(place + hiddenFolder, error).string());
        mkdir((folders_[i] + kinds[i].subfolder).c_str(), 0770);
        DiskUse use(*this, folders_[i]);
        if (use.ours.insert(kinds[i].subfolder).second && std::filesystem::is_directory(folders_[i], error) &&
            !use.save())
            writeLog("Can't note the use of " + folders_[i] + "\n");
        const std::string seenKey = getSeenKey(kinds[i]);
        if (ini.get("", seenKey) == place || !std::filesystem::is_directory(folders_[i], error)) continue;
        ini.set("", seenKey, place);
        isNew = true;
    }
    if (isNew && !ini.save(appHome_ + placesFile)) writeLog("Can't write " + appHome_ + placesFile + "\n");
    foldersAtStart_ = folders_;
    std::ranges::transform(folders_, birthsAtStart_.begin(), getBirth);
}

std::string DataLocations::findPlaceOf(const std::string& folder,
                                       const std::vector<MountPoint>& places) const {
    const FolderKind& kind = *std::ranges::find(kinds, folder, &FolderKind::subfolder);
    std::string best = getPlace(IniFile(appHome_ + placesFile), kind);
    if (best.ends_with('/')) best.pop_back();
    if (!best.empty()) return best;
    std::uint64_t most = 0;
    for (const MountPoint& place : places) {
        const std::string path = place.path + "/" + hiddenFolder + folder;
        std::error_code error;
        if (!std::filesystem::is_directory(path, error)) continue;
        std::uint64_t bytes = 0;
        countFileSize(path, bytes);
        if (!best.empty() && bytes <= most) continue;
        best = place.path;
        most = bytes;
    }
    return best;
}

bool DataLocations::isOpenSinceStart(const std::string& folder) const {
    for (int i = 0; i < FolderCount; ++i) {
        std::error_code error;
        if (std::filesystem::equivalent(foldersAtStart_[i] + kinds[i].subfolder, folder, error)) return true;
    }
    return false;
}

std::vector<std::string> DataLocations::getMissingPlaces() const {
    std::vector<std::string> places;
    for (int i = 0; i < FolderCount; ++i) {
        const std::string& folder = folders_[i];
        std::error_code error;
        const bool isSwapped =
            folder == foldersAtStart_[i] && birthsAtStart_[i] != 0 && getBirth(folder) != birthsAtStart_[i];
        const std::string place = folder.substr(0, folder.size() - std::strlen(hiddenFolder));
        if ((isSwapped || !std::filesystem::is_directory(folder, error)) &&
            std::ranges::count(places, place) == 0)
            places.push_back(place);
    }
    return places;
}

bool DataLocations::isMissing(const std::string& path) const {
    return std::ranges::any_of(getMissingPlaces(), [&path](const std::string& place) {
        return path.starts_with(place + hiddenFolder);
    });
}

std::vector<MountPoint> DataLocations::getUsableDirs() const {
    std::vector<MountPoint> places = getUsableMountPoints("/proc/mounts");
    const auto add = [&places](const std::string& name, const std::string& path) {
        if (auto place = findMountPoint(name, path)) places.push_back(std::move(*place));
    };
    const std::string userHome = getUserHome();
    add("User home: " + userHome, userHome);
    const std::string program = appHome_.substr(0, appHome_.rfind('/'));
    add(program, program);
    std::ranges::stable_sort(places, std::greater(), &MountPoint::free);
    return places;
}

bool DataLocations::isOwnSetting(const std::string& path) const {
    std::error_code error;  // what can't be resolved can't be written either
    const std::string settings = std::filesystem::weakly_canonical(appHome_ + "data", error).string() + "/";
    return std::filesystem::weakly_canonical(path, error).string().starts_with(settings);
}
