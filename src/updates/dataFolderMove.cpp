#include "updates/dataFolderMove.h"

#include <sys/stat.h>

#include <algorithm>
#include <cstdio>
#include <filesystem>
#include <fstream>
#include <set>
#include <vector>

#include "devices/logs/LogFileForwarder.h"
#include "foundation/files/Logger.h"
#include "foundation/files/files.h"
#include "foundation/text/numberFormats.h"
#include "foundation/text/strings.h"
#include "foundation/text/utf8.h"
#include "gui/guiUtilities.h"
#include "sensors/core/SensorManager.h"
#include "shell/Context.h"
#include "shell/prompts.h"
#include "shell/system/SystemManager.h"
#include "shell/system/fileTree.h"
#include "shell/system/removalList.h"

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
    {L"Background maps", "Images/", &DataLocations::getImagePath, &DataLocations::setImagePath},
    {L"Recorded flights", "Logs/", &DataLocations::getLogPath, &DataLocations::setLogPath},
};

std::string getHiddenFolder(const std::string& place) { return cleanPath(place + "/.Aurilon/"); }

bool isThere(const DataLocations& locations, const std::string& folder, const std::string& place) {
    std::error_code error;
    return std::filesystem::equivalent(locations.getAbsolutePath(folder), getHiddenFolder(place) + folder,
                                       error);
}

/// Whether the folder is there, on the disk that the program found at its start.
bool isAtHand(const DataLocations& locations, const std::string& folder) {
    std::error_code error;
    const std::string path = locations.getAbsolutePath(folder);
    return std::filesystem::is_directory(path, error) && !locations.isMissing(path);
}

/// The files of one folder whose names are taken in another. Both paths end in "/".
class NameClashes : private IFileOperator {
public:
    NameClashes(const std::string& source, const std::string& target) : source_(source), target_(target) {
        visitFiles(*this, source);
    }

    std::vector<std::string> names;   // relative to either folder
    std::uint64_t bytesAtTarget = 0;  // in files of the same size, which may be there already

private:
    void OnFileRead(const std::string& path, const std::string&, std::uint64_t size,
                    bool isDirectory) override {
        const std::string name = path.substr(source_.size());
        std::error_code error;
        if (isDirectory || !std::filesystem::exists(target_ + name, error)) return;
        names.push_back(name);
        if (std::filesystem::file_size(target_ + name, error) == size) bytesAtTarget += size;
    }

    const std::string source_, target_;
};

/// Whole or cut short: overwriting it with the original loses nothing.
bool isCopyOf(const std::string& copy, const std::string& original) {
    std::error_code error;
    if (std::filesystem::equivalent(copy, original, error)) return false;
    const std::uint64_t size = std::filesystem::file_size(copy, error);
    if (error) return false;
    std::ifstream copied(copy, std::ios::binary), wanted(original, std::ios::binary);
    constexpr std::uint64_t blockSize = 1 << 16;
    for (std::uint64_t done = 0; done < size; done += blockSize) {
        const auto length = static_cast<std::streamsize>(std::min(blockSize, size - done));
        std::string a(static_cast<std::size_t>(length), '\0'), b = a;
        if (!copied.read(a.data(), length) || !wanted.read(b.data(), length) || a != b) return false;
    }
    return true;
}

struct FilesAtTarget {
    std::string inTheWay{};              // the path of one that copying would destroy
    std::set<std::string> sources = {};  // of those that needn't be copied
};

FilesAtTarget compareWithTarget(const std::string& source, const std::string& target) {
    FilesAtTarget files;
    for (const std::string& name : NameClashes(source, target).names) {
        const std::string path = target + name;
        const bool isProcessLog = path.ends_with("/Logs/log.txt");  // every start begins it anew
        if (isProcessLog) continue;
        if (!isCopyOf(path, source + name)) return {.inTheWay = path};
        std::error_code error;
        if (std::filesystem::file_size(path, error) == std::filesystem::file_size(source + name, error))
            files.sources.insert(source + name);
    }
    return files;
}

std::vector<MountPoint> findPlacesFor(const DataLocations& locations, const std::string& folder) {
    const std::string source = locations.getAbsolutePath(folder);
    std::uint64_t bytes = 0;
    const std::uint64_t fileCount = countFileSize(source, bytes);
    std::vector<MountPoint> places = locations.getUsableDirs();
    std::erase_if(places, [&](const MountPoint& place) {
        if (isThere(locations, folder, place.path)) return true;
        // What the user has copied there himself needs no more room.
        const NameClashes copies(source, getHiddenFolder(place.path) + folder);
        return place.free + copies.bytesAtTarget < bytes + fileCount * getFileSystemBlockSize(place.path);
    });
    return places;
}

const char unwritableHome[] = "The program's own folder can't be written.";

/// The copies are made beside the mark, and all get their places at once: a file there is the program's only
/// when it is whole and listed. Returns what failed, for the user.
std::string copyBesideMark(irr::IrrlichtDevice& device, const DataLocations& locations,
                           const std::string& source, const std::string& target, const std::string& mark,
                           const std::set<std::string>& unneeded) {
    const std::string folder = mark + "-copies/";
    const CopiedFiles copied = copyFiles(device, source, folder, unneeded);
    if (!copied.failure.empty()) return replaceString(copied.failure, folder, target);

    std::vector<KnownFile> copies;
    for (const auto& [original, copy] : copied.files)
        copies.push_back(KnownFile::describe(copy, target + copy.substr(folder.size()), mark));
    if (!removeUnusedAtNextStart(locations, copies)) return unwritableHome;
    for (std::size_t i = 0; i < copies.size(); ++i)
        if (!makePath(stripFile(copies[i].path)) ||
            std::rename(copied.files[i].second.c_str(), copies[i].path.c_str()) != 0)
            return "This file can't be written:\n" + copies[i].path;
    return makePath(target) && flushDisk(target) ? "" : "The disk can't be written.";
}

/// The places in data/data.ini decide: before they are saved, the next start deletes the copies, and
/// afterwards the originals.
FolderMoveResult copyAndSwitch(irr::IrrlichtDevice& device, DataLocations& locations, const DataFolder& kind,
                               const std::string& target, const std::string& mark) {
    const std::string source = locations.getAbsolutePath(kind.name),
                      formerPlace = (locations.*kind.getPlace)();
    if (isAtHand(locations, kind.name)) {
        const FilesAtTarget there = compareWithTarget(source, target);
        if (!there.inTheWay.empty()) return {.fileInTheWay = there.inTheWay};
        std::vector<std::string> originals;
        runForAllFiles(
            source, [&](const std::string& path) { originals.push_back(path); }, true);
        const std::string failure = copyBesideMark(device, locations, source, target, mark, there.sources);
        if (!failure.empty()) return {.failure = failure};
        if (!removeUnusedAtNextStart(locations, originals))
            writeLog("The old files stay in " + source + "\n");
    } else if (!keepUnused(locations, kind.name)) {
        return {.failure = unwritableHome};
    }
    (locations.*kind.setPlace)(target.substr(0, target.size() - kind.name.size()));
    if (locations.savePaths()) return {.isDone = true};
    (locations.*kind.setPlace)(formerPlace);
    return {.failure = unwritableHome};
}

bool isRecording(const SensorManager& sensors) {
    for (std::size_t i = 0; i < sensors.getSensorForwarderCount(); ++i)
        if (dynamic_cast<const LogFileForwarder*>(&sensors.getSensorForwarder(i))) return true;
    return false;
}

}  // namespace

FolderMoveResult moveDataFolder(irr::IrrlichtDevice& device, DataLocations& locations,
                                const std::string& folder, const std::string& place) {
    const DataFolder& kind = *std::ranges::find(dataFolders, folder, &DataFolder::name);
    const std::string hiddenFolder = getHiddenFolder(place), target = hiddenFolder + folder;
    if (isThere(locations, folder, place)) return {.failure = "They are there already."};
    if (locations.isOpenSinceStart(target))
        return {.failure = "They have just come from there. Please restart Aurilon first."};
    std::error_code error;
    const bool isNewFolder = !std::filesystem::is_directory(target, error),
               isNewPlace = mkdir(hiddenFolder.c_str(), 0770) == 0;
    const std::string mark = leaveMark(hiddenFolder);
    FolderMoveResult result{.failure = "The disk can't be written."};
    if (!mark.empty())
        result = removeUnusedAtNextStart(locations, {KnownFile::describe(mark, mark, mark)})
                     ? copyAndSwitch(device, locations, kind, target, mark)
                     : FolderMoveResult{.failure = unwritableHome};
    removeUnusedNow(locations, mark);
    if (!result && isNewFolder) std::remove(target.c_str());
    if (!result && isNewPlace) std::remove(hiddenFolder.c_str());
    return result;
}

bool runDataFolderMove(Context& context) {
    std::vector<std::wstring> captions;
    for (const DataFolder& folder : dataFolders) captions.push_back(folder.caption);
    const auto kind = startChooseFromListDialog(context, L"Move which data?", captions);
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
    const bool hasDisk = isAtHand(*context.systemManager, folder);
    const auto place = startChooseFromListDialog(
        context, hasDisk ? L"Move them where?" : L"Their disk is missing. Begin anew where?", captions);
    if (!place) return false;
    showPleaseWait(*context.device);
    const FolderMoveResult result =
        moveDataFolder(*context.device, *context.systemManager, folder, places[*place].path);
    if (result) return true;
    std::wstring message =
        L"The data could not be moved. They stay where they are.\n" + convertUtf8ToWString(result.failure);
    if (!result.fileInTheWay.empty())
        message +=
            L"A different file of the same name would be lost:\n" + convertUtf8ToWString(result.fileInTheWay);
    tellAndWait(context, message);
    return false;
}
