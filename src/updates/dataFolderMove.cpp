#include "updates/dataFolderMove.h"

#include <sys/stat.h>

#include <algorithm>
#include <filesystem>
#include <optional>
#include <vector>

#include "devices/logs/LogFileForwarder.h"
#include "devices/logs/LogFileForwarderFactory.h"
#include "foundation/files/disk.h"
#include "foundation/files/files.h"
#include "foundation/text/numberFormats.h"
#include "foundation/text/strings.h"
#include "foundation/text/utf8.h"
#include "gui/guiUtilities.h"
#include "sensors/core/SensorManager.h"
#include "shell/Context.h"
#include "shell/prompts.h"
#include "shell/system/SystemManager.h"
#include "shell/system/dataMoves.h"
#include "shell/system/fileTree.h"

namespace fs = std::filesystem;

FolderMoveResult moveDataFolder(irr::IrrlichtDevice& device, DataLocations& locations,
                                const std::string& kind, const std::string& place,
                                FolderMoveOptions options) {
    const std::string source = locations.getAbsolutePath(kind), to = DataLocations::getDataFolder(place),
                      unwritable = "The disk or the program's own folder can't be written.";
    std::error_code error;
    if (fs::equivalent(source, to + kind, error)) return {"They are there already."};
    if (locations.hasMoved(kind)) return {"They have just been moved. Please restart Aurilon first."};
    if (options.usesWhatIsThere || !isThere(source))
        return {completeMove(locations, kind, to, "", false) ? "" : unwritable};

    const std::string copy = beginMove(locations, kind, to);
    if (copy.empty()) return {unwritable};
    std::string failure = copyFiles(device, source, copy + kind).failure;
    if (failure.empty() && !completeMove(locations, kind, to, copy, options.removesOriginals))
        failure = unwritable;
    finishMoves(locations);
    return {replaceString(failure, copy, to)};
}

namespace {

const std::string movableKinds[] = {"ChartData/", "Terrain/", "Images/", "Logs/"};

struct Target {
    MountPoint place;
    bool hasRoom, hasData;
};

/// More than the program itself leaves in an empty folder.
bool hasData(const std::string& folder) {
    std::error_code error;
    return std::ranges::any_of(listFiles(folder, error), [](const std::string& file) {
        const std::string name = stripDir(file);
        return !isHidden(name) && name != "log.txt" && name != "dirty.ini" && name != "common.ti" &&
               !name.starts_with("move-");
    });
}

std::vector<Target> findTargets(const DataLocations& locations, const std::string& kind) {
    const std::string source = locations.getAbsolutePath(kind);
    std::uint64_t bytes = 0;
    const std::uint64_t fileCount = countFileSize(source, bytes);
    std::vector<Target> targets;
    for (const MountPoint& place : locations.getUsableDirs()) {
        const std::string folder = DataLocations::getDataFolder(place.path) + kind;
        std::error_code error;
        if (fs::equivalent(source, folder, error) || (place.isOverlay && isThere(source))) continue;
        const bool hasRoom = hasRoomFor(bytes + fileCount * getFileSystemBlockSize(place.path), place.path);
        if (const Target target{place, hasRoom, hasData(folder)}; target.hasRoom || target.hasData)
            targets.push_back(target);
    }
    return targets;
}

bool isRecording(const SensorManager& sensors) {
    for (std::size_t i = 0; i < sensors.getSensorForwarderCount(); ++i) {
        const auto* const recording = dynamic_cast<const LogFileForwarder*>(&sensors.getSensorForwarder(i));
        if (recording && !recording->getWriter()->isDone()) return true;
    }
    return false;
}

bool isOnDiskOf(const std::string& path, const std::string& other) {
    struct stat one, two;
    return stat(path.c_str(), &one) == 0 && stat(other.c_str(), &two) == 0 && one.st_dev == two.st_dev;
}

/// Nothing when the user cancels.
std::optional<FolderMoveOptions> askForOptions(Context& context, const std::string& kind,
                                               const Target& target) {
    FolderMoveOptions options;
    const std::string source = context.getPath(kind);
    if (target.hasData && hasData(source)) {
        std::vector<std::wstring> choices{L"Use only those"};
        if (target.hasRoom)
            choices.push_back(kind == "Logs/" ? L"Add mine to them" : L"Replace them by mine");
        const auto choice = startChooseFromListDialog(context, L"That place has such data already.", choices);
        if (!choice) return {};
        options.usesWhatIsThere = choice == 0;
    } else {
        options.usesWhatIsThere = target.hasData;
    }
    if (options.usesWhatIsThere || isOnDiskOf(source, context.getPath(""))) return options;
    const auto choice = startChooseFromListDialog(context, L"Delete them from their old disk, too?",
                                                  {L"Keep them there, too", L"Delete them there"});
    if (!choice) return {};
    options.removesOriginals = choice == 1;
    return options;
}

}  // namespace

bool runDataFolderMove(Context& context) {
    const auto fail = [&context](const std::wstring& reason) {
        tellAndWait(context, reason);
        return false;
    };
    finishMoves(*context.systemManager);  // a disk that was pulled out during one may be back
    std::vector<std::wstring> captions;
    for (const std::string& kind : movableKinds)
        captions.push_back(convertUtf8ToWString(DataLocations::getName(kind)));
    const auto chosenKind = startChooseFromListDialog(context, L"Move which data?", captions);
    if (!chosenKind) return false;
    const std::string& kind = movableKinds[*chosenKind];
    if (kind == "Logs/" && isRecording(*context.sensorManager))  // it would go on in the old file
        return fail(L"A flight is being recorded. End that first, under Setup, Forwarding.");

    const bool hasDisk = isThere(context.getPath(kind));
    std::vector<Target> targets = findTargets(*context.systemManager, kind);
    // One of these most probably is their disk under another name.
    if (!hasDisk) std::ranges::stable_partition(targets, &Target::hasData);
    if (targets.empty()) return fail(L"No other place has room for these data.");
    captions.clear();
    for (const auto& [place, hasRoom, hasData] : targets)
        captions.push_back(convertUtf8ToWString(place.name + " (" +
                                                getHumanReadableSpace(static_cast<double>(place.free)) +
                                                " free" + (hasData ? ", has such data)" : ")")));
    const auto chosenPlace = startChooseFromListDialog(
        context, hasDisk ? L"Move them where?" : L"Their disk is missing. Begin anew where?", captions);
    if (!chosenPlace) return false;
    const Target& target = targets[*chosenPlace];
    const std::optional<FolderMoveOptions> options =
        hasDisk ? askForOptions(context, kind, target) : FolderMoveOptions{.usesWhatIsThere = true};
    if (!options) return false;
    if (isThere(context.getPath(kind)) != hasDisk)
        return fail(L"Their disk has been pulled out or plugged in meanwhile. Please try again.");
    showPleaseWait(*context.device);
    LogFileForwarderFactory::finishRecordings(*context.sensorManager);
    const FolderMoveResult result =
        moveDataFolder(*context.device, *context.systemManager, kind, target.place.path, *options);
    return result || fail(L"The data could not be moved. They stay where they are.\n" +
                          convertUtf8ToWString(result.failure));
}
