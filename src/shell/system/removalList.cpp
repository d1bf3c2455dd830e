#include "shell/system/removalList.h"

#include <algorithm>
#include <cerrno>
#include <cstdio>
#include <filesystem>
#include <functional>

#include "foundation/files/Logger.h"
#include "foundation/files/files.h"
#include "foundation/files/replaceFile.h"
#include "foundation/text/strings.h"
#include "shell/system/DataLocations.h"

namespace fs = std::filesystem;

namespace {

constexpr char removalListFile[] = "data/remList.txt";
constexpr char moveListFile[] = "data/moveList.txt";

std::vector<std::string> readList(const std::string& listPath) {
    constexpr std::size_t longest = 256 << 20;
    std::vector<std::string> paths = parseSeparatedString(readFile(listPath, longest).value_or(""), '\n');
    std::erase(paths, "");
    return paths;
}

bool writeList(const std::string& listPath, const std::vector<std::string>& paths) {
    std::string list;
    for (const std::string& path : paths) list += path + "\n";
    return replaceFile(listPath, list);
}

bool addToList(const std::string& listPath, const std::vector<std::string>& more) {
    std::vector<std::string> paths = readList(listPath);
    paths.insert(paths.end(), more.begin(), more.end());
    return writeList(listPath, paths);
}

/// Keeps what can't be done yet.
void workOff(const std::string& listPath, const std::function<bool(const std::string&)>& isDone) {
    const std::vector<std::string> paths = readList(listPath);
    std::vector<std::string> waiting;
    std::ranges::remove_copy_if(paths, std::back_inserter(waiting), isDone);
    if (waiting.empty())
        std::remove(listPath.c_str());
    else if (waiting.size() < paths.size() && !writeList(listPath, waiting))
        writeLog("Can't write " + listPath + "\n");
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

/// The data folder that the path lies in. Empty for the program's own files.
std::string getDataFolder(const std::string& path) {
    constexpr std::string_view name = "/.Aurilon/";
    const std::size_t place = path.rfind(name);
    return place == path.npos ? "" : path.substr(0, place + name.size());
}

/// False as long as the disk is missing or can't be written.
bool removeForGood(const std::string& path) {
    const std::string folder = getDataFolder(path);
    std::error_code error;
    if (!folder.empty() && !fs::is_directory(folder, error)) return false;
    return std::remove(path.c_str()) == 0 || errno == ENOENT || errno == ENOTDIR || errno == ENOTEMPTY;
}

bool isThereInFull(const std::string& path, const std::string& original) {
    std::error_code error;
    if (fs::is_directory(original, error)) return fs::is_directory(path, error);
    const bool isProcessLog = path.ends_with("/Logs/log.txt");  // which goes on growing at the old place
    const std::uint64_t size = fs::file_size(path, error);
    return !error && (isProcessLog || size >= fs::file_size(original, error));
}

/// False as long as it may be the only one.
bool removeUnused(const DataLocations& locations, const std::string& path) {
    const std::string used = locations.getAbsolutePath(path.substr(getDataFolder(path).size()));
    std::error_code error;
    if (path == used || fs::equivalent(path, used, error)) return true;
    if (fs::exists(path, error) && !isThereInFull(used, path)) return false;
    return removeForGood(path);
}

}  // namespace

bool removeAtNextStart(const DataLocations& locations, const std::vector<std::string>& paths) {
    return addToList(locations.getAppHome() + removalListFile, paths);
}

std::vector<std::string> findRemovals(const DataLocations& locations, const std::string& prefix) {
    std::vector<std::string> paths = readList(locations.getAppHome() + removalListFile);
    std::erase_if(paths, [&prefix](const std::string& path) { return !path.starts_with(prefix); });
    return paths;
}

bool removeUnusedAtNextStart(const DataLocations& locations, const std::vector<std::string>& paths) {
    return addToList(locations.getAppHome() + moveListFile, paths);
}

bool keepUnused(const DataLocations& locations, const std::string& folder) {
    const std::string list = locations.getAppHome() + moveListFile;
    std::vector<std::string> paths = readList(list);
    const auto isInFolder = [&folder](const std::string& path) {
        return path.starts_with(getDataFolder(path) + folder);
    };
    return std::erase_if(paths, isInFolder) == 0 || writeList(list, paths);
}

void removeListedFiles(const DataLocations& locations) {
    workOff(locations.getAppHome() + removalListFile,
            [&](const std::string& path) { return !isRemovable(locations, path) || removeForGood(path); });
    workOff(locations.getAppHome() + moveListFile, [&](const std::string& path) {
        return !isRemovable(locations, path) || removeUnused(locations, path);
    });
}
