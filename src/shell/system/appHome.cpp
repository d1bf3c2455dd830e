#include "shell/system/appHome.h"

#include <filesystem>
#include <string_view>

std::string getAppHomePathFromArgV0(const char* argv0) {
    const std::string_view program = argv0 ? argv0 : "";
    const std::size_t separator = program.find_last_of("/\\");
    std::string_view folder = program.substr(0, separator + 1);  // nothing when there is no separator
    if (folder.starts_with('/')) return std::string(folder);
    if (folder.starts_with("./") || folder.starts_with(".\\")) folder.remove_prefix(2);

    std::error_code error;
    std::string workingDirectory = std::filesystem::current_path(error);
    if (!workingDirectory.ends_with('/')) workingDirectory += '/';
    return workingDirectory.append(folder);
}
