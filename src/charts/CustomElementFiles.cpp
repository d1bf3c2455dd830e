#include "charts/CustomElementFiles.h"

#include <filesystem>

#include "foundation/files/keptFiles.h"

namespace fs = std::filesystem;

std::string CustomElementFiles::getPath(int id) const { return folder_ + "e" + std::to_string(id) + ".ini"; }

bool CustomElementFiles::add(int id, const IniFile& content) const {
    const std::string path = getPath(id);
    std::error_code error;
    fs::create_directories(folder_, error);
    keepFile(path);
    return content.save(path);
}

bool CustomElementFiles::remove(int id, int lastId) const {
    std::error_code error;
    if (id == lastId)
        fs::remove(getPath(id), error);
    else
        fs::rename(getPath(lastId), getPath(id), error);
    return !error;
}
