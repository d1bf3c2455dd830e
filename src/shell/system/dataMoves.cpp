#include "shell/system/dataMoves.h"

#include <sys/stat.h>
#include <unistd.h>

#include <cstdio>
#include <filesystem>
#include <random>

#include "foundation/files/Logger.h"
#include "foundation/files/replaceFile.h"
#include "foundation/text/strings.h"
#include "shell/system/DataLocations.h"
#include "shell/system/fileTree.h"

namespace fs = std::filesystem;

namespace {

// Each move is a section of data/data.ini, named after the folder of its copy.
constexpr char namePrefix[] = "move-";

constexpr char processLog[] = "log.txt";  // which every start begins anew

std::string makeName() {
    std::random_device random;
    char name[17];
    std::snprintf(name, sizeof name, "%08x%08x", random(), random());
    return std::string(namePrefix) + name;
}

/// The data folder in which the copy is, or nothing for other sections.
std::string getTarget(const std::string& copy) {
    const std::string path = copy.substr(0, copy.rfind('/')), folder = stripFile(path);
    return stripDir(path).starts_with(namePrefix) ? folder : "";
}

/// An empty file in the folder that is left.
std::string getMark(const std::string& left, const std::string& copy) {
    return left + stripDir(copy.substr(0, copy.rfind('/')));
}

bool isThere(const std::string& path) {
    std::error_code error;
    return fs::exists(path, error);
}

/// Recorded flights join those that are there, all else replaces them. What a cut leaves undone is done when
/// this is called again.
bool takeCopy(const std::string& copy, const std::string& kind, const std::string& place) {
    std::error_code error;
    const std::string arrivals = copy + kind, replaced = copy + "replaced";
    if (isThere(arrivals) && kind == "Logs/") {
        for (const std::string& file : listFiles(arrivals, error)) {
            const std::string name = findNameFor(arrivals + file, place + file);
            if (file == processLog || isThere(name)) continue;
            if (!makePath(stripFile(name)) || std::rename((arrivals + file).c_str(), name.c_str()) != 0)
                return false;
        }
    } else if (isThere(arrivals)) {
        fs::remove_all(replaced, error);
        if (!error && isThere(place)) fs::rename(place.substr(0, place.size() - 1), replaced, error);
        if (!error) fs::rename(arrivals, place, error);
    }
    if (error || !flushDisk(place)) return false;
    fs::remove_all(copy, error);
    return !error;
}

/// Whether each file of the folder that was left is in use at the new place, too.
bool isWhole(const std::string& place, const std::string& kind, const std::string& left,
             const std::string& mark, std::error_code& unreadable) {
    std::error_code error;
    if (fs::equivalent(left, place, unreadable)) return false;  // one disk at both places
    for (const std::string& file : listFiles(left, unreadable)) {
        if (left + file == mark || file == processLog) continue;
        const std::uint64_t size = fs::file_size(left + file, unreadable);
        const bool isCopied = kind == "Logs/" ? isThere(findNameFor(left + file, place + file))
                                              : fs::file_size(place + file, error) == size && !error;
        if (unreadable || !isCopied) return false;
    }
    return !unreadable;
}

/// The mark goes last: whatever lies there without it stays.
bool removeLeft(const std::string& left, const std::string& mark) {
    std::error_code error;
    const std::vector<std::string> entries = listEntries(left, error);
    for (const std::string& entry : entries) {
        if (!error && entry != mark) fs::remove_all(entry, error);
        if (error) return false;
    }
    if (error || !flushDisk(left) || std::remove(mark.c_str()) != 0) return false;
    std::remove(left.c_str());
    return true;
}

/// True when nothing is left to do.
bool finish(const DataLocations& locations, const std::string& copy, IniFile::Section move) {
    const std::string kind = move["kind"], place = locations.getAbsolutePath(kind), left = move["left"],
                      mark = getMark(left.empty() ? place : left, copy),
                      arrival = getMark(getTarget(copy) + kind, copy);
    const bool isInUse = move["isNeeded"] == "1" && place == getTarget(copy) + kind;
    if (!isInUse) {
        std::error_code error;
        if (!isThere(copy) && !isThere(arrival)) return false;  // on a disk that may come back
        fs::remove_all(copy, error);
        std::remove(arrival.c_str());
        std::remove(getTarget(copy).c_str());  // unless it holds something
        std::remove(mark.c_str());
        return !error;
    }
    const bool isWaiting = isThere(copy);
    if (!isThere(place) || (isWaiting && !takeCopy(copy, kind, place))) return false;
    if (!isThere(arrival)) return false;  // the copy may wait on another disk
    if (left.empty()) return std::remove(arrival.c_str()) == 0;
    if (locations.hasMoved(kind) || !isThere(mark) || access(left.c_str(), W_OK) != 0) return false;
    // What isn't whole with both disks there never will be.
    std::error_code unreadable;
    const bool mayGo = isWhole(place, kind, left, mark, unreadable);
    if (unreadable || (mayGo && !removeLeft(left, mark))) return false;
    std::remove(arrival.c_str());
    return true;
}

}  // namespace

std::string beginMove(const DataLocations& locations, const std::string& kind, const std::string& to) {
    const std::string copy = to + makeName() + "/";
    mkdir(to.c_str(), 0770);
    IniFile settings = locations.readSettings();
    settings.set(copy, "kind", kind);
    if (mkdir(copy.c_str(), 0770) == 0 && locations.saveSettings(settings)) return copy;
    for (const std::string& folder : {copy, to}) std::remove(folder.c_str());
    return "";
}

bool completeMove(DataLocations& locations, const std::string& kind, const std::string& to,
                  const std::string& copy, bool removesOriginals) {
    IniFile settings = locations.readSettings();
    // What an earlier one has left stays: those may be the only ones by now.
    for (const auto& [other, move] : IniFile::Sections(settings.getSections()))
        if (!getTarget(other).empty() && settings.get(other, "kind") == kind)
            settings.set(other, "isNeeded", other == copy ? "1" : "0");
    const std::string left = locations.getAbsolutePath(kind);
    if (!copy.empty() && !replaceFile(getMark(copy + kind, copy), "")) return false;  // comes with the data
    if (removesOriginals && replaceFile(getMark(left, copy), "")) settings.set(copy, "left", left);
    for (const std::string& folder : {to, to + kind}) mkdir(folder.c_str(), 0770);
    if (isThere(to + kind) && locations.move(kind, to, settings)) return true;
    for (const std::string& folder : {to + kind, to}) std::remove(folder.c_str());
    return false;
}

void finishMoves(const DataLocations& locations) {
    const IniFile settings = locations.readSettings();
    IniFile left = settings;
    for (const auto& [section, move] : settings.getSections())
        if (!getTarget(section).empty() && finish(locations, section, move)) left.removeSection(section);
    if (left.getSections() != settings.getSections() && !locations.saveSettings(left))
        writeLog("Can't write data/data.ini\n");
}
