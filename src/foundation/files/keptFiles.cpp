#include "foundation/files/keptFiles.h"

#include <unistd.h>

#include <cstdio>
#include <filesystem>
#include <mutex>
#include <set>
#include <utility>

#include "foundation/files/Logger.h"

namespace fs = std::filesystem;

static std::mutex keptFilesMutex;
static std::set<fs::path> keptFiles;
static std::vector<std::string> fileNews;

/// One name for each file, however it is reached.
static fs::path identify(const std::string& path) {
    std::error_code error;
    const fs::path canonical = fs::weakly_canonical(path, error);
    return error ? fs::path(path) : canonical;
}

static void addFileNews(const std::string& news) {
    writeLog(news + "\n");
    const std::lock_guard lock(keptFilesMutex);
    fileNews.push_back(news);
}

/// False when it was to be kept already.
static bool markAsKept(const std::string& path) {
    const fs::path file = identify(path);
    const std::lock_guard lock(keptFilesMutex);
    return keptFiles.insert(file).second;
}

void keepFile(const std::string& path) { markAsKept(path); }

void reportDamagedFile(const std::string& path) {
    if (markAsKept(path)) addFileNews("This file is damaged, and some of it may be missing:\n" + path);
}

std::vector<std::string> takeFileNews() {
    const std::lock_guard lock(keptFilesMutex);
    return std::exchange(fileNews, {});
}

static fs::path findFreeNameBeside(const fs::path& file) {
    for (int i = 1;; ++i) {
        const std::string mark = i == 1 ? ".old" : ".old" + std::to_string(i);
        const fs::path name = file.parent_path() / (file.stem().string() + mark + file.extension().string());
        std::error_code ignored;
        if (fs::symlink_status(name, ignored).type() == fs::file_type::not_found) return name;
    }
}

bool makeRoomForNewFile(const std::string& path) {
    const fs::path file = identify(path);
    {
        const std::lock_guard lock(keptFilesMutex);
        if (!keptFiles.contains(file)) return true;
    }
    std::error_code ignored;
    const bool isThere = fs::symlink_status(file, ignored).type() != fs::file_type::not_found;
    if (isThere) {
        const fs::path kept = findFreeNameBeside(file);
        // With two names it is never missing, but some file systems give it only one.
        if (link(file.c_str(), kept.c_str()) != 0 && std::rename(file.c_str(), kept.c_str()) != 0)
            return false;
        addFileNews("The former file is kept as:\n" + kept.string());
    }
    const std::lock_guard lock(keptFilesMutex);
    keptFiles.erase(file);
    return true;
}
