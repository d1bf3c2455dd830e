#include "foundation/files/files.h"

#include <dirent.h>
#include <pwd.h>
#include <sys/stat.h>
#include <unistd.h>

#include <algorithm>
#include <cstdint>
#include <cstdlib>
#include <filesystem>
#include <fstream>
#include <memory>
#include <span>
#include <string_view>

#include "foundation/files/keptFiles.h"

bool fileExist(const std::string& path) { return std::ifstream(path).is_open(); }

std::optional<std::string> readFile(const std::string& path, std::size_t limit) {
    std::ifstream file(path, std::ios::binary);
    std::string bytes;
    // Grows step by step: the size that a file reports can be wrong, as for everything below /proc.
    while (file && bytes.size() <= limit) {
        const std::size_t old = bytes.size();
        bytes.resize(old + std::max<std::size_t>(old, 65536));
        file.read(bytes.data() + old, static_cast<std::streamsize>(bytes.size() - old));
        bytes.resize(old + static_cast<std::size_t>(file.gcount()));
    }
    if (file.eof() && !file.bad() && bytes.size() <= limit) return bytes;
    std::error_code ignored;
    const auto type = std::filesystem::status(path, ignored).type();
    using enum std::filesystem::file_type;
    if (type != not_found && type != directory) reportDamagedFile(path);
    return std::nullopt;
}

static bool isDirectory(const dirent& entry, const std::string& path) {
    if (entry.d_type != DT_UNKNOWN) return entry.d_type == DT_DIR;
    struct stat about;
    return stat(path.c_str(), &about) == 0 && S_ISDIR(about.st_mode);
}

void runForAllFiles(const std::string& directory, const std::function<void(std::string)>& function,
                    bool recursive) {
    const std::unique_ptr<DIR, int (*)(DIR*)> listing(opendir(directory.c_str()), closedir);
    if (!listing) return;
    const std::string prefix = directory.ends_with('/') ? directory : directory + '/';
    while (const dirent* entry = readdir(listing.get())) {
        const std::string_view name = entry->d_name;
        if (name == "." || name == "..") continue;
        std::string path = prefix + entry->d_name;
        if (!isDirectory(*entry, path)) {
            function(std::move(path));
        } else if (recursive) {
            runForAllFiles(path, function, true);
        }
    }
}

bool isHidden(const std::string& path) { return path.substr(path.rfind('/') + 1).starts_with('.'); }

std::string getUserHome() {
    if (const char* home = std::getenv("HOME")) return home;
    const passwd* user = getpwuid(getuid());
    return user ? user->pw_dir : "";
}

std::ostream& hex_dump(std::ostream& out, const void* data, std::size_t length, bool withText) {
    if (!data) return out;
    constexpr std::size_t bytesPerLine = 8;
    constexpr std::string_view digits = "0123456789abcdef";
    std::span<const std::uint8_t> rest(static_cast<const std::uint8_t*>(data), length);
    while (!rest.empty()) {
        const auto bytes = rest.first(std::min(rest.size(), bytesPerLine));
        rest = rest.subspan(bytes.size());
        std::string line;
        for (const std::uint8_t byte : bytes) line += {digits[byte >> 4], digits[byte & 15], ' '};
        if (withText) {
            line.resize(3 * bytesPerLine, ' ');
            line += " | ";
            for (const std::uint8_t byte : bytes)
                line += byte >= ' ' && byte <= '~' ? static_cast<char>(byte) : '.';
        }
        line += '\n';
        out.write(line.data(), static_cast<std::streamsize>(line.size()));
    }
    return out;
}
