#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <vector>

class DataLocations;

/// A file as it was when something was decided about it that a later start does, such as to delete it. By
/// then another one may lie at its path: sticks are swapped, copied, filled by hand and used by several
/// devices, and all have the same names. So the decision leaves a mark on the disk, an empty file in the data
/// folder, and counts only beside its mark and for a file that hasn't changed.
struct KnownFile {
    std::string path{};
    std::string
        mark{};  // its path; empty outside the data folders, and in what earlier versions have written
    std::uint64_t size = 0;
    std::int64_t changeTime = 0;  // s since 1970

    /// `place` is where the file will lie.
    static KnownFile describe(const std::string& path, const std::string& place, const std::string& mark);

    // One line of text. An earlier version takes all of it for the path of a file that isn't there.
    static KnownFile fromLine(const std::string& line);
    std::string toLine() const;
};

/// All that are there, beside one new mark for each data folder. Nothing when a mark can't be written.
std::optional<std::vector<KnownFile>> rememberFiles(const std::vector<std::string>& paths);

/// Whose the path is now. A file that is gone was still ours.
enum class Owner { Us, Others, MissingDisk };
Owner findOwner(const DataLocations& locations, const KnownFile& file);

/// The data folder that the path lies in. Empty for the program's own files.
std::string getDataFolder(const std::string& path);

/// When the folder was created, in ns since 1970: copied disks, and those that follow each other in a card
/// reader, differ in nothing else that nobody has to write. 0 when that isn't known.
std::int64_t getBirth(const std::string& folder);

/// 16 digits that nobody else has.
std::string makeRandomName();

/// Returns the path of the mark, beside which a folder `mark` + "-copies" may be made. Empty when it can't be
/// written.
std::string leaveMark(const std::string& dataFolder);
/// With that folder. What is still undone is forgotten.
void removeMark(const std::string& mark);
