#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <vector>

/// A place on a disk that can take data folders.
struct MountPoint {
    std::string name;           // for the user to read
    std::string path;           // without a '/' at its end
    std::uint64_t free, total;  // bytes; what is kept for the administrator isn't free
    bool isOverlay = false;     // a locked disk may lie below, which forgets what is written when it restarts
};

/// Nothing when there is no such folder, or when its files are in memory and gone at the next start.
std::optional<MountPoint> findMountPoint(const std::string& name, const std::string& path);

/// All places of a mount table, such as /proc/mounts, that the user may write to.
std::vector<MountPoint> getUsableMountPoints(const std::string& mountTable);
