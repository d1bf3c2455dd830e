#include "charts/listFolder.h"

#include <algorithm>
#include <utility>

#include "foundation/files/files.h"

std::vector<std::string> listFolder(const std::string& folder) {
    std::vector<std::string> paths;
    const auto add = [&paths](std::string path) {
        if (!isHidden(path)) paths.push_back(std::move(path));
    };
    runForAllFiles(folder, add, false);
    std::ranges::sort(paths, {}, [](const std::string& path) {
        std::string lower = path;
        for (char& letter : lower)
            if (letter >= 'A' && letter <= 'Z') letter += 'a' - 'A';
        return std::pair(lower, path);
    });
    return paths;
}
