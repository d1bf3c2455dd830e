#include "shell/system/MountPoint.h"

#include <linux/magic.h>
#include <sys/vfs.h>
#include <unistd.h>

#include <filesystem>
#include <fstream>

#include "foundation/text/strings.h"

std::optional<MountPoint> findMountPoint(const std::string& name, const std::string& path) {
    struct statfs system;
    std::error_code error;
    if (!std::filesystem::is_directory(path, error) || statfs(path.c_str(), &system) != 0) return {};
    const bool inMemory = system.f_type == TMPFS_MAGIC || system.f_type == RAMFS_MAGIC;
    const bool holdsNoFiles = system.f_blocks == 0;  // such as /proc
    if (inMemory || holdsNoFiles) return {};
    const auto blockSize = static_cast<std::uint64_t>(system.f_frsize);
    return MountPoint{name, path, system.f_bavail * blockSize, system.f_blocks * blockSize,
                      system.f_type == OVERLAYFS_SUPER_MAGIC};
}

/// The table writes a blank as \040.
static std::string undoEscapes(std::string_view escaped) {
    const auto isOctal = [](char c) { return c >= '0' && c <= '7'; };
    std::string text;
    while (!escaped.empty()) {
        std::size_t length = 1;
        char c = escaped[0];
        if (c == '\\' && escaped.size() >= 4 && isOctal(escaped[1]) && isOctal(escaped[2]) &&
            isOctal(escaped[3])) {
            c = static_cast<char>((escaped[1] - '0') * 64 + (escaped[2] - '0') * 8 + escaped[3] - '0');
            length = 4;
        }
        text += c;
        escaped.remove_prefix(length);
    }
    return text;
}

std::vector<MountPoint> getUsableMountPoints(const std::string& mountTable) {
    std::vector<MountPoint> places;
    std::ifstream table(mountTable);
    std::string device, path, rest;
    while (table >> device >> path && std::getline(table, rest)) {
        path = undoEscapes(path);
        if (path.starts_with("/run/") || access(path.c_str(), R_OK | W_OK) != 0) continue;
        if (auto place = findMountPoint(path, path)) places.push_back(std::move(*place));
    }
    return places;
}
