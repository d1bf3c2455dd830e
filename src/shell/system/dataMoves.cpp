#include "shell/system/dataMoves.h"

#include <sys/stat.h>
#include <unistd.h>

#include <algorithm>
#include <cstdio>
#include <filesystem>
#include <random>

#include "foundation/files/Logger.h"
#include "foundation/files/disk.h"
#include "foundation/files/replaceFile.h"
#include "foundation/text/strings.h"
#include "shell/system/DataLocations.h"
#include "shell/system/fileTree.h"

namespace fs = std::filesystem;

namespace {

constexpr char namePrefix[] = "move-";

constexpr char processLog[] = "log.txt";  // which every start begins anew

/// How far a move has come. Each step leads to a later state, and is done again when it was cut off.
enum class State {
    Away,      // the disk of the copy isn't there, or another one is in its place
    Unneeded,  // the copy isn't whole, or the data lie elsewhere by now: it goes
    Arriving,  // the whole copy waits in its own folder beside the place that data/data.ini has for it
    Leaving,   // the copy is in use, or will be from the next start on, when the originals go
    Done,
};

/// What data/data.ini has in a section named after the folder of the copy. Two empty files of the same name
/// tell whether these are the disks of the move: one comes to the new place with the copy, the other one lies
/// beside the originals that are to go.
struct Move {
    Move(const DataLocations& locations, const std::string& section, IniFile::Section keys);

    State getState() const;

    std::string copy, kind;
    std::string dataFolder, place, arrivalMark;
    std::string left, leavingMark;  // `left` is empty when the originals stay
    bool isNeeded;                  // the copy is whole, and its place is the one in use
    bool areOriginalsOpen;
};

std::string makeName() {
    std::random_device random;
    char name[17];
    std::snprintf(name, sizeof name, "%08x%08x", random(), random());
    return std::string(namePrefix) + name;
}

/// "move-0123" for "/disk/.Aurilon/move-0123/", and nothing for other sections.
std::string getMoveName(const std::string& section) {
    const std::string name = stripDir(section.substr(0, section.rfind('/')));
    return name.starts_with(namePrefix) ? name : "";
}

Move::Move(const DataLocations& locations, const std::string& section, IniFile::Section keys)
    : copy(section), kind(keys["kind"]), left(keys["left"]) {
    const std::string name = getMoveName(copy), placeInUse = locations.getAbsolutePath(kind);
    dataFolder = copy.substr(0, copy.size() - name.size() - 1);
    place = dataFolder + kind;
    arrivalMark = place + name;
    leavingMark = (left.empty() ? placeInUse : left) + name;
    isNeeded = keys["isNeeded"] == "1" && place == placeInUse;
    areOriginalsOpen = locations.hasMoved(kind);
}

State Move::getState() const {
    const bool isWaiting = isThere(copy);
    if (!isWaiting && !isThere(arrivalMark)) return State::Away;
    if (!isNeeded) return State::Unneeded;
    return isWaiting ? State::Arriving : State::Leaving;
}

/// Returns when it is gone from the disk. A disk that is pulled out before would bring it back, and by then
/// nobody might know of it.
bool removeMark(const std::string& mark) {
    return std::remove(mark.c_str()) == 0 && flushDisk(stripFile(mark));
}

/// What it was to replace comes back if it has lost its place already.
State removeCopy(const Move& move) {
    std::error_code error;
    fs::rename(move.copy + "replaced", move.place, error);  // fails when something is there
    fs::remove_all(move.copy, error);
    removeMark(move.leavingMark);
    std::remove(move.arrivalMark.c_str());
    if (error || !flushDisk(move.dataFolder)) return State::Unneeded;
    std::remove(move.dataFolder.c_str());  // unless it holds something
    return State::Done;
}

/// Recorded flights join those that are there, all else replaces them.
State takeCopy(const Move& move) {
    std::error_code error;
    const std::string arrivals = move.copy + move.kind, replaced = move.copy + "replaced";
    if (isThere(arrivals) && move.kind == "Logs/") {
        mkdir(move.place.c_str(), 0770);  // a power cut may have taken it
        for (const std::string& file : listFiles(arrivals, error)) {
            const std::string name = findNameFor(arrivals + file, move.place + file);
            if (file == processLog || isThere(name)) continue;
            if (!makePath(stripFile(name)) || std::rename((arrivals + file).c_str(), name.c_str()) != 0)
                return State::Arriving;
        }
    } else if (isThere(arrivals)) {
        fs::remove_all(replaced, error);
        if (!error && isThere(move.place))
            fs::rename(move.place.substr(0, move.place.size() - 1), replaced, error);
        if (!error) fs::rename(arrivals, move.place, error);
    }
    if (error || !flushDisk(move.place)) return State::Arriving;
    fs::remove_all(move.copy, error);
    return error ? State::Arriving : State::Leaving;
}

bool isInUse(const std::string& original, const std::string& copy, const Move& move) {
    if (move.kind == "Logs/") return isCopyOf(copy, original) || isThere(findNameFor(original, copy));
    std::error_code error, missing;
    return fs::file_size(copy, missing) == fs::file_size(original, error) && !missing && !error;
}

/// Whether each of the originals is in use at the new place, too.
bool isWhole(const Move& move, std::error_code& unreadable) {
    if (fs::equivalent(move.left, move.place, unreadable) || unreadable) return false;  // one disk at both
    const std::vector<std::string> files = listFiles(move.left, unreadable);
    return !unreadable && std::ranges::all_of(files, [&move](const std::string& file) {
        return move.left + file == move.leavingMark || file == processLog ||
               isInUse(move.left + file, move.place + file, move);
    });
}

/// The mark goes last: whatever lies there without it stays.
bool removeOriginals(const Move& move) {
    std::error_code error;
    for (const std::string& entry : listEntries(move.left, error)) {
        if (entry != move.leavingMark) fs::remove_all(entry, error);
        if (error) return false;
    }
    if (error || !flushDisk(move.left) || !removeMark(move.leavingMark)) return false;
    std::remove(move.left.c_str());
    return true;
}

State leave(const Move& move) {
    if (!move.left.empty()) {
        const auto areDisksThere = [&move] {
            return isThere(move.arrivalMark) && isThere(move.leavingMark) &&
                   access(move.left.c_str(), W_OK) == 0;
        };
        if (move.areOriginalsOpen || !areDisksThere()) return State::Leaving;
        std::error_code unreadable;
        const bool mayGo = isWhole(move, unreadable);
        if (unreadable || !areDisksThere() || (mayGo && !removeOriginals(move))) return State::Leaving;
        removeMark(move.leavingMark);  // what isn't whole with both disks there never will be
    }
    return removeMark(move.arrivalMark) ? State::Done : State::Leaving;
}

State advance(const Move& move, State state) {
    switch (state) {
        case State::Unneeded:
            return removeCopy(move);
        case State::Arriving:
            return takeCopy(move);
        case State::Leaving:
            return leave(move);
        case State::Away:
        case State::Done:
            break;
    }
    return state;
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
    for (const auto& [other, keys] : IniFile::Sections(settings.getSections()))
        if (!getMoveName(other).empty() && settings.get(other, "kind") == kind)
            settings.set(other, "isNeeded", other == copy ? "1" : "0");
    if (!copy.empty()) {
        const std::string left = locations.getAbsolutePath(kind), name = getMoveName(copy);
        if (!replaceFile(copy + kind + name, "")) return false;
        if (removesOriginals && replaceFile(left + name, "")) settings.set(copy, "left", left);
    }
    return locations.move(kind, to, settings);
}

void finishMoves(const DataLocations& locations) {
    IniFile settings = locations.readSettings();
    bool isAnyDone = false;
    for (const auto& [section, keys] : IniFile::Sections(settings.getSections())) {
        if (getMoveName(section).empty()) continue;
        const Move move(locations, section, keys);
        State state = move.getState();
        for (State before = State::Away; state != before;) {
            before = state;
            state = advance(move, before);
        }
        if (state != State::Done) continue;
        settings.removeSection(section);
        isAnyDone = true;
    }
    if (isAnyDone && !locations.saveSettings(settings)) writeLog("Can't write data/data.ini\n");
}
