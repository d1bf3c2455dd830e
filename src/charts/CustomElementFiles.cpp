#include "charts/CustomElementFiles.h"

#include <filesystem>

namespace fs = std::filesystem;

static std::string findUnusedName(const std::string& stem) {
    std::error_code ignored;
    for (int i = 1;; ++i)
        if (std::string name = stem + std::to_string(i); !fs::exists(name, ignored)) return name;
}

std::string CustomElementFiles::getPath(int id) const { return folder_ + "e" + std::to_string(id) + ".ini"; }

bool CustomElementFiles::add(int id, const IniFile& content) const {
    const std::string path = getPath(id);
    std::error_code error;
    fs::create_directories(folder_, error);
    if (!fs::exists(path, error)) return content.save(path);

    const std::string kept = findUnusedName(path + ".old");
    fs::rename(path, kept, error);
    if (error) return false;
    if (content.save(path)) return true;
    fs::rename(kept, path, error);
    return false;
}

bool CustomElementFiles::remove(int id, int lastId) const {
    std::error_code error;
    if (id == lastId)
        fs::remove(getPath(id), error);
    else
        fs::rename(getPath(lastId), getPath(id), error);
    return !error;
}
