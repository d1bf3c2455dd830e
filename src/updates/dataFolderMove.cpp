#include "updates/dataFolderMove.h"

#include <algorithm>
#include <filesystem>
#include <vector>

#include "devices/logs/LogFileForwarder.h"
#include "foundation/files/Logger.h"
#include "foundation/files/files.h"
#include "foundation/text/numberFormats.h"
#include "foundation/text/strings.h"
#include "foundation/text/utf8.h"
#include "sensors/core/SensorManager.h"
#include "shell/Context.h"
#include "shell/prompts.h"
#include "shell/system/SystemManager.h"
#include "shell/system/fileTree.h"
#include "updates/packages/removalList.h"

namespace {

struct DataFolder {
    const wchar_t* caption;
    std::string name;
    const std::string& (DataLocations::*getPlace)() const;
    void (DataLocations::*setPlace)(const std::string&);
};

const DataFolder dataFolders[] = {
    {L"Charts", "ChartData/", &DataLocations::getDataPath, &DataLocations::setDataPath},
    {L"Terrain", "Terrain/", &DataLocations::getTerrainPath, &DataLocations::setTerrainPath},
    {L"Images", "Images/", &DataLocations::getImagePath, &DataLocations::setImagePath},
    {L"Logs", "Logs/", &DataLocations::getLogPath, &DataLocations::setLogPath},
};

std::string getHiddenFolder(const std::string& place) { return cleanPath(place + "/.Aurilon/"); }

bool isThere(const DataLocations& locations, const std::string& folder, const std::string& place) {
    std::error_code error;
    return std::filesystem::equivalent(locations.getAbsolutePath(folder), getHiddenFolder(place) + folder,
                                       error);
}

std::vector<MountPoint> findPlacesFor(const DataLocations& locations, const std::string& folder) {
    std::uint64_t bytes = 0;
    const std::uint64_t fileCount = countFileSize(locations.getAbsolutePath(folder), bytes);
    std::vector<MountPoint> places = locations.getUsableDirs();
    std::erase_if(places, [&](const MountPoint& place) {
        return isThere(locations, folder, place.path) ||
               place.free < bytes + fileCount * getFileSystemBlockSize(place.path);
    });
    return places;
}

bool isRecording(const SensorManager& sensors) {
    for (std::size_t i = 0; i < sensors.getSensorForwarderCount(); ++i)
        if (dynamic_cast<const LogFileForwarder*>(&sensors.getSensorForwarder(i))) return true;
    return false;
}

}  // namespace

bool moveDataFolder(irr::IrrlichtDevice& device, DataLocations& locations, const std::string& folder,
                    const std::string& place) {
    const DataFolder& kind = *std::ranges::find(dataFolders, folder, &DataFolder::name);
    const std::string source = locations.getAbsolutePath(folder), target = getHiddenFolder(place) + folder;
    // Back to where it has just come from, the next start would delete it.
    if (isThere(locations, folder, place) || !findRemovals(locations, target).empty() || !makePath(target))
        return false;

    std::vector<std::string> sources;
    for (const auto& [original, copy] : copyFiles(device, source, target)) sources.push_back(original);
    bool hasFiles = false;
    runForAllFiles(
        source, [&hasFiles](const std::string&) { hasFiles = true; }, true);
    if (hasFiles && sources.empty()) return false;

    const std::string formerPlace = (locations.*kind.getPlace)();
    (locations.*kind.setPlace)(getHiddenFolder(place));
    if (!locations.savePaths()) {
        (locations.*kind.setPlace)(formerPlace);
        return false;
    }
    // The copies of what was waiting for its removal must go, too.
    const std::vector<std::string> doomed = findRemovals(locations, source);
    for (const std::string& path : doomed) sources.push_back(target + path.substr(source.size()));
    if (!removeAtNextStart(locations, sources)) writeLog("The moved files stay in " + source + "\n");
    return true;
}

bool runDataFolderMove(Context& context) {
    std::vector<std::wstring> captions;
    for (const DataFolder& folder : dataFolders) captions.push_back(folder.caption);
    const auto kind = askForChoice(context, L"Move which data?", captions);
    if (!kind) return false;
    const std::string& folder = dataFolders[*kind].name;
    if (folder == "Logs/" && isRecording(*context.sensorManager)) {
        // It would go on in the old file, which the next start deletes.
        tellAndWait(context, L"A flight is being recorded. End that first, under Setup, Forwarding.");
        return false;
    }

    const std::vector<MountPoint> places = findPlacesFor(*context.systemManager, folder);
    if (places.empty()) {
        tellAndWait(context, L"No other place has room for these data.");
        return false;
    }
    captions.clear();
    for (const MountPoint& place : places)
        captions.push_back(convertUtf8ToWString(
            place.name + " (" + getHumanReadableSpace(static_cast<double>(place.free)) + " free)"));
    const auto place = askForChoice(context, L"Move them where?", captions);
    if (!place) return false;
    if (moveDataFolder(*context.device, *context.systemManager, folder, places[*place].path)) return true;
    tellAndWait(context, L"The data could not be moved. They stay where they are.");
    return false;
}
