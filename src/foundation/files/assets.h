#pragma once

#include <functional>
#include <optional>
#include <string>

class IniFile;
namespace irr::io {
class IFileSystem;
}

// Files as Irrlicht's file system sees them: those inside archives mounted there are found too.

/// The whole content. Nothing for a file that can't be read and for one too large to be of this system.
std::optional<std::string> loadFileWithAssetSupport(irr::io::IFileSystem& fileSystem,
                                                    const std::string& path);

/// Loads the file when called, for those who know neither path nor file system.
std::function<std::optional<std::string>()> createLoadFileFunction(irr::io::IFileSystem& fileSystem,
                                                                   const std::string& path);

/// Adds what the file holds; does nothing when it can't be read.
void readIniWithAssetSupport(irr::io::IFileSystem& fileSystem, const std::string& path, IniFile& ini);
