#pragma once

#include <cstdint>
#include <string>
#include <system_error>
#include <utility>
#include <vector>

#include "foundation/irrlicht.h"

// Whole folders of data: how large they are, and their way to another disk.

/// Is shown every file and folder below a folder.
class IFileOperator {
public:
    virtual ~IFileOperator() = default;
    virtual void OnFileRead(const std::string& path, const std::string& name, std::uint64_t size,
                            bool isDirectory) = 0;
    /// The next entries are those of the folder of this name, or after ".." those of the one above.
    virtual void OnDirChange(const std::string& /*name*/) {}
};

/// Follows symbolic links, but not into a folder that it is in. False when not all could be read.
bool visitFiles(IFileOperator& visitor, const std::string& directory);

/// All that lies directly in a folder, as full paths.
std::vector<std::string> listEntries(const std::string& directory, std::error_code& error);

/// The files below a folder, which ends with '/', as paths from there. After an error some are missing.
std::vector<std::string> listFiles(const std::string& directory, std::error_code& error);

/// Whether size and time say that copyFiles() has made one of the other. Where a disk keeps no such times
/// they never do.
bool isCopyOf(const std::string& copy, const std::string& file);

/// The path, or when a different file has it one with a number, "flight-2.dat". There is an equal file or
/// none.
std::string findNameFor(const std::string& file, const std::string& path);

/// How many files and folders there are, and their size.
std::uint64_t countFileSize(const std::string& directory, std::uint64_t& bytes);

/// What a file's size is rounded up to on that disk, in bytes.
std::uint64_t getFileSystemBlockSize(const std::string& path);

/// Creates the folder and those above it that are missing. False when it isn't there afterwards. A folder
/// ".Aurilon", or one for a kind of data in it, is never created: when it is missing, so are the data.
bool makePath(const std::string& path);

struct CopiedFiles {
    std::vector<std::pair<std::string, std::string>> files;  // source and copy of each
    std::string failure{};                                   // for the user; empty when all went well
};

/// Copies all that a folder holds, and shows how far it is. Without a failure all copies are on the disk in
/// full: only then may the sources go. After one some may be there.
CopiedFiles copyFiles(irr::IrrlichtDevice& device, const std::string& source, const std::string& target);

/// Waits until all that was written to the disk of this folder is on it.
[[nodiscard]] bool flushDisk(const std::string& folder);
