#include "updates/packages/PackageRecords.h"

#include <algorithm>
#include <cstdio>
#include <filesystem>

#include "foundation/files/files.h"
#include "foundation/text/strings.h"
#include "shell/system/fileTree.h"
#include "updates/packages/fileNames.h"
#include "updates/packages/installedFiles.h"

namespace fs = std::filesystem;

using enum PackageRecord::State;

static constexpr PackageRecord::State allStates[] = {Waiting, Coming, There, Aside, Going};
static constexpr const char* stateWords[] = {".waiting", ".coming", ".there", ".aside", ".going"};
static constexpr const char* chartStateWords[] = {".waiting", ".coming", ".sci", ".aside", ".going"};

PackageRecords::PackageRecords(std::string folder, Package::Kind kind)
    : folder_(std::move(folder)), areCharts_(kind == Package::Kind::Chart) {
    std::error_code error;
    for (const std::string& path : listEntries(areCharts_ ? folder_ : folder_ + "packages", error))
        read(path);
    if (error && error != std::errc::no_such_file_or_directory) areAllRead_ = false;
}

std::string PackageRecords::getPath(const PackageRecord& record) const {
    const int state = static_cast<int>(record.state);
    return folder_ + (areCharts_ ? "" : "packages/") + record.name +
           (areCharts_ ? chartStateWords : stateWords)[state];
}

/// A damaged record counts as none.
void PackageRecords::read(const std::string& path) {
    PackageRecord record{.name = fs::path(path).stem()};
    for (const auto state : allStates) {
        record.state = state;
        if (getPath(record) == path) break;
    }
    if (getPath(record) != path) return;

    constexpr std::size_t longest = 64 << 20;
    const auto text = readFile(path, longest);
    if (!text) areAllRead_ = false;
    IniFile ini;
    ini.setFromString(text.value_or(""));
    record.vendor = ini.get("", "Vendor");
    if (areCharts_) record.chartFolder = appendMissingPathDelimeter(ini.get("", "Location"));
    record.isInSecondFolder = ini.isAvailable("package", "inSecondFolder");
    if (const auto package = Package::fromKeys(ini.getSection("package"))) {
        record.package = *package;
        record.files = parseSeparatedString(ini.get("package", "files"), ',');
    } else if (areCharts_ && ini.isAvailable("", "AreaName")) {
        record.package = {stripDir(path), Package::Kind::Chart, ini.get("", "AreaName"),
                          ini.get("", "ChartVersion")};
        record.files = {"Elements.dat", "ElementOffsets.dat", "Names.dat", "AreaLeafes.dat"};
    } else {
        return;
    }
    std::erase_if(record.files, [&](const std::string& file) {
        return !isFileOfKind(file, record.package.kind) || !isInside(getSubpath(record, file));
    });
    if (!record.files.empty()) records_.push_back(std::move(record));
}

/// Also by a record that can't be read.
bool PackageRecords::isTaken(const std::string& name) const {
    std::vector<std::string> paths{folder_ + name};
    for (const auto state : allStates) paths.push_back(getPath({.state = state, .name = name}));
    return std::ranges::any_of(paths, [](const std::string& path) {
        std::error_code error;
        return fs::exists(path, error) || error;
    });
}

PackageRecord* PackageRecords::add(PackageRecord record) {
    constexpr int most = 1000;
    for (int i = most; i < 2 * most; ++i) {
        record.name = "p" + std::to_string(i).substr(1);
        if (isTaken(record.name)) continue;
        if (areCharts_) record.chartFolder = record.name + "/";
        return save(record) ? &records_.emplace_back(std::move(record)) : nullptr;
    }
    return nullptr;
}

bool PackageRecords::save(const PackageRecord& record) const {
    std::string files;
    for (const std::string& name : record.files) files += name + ",";
    IniFile ini;
    ini.set("", "Vendor", record.vendor);
    if (areCharts_) {
        ini.set("", "AreaName", record.package.name);
        ini.set("", "ChartVersion", record.package.version);
        ini.set("", "Location", record.chartFolder);
    }
    ini.setSection("package", record.package.toKeys());
    ini.set("package", "files", files);
    if (record.isInSecondFolder) ini.set("package", "inSecondFolder", "1");
    const std::string path = getPath(record);
    return makePath(stripFile(path)) && ini.save(path);
}

bool PackageRecords::setState(PackageRecord& record, PackageRecord::State state) {
    PackageRecord next{.state = state, .name = record.name};
    if (std::rename(getPath(record).c_str(), getPath(next).c_str()) != 0) return false;
    record.state = state;
    return flushDisk(folder_);
}

bool PackageRecords::retire(PackageRecord& record, std::vector<std::string> files) {
    if (files == record.files) return setState(record, Going);
    PackageRecord next = record;
    next.state = Going;
    next.files = std::move(files);
    // Should the program end between these two, the former record still needs the files.
    if (!next.files.empty() && !save(next)) return false;
    if (std::remove(getPath(record).c_str()) != 0) return false;
    record = std::move(next);
    return flushDisk(folder_);
}

void PackageRecords::remove(const PackageRecord& record) {
    std::remove(getPath(record).c_str());
    std::erase_if(records_, [&record](const PackageRecord& other) { return &other == &record; });
}
