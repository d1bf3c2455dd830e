#include "shell/system/removalList.h"

#include <algorithm>
#include <cerrno>
#include <cstdio>
#include <filesystem>
#include <functional>
#include <map>
#include <set>

#include "foundation/files/Logger.h"
#include "foundation/files/files.h"
#include "foundation/files/replaceFile.h"
#include "foundation/text/strings.h"
#include "shell/system/DataLocations.h"
#include "shell/system/DiskUse.h"

namespace fs = std::filesystem;

namespace {

constexpr char removalListFile[] = "data/remList.txt";
constexpr char moveListFile[] = "data/moveList.txt";

std::vector<KnownFile> readList(const std::string& listPath) {
    constexpr std::size_t longest = 256 << 20;
    std::vector<KnownFile> files;
    for (const std::string& line : parseSeparatedString(readFile(listPath, longest).value_or(""), '\n'))
        if (!line.empty()) files.push_back(KnownFile::fromLine(line));
    return files;
}

bool writeList(const std::string& listPath, const std::vector<KnownFile>& files) {
    std::string list;
    for (const KnownFile& file : files) list += file.toLine() + "\n";
    return replaceFile(listPath, list);
}

bool addToList(const std::string& listPath, const std::vector<KnownFile>& more) {
    std::vector<KnownFile> files = readList(listPath);
    files.insert(files.end(), more.begin(), more.end());
    return writeList(listPath, files);
}

/// Keeps what can't be done yet.
void workOff(const std::string& listPath, const std::function<bool(const KnownFile&)>& isDone) {
    const std::vector<KnownFile> files = readList(listPath);
    std::vector<KnownFile> waiting;
    std::set<std::string> doneMarks;
    for (const KnownFile& file : files)
        if (isDone(file))
            doneMarks.insert(file.mark);
        else
            waiting.push_back(file);
    if (waiting.empty())
        std::remove(listPath.c_str());
    else if (waiting.size() < files.size() && !writeList(listPath, waiting))
        writeLog("Can't write " + listPath + "\n");
    for (const KnownFile& file : waiting) doneMarks.erase(file.mark);
    for (const std::string& mark : doneMarks) removeMark(mark);
}

/// Only data: what lies below data/ or, wherever that is, in a data folder.
bool isRemovable(const DataLocations& locations, const std::string& path) {
    const fs::path file = path;
    if (std::ranges::find(file, "..") != file.end()) return false;
    std::error_code error;
    for (fs::path folder = file.parent_path(); folder.has_relative_path(); folder = folder.parent_path())
        if (folder.filename() == ".Aurilon" || fs::equivalent(folder, locations.getAppHome() + "data", error))
            return true;
    return false;
}

/// False as long as the disk is missing or can't be written.
bool removeForGood(const DataLocations& locations, const KnownFile& file) {
    const Owner owner = findOwner(locations, file);
    if (owner != Owner::Us) return owner == Owner::Others;
    return std::remove(file.path.c_str()) == 0 || errno == ENOENT || errno == ENOTDIR || errno == ENOTEMPTY;
}

bool isThereInFull(const std::string& path, const std::string& original) {
    std::error_code error;
    if (fs::is_directory(original, error)) return fs::is_directory(path, error);
    const bool isProcessLog = path.ends_with("/Logs/log.txt");  // which goes on growing at the old place
    const std::uint64_t size = fs::file_size(path, error);
    return !error && (isProcessLog || size >= fs::file_size(original, error));
}

/// False as long as it may be the only one.
bool removeUnused(const DataLocations& locations, const KnownFile& file) {
    const std::string used = locations.getAbsolutePath(file.path.substr(getDataFolder(file.path).size()));
    std::error_code error;
    const bool isOfEarlierVersion = file.mark.empty();  // which has also listed what others copied there
    if (isOfEarlierVersion || file.path == used || fs::equivalent(file.path, used, error)) return true;
    if (findOwner(locations, file) == Owner::Us) {
        const bool isMark = file.path == file.mark;  // which goes after all that lies beside it
        if (isMark) return true;
        if (fs::exists(file.path, error) && !isThereInFull(used, file.path)) return false;
    }
    return removeForGood(locations, file);
}

}  // namespace

bool removeAtNextStart(const DataLocations& locations, const std::vector<std::string>& paths) {
    const auto files = rememberFiles(paths);
    return files && addToList(locations.getAppHome() + removalListFile, *files);
}

bool removeUnusedAtNextStart(const DataLocations& locations, const std::vector<KnownFile>& files) {
    return addToList(locations.getAppHome() + moveListFile, files);
}

bool removeUnusedAtNextStart(const DataLocations& locations, const std::vector<std::string>& paths) {
    const auto files = rememberFiles(paths);
    return files && removeUnusedAtNextStart(locations, *files);
}

void removeUnusedNow(const DataLocations& locations, const std::string& mark) {
    workOff(locations.getAppHome() + moveListFile,
            [&](const KnownFile& file) { return file.mark == mark && removeUnused(locations, file); });
    removeMark(mark);
}

bool keepUnused(const DataLocations& locations, const std::string& folder) {
    const std::string list = locations.getAppHome() + moveListFile;
    std::vector<KnownFile> files = readList(list);
    const auto isInFolder = [&folder](const KnownFile& file) {
        return file.path.starts_with(getDataFolder(file.path) + folder);
    };
    return std::erase_if(files, isInFolder) == 0 || writeList(list, files);
}

void removeListedFiles(const DataLocations& locations) {
    workOff(locations.getAppHome() + removalListFile, [&](const KnownFile& file) {
        return !isRemovable(locations, file.path) || removeForGood(locations, file);
    });
    std::map<std::string, DiskUse> uses;  // by data folder
    const auto isUsedByOthers = [&](const std::string& path) {
        const std::string folder = getDataFolder(path), name = path.substr(folder.size());
        const DiskUse& use = uses.try_emplace(folder, locations, folder).first->second;
        return use.others.contains(name.substr(0, name.find('/') + 1));
    };
    workOff(locations.getAppHome() + moveListFile, [&](const KnownFile& file) {
        return !isRemovable(locations, file.path) || isUsedByOthers(file.path) ||
               removeUnused(locations, file);
    });
}
