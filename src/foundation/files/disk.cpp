#include "foundation/files/disk.h"

#include <filesystem>

bool isThere(const std::string& path) {
    std::error_code error;
    return std::filesystem::exists(path, error);
}

bool hasRoomFor(std::uint64_t bytes, const std::string& path) {
    std::error_code error;
    const std::filesystem::space_info disk = std::filesystem::space(path, error);
    return error || disk.available >= bytes + roomForSettings;
}
