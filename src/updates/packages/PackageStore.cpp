#include "updates/packages/PackageStore.h"

#include <algorithm>
#include <cstdio>
#include <filesystem>
#include <set>

#include "charts/backgrounds/VendorBackgrounds.h"
#include "charts/backgrounds/bgFile.h"
#include "charts/listFolder.h"
#include "foundation/files/Logger.h"
#include "foundation/files/files.h"
#include "foundation/text/strings.h"
#include "shell/system/DataLocations.h"
#include "shell/system/fileTree.h"
#include "shell/system/removalList.h"
#include "terrain/terrainFolder.h"
#include "updates/packages/fileNames.h"

using Kind = Package::Kind;

static constexpr int recordNumbers = 1000;

static const char* getDataFolder(Kind kind) {
    return kind == Kind::Chart ? "ChartData/" : kind == Kind::Terrain ? "Terrain/" : "Images/";
}

// The records

std::string PackageStore::Record::getName() const {
    return "p" + std::to_string(recordNumbers + number).substr(1);
}

PackageStore::PackageStore(const DataLocations& locations) : locations_(locations) {
    runForAllFiles(
        locations.getAbsolutePath("data/Packages"),
        [this](const std::string& path) {
            if (auto record = readRecord(path)) records_.push_back(std::move(*record));
        },
        false);
    std::ranges::sort(records_, {}, &Record::number);
}

std::string PackageStore::getRecordPath(const Record& record) const {
    return locations_.getAbsolutePath("data/Packages/" + record.getName() + ".ini");
}

std::optional<PackageStore::Record> PackageStore::readRecord(const std::string& path) const {
    const IniFile ini(path);
    const auto package = Package::fromKeys(ini.getSection(""));
    const int number = convertStringTo<int>(stripDir(path).substr(1));
    if (!package || number < 0 || number >= recordNumbers) return std::nullopt;
    Record record{number, *package, parseSeparatedString(ini.get("", "files"), ','), ini.get("", "vendor"),
                  ini.get("", "complete") == "1"};
    std::erase_if(record.files, [&](const std::string& name) { return !isFileOfKind(name, package->kind); });
    return stripDir(path) == record.getName() + ".ini" ? std::optional(record) : std::nullopt;
}

bool PackageStore::save(const Record& record) const {
    std::string files;
    for (const std::string& name : record.files) files += name + ",";
    IniFile ini;
    ini.setSection("", record.package.toKeys());
    ini.set("", "files", files);
    ini.set("", "vendor", record.vendor);
    ini.set("", "complete", record.isComplete ? "1" : "0");
    return makePath(stripFile(getRecordPath(record))) && ini.save(getRecordPath(record));
}

void PackageStore::recover() {
    std::set<std::string> kept;
    for (const Record& record : std::vector(records_))
        if ((!record.isComplete || !kept.insert(record.package.id).second) && !removeRecord(record.number))
            writeLog("Files of the package " + record.package.id + " are left over.\n");
}

void PackageStore::removeIncomingBut(const std::vector<Package>& expected) const {
    for (const Kind kind : {Kind::Chart, Kind::Terrain, Kind::Image}) {
        const std::string folder = locations_.getAbsolutePath(getDataFolder(kind)) + "incoming/";
        std::error_code error;
        std::vector<std::filesystem::path> leftOver;
        for (const auto& entry : std::filesystem::directory_iterator(folder, error))
            if (std::ranges::count(expected, entry.path().filename().string(), &Package::id) == 0)
                leftOver.push_back(entry.path());
        for (const std::filesystem::path& path : leftOver) std::filesystem::remove_all(path, error);
    }
}

std::vector<Package> PackageStore::getInstalled() const {
    std::vector<Package> packages;
    for (const Record& record : records_)
        if (record.isComplete && std::ranges::count(packages, record.package.id, &Package::id) == 0)
            packages.push_back(record.package);
    return packages;
}

bool PackageStore::isMissing(const std::string& id) const {
    const auto record = std::ranges::find_if(
        records_, [&id](const Record& each) { return each.isComplete && each.package.id == id; });
    return record != records_.end() && !std::ranges::all_of(record->files, [&](const std::string& file) {
               std::error_code error;
               return std::filesystem::exists(getPath(*record, file), error);
           });
}

// Where files lie

std::string PackageStore::getIncomingFolder(const Package& package) const {
    return locations_.getAbsolutePath(getDataFolder(package.kind)) + "incoming/" + package.id + "/";
}

std::string PackageStore::getFolder(const Record& record) const {
    const std::string data = locations_.getAbsolutePath(getDataFolder(record.package.kind));
    if (record.package.kind == Kind::Chart) return data + record.getName() + "/";
    if (record.package.kind == Kind::Image) return data + record.vendor + "_Backgrounds/";
    return record.package.kind == Kind::Tiles ? data + "tiles/" : data;
}

std::string PackageStore::getPath(const Record& record, const std::string& file) const {
    return getFolder(record) +
           (record.package.kind == Kind::Tiles ? getTileSubpath(*parseTileName(file)) : file);
}

std::string PackageStore::getRasterIndexPath(const Record& record, IArea::BgType type) const {
    return locations_.getAbsolutePath("Images/") + record.vendor + "_" + getBgTypeWord(type) + ".bg";
}

// Installing

PackageStore::Result PackageStore::install(const Download& download) {
    const auto number = findFreeNumber();
    if (!number) return Result::TooManyCharts;
    // An update belongs to the vendor of what it replaces, whichever is in use now.
    const auto former = std::ranges::find(records_, download.package.id,
                                          [](const Record& record) { return record.package.id; });
    const std::string vendor =
        former != records_.end()
            ? former->vendor
            : IniFile(locations_.getAbsolutePath("data/data.ini")).get("", "Vendor", "Aurilon");
    Record record{*number, download.package, {}, vendor, false};
    for (const PackageFile& file : download.files) record.files.push_back(file.name);
    if (const Result result = checkRoomFor(record); result != Result::Done) return result;

    // The record comes first, so that an installation that is cut off can be taken back.
    if (!save(record)) return Result::WriteError;
    records_.push_back(record);
    record.isComplete = true;
    if (!markDirty(record) || !moveFiles(record, download.folder) || !announce(record) || !save(record))
        return Result::WriteError;
    records_.back().isComplete = true;
    std::error_code error;
    std::filesystem::remove_all(download.folder, error);
    return removeAllBut(record.package.id, record.number) ? Result::Done : Result::WriteError;
}

std::optional<int> PackageStore::findFreeNumber() const {
    for (Record candidate{}; candidate.number < recordNumbers; ++candidate.number) {
        const std::string chart = locations_.getAbsolutePath("ChartData/") + candidate.getName();
        std::error_code error;
        const bool isTaken = std::ranges::count(records_, candidate.number, &Record::number) > 0 ||
                             std::filesystem::exists(chart, error) || fileExist(chart + ".sci") ||
                             !findRemovals(locations_, chart).empty();
        if (!isTaken) return candidate.number;
    }
    return std::nullopt;
}

PackageStore::Result PackageStore::checkRoomFor(const Record& record) const {
    if (record.package.kind == Kind::Chart) {
        constexpr int mostCharts = 256;
        const auto isOtherChart = [&](const Record& other) {
            return other.package.kind == Kind::Chart && other.package.id != record.package.id;
        };
        if (std::ranges::count_if(records_, isOtherChart) >= mostCharts) return Result::TooManyCharts;
    }
    if (record.package.kind == Kind::Image) {  // the coarser levels would mix two kinds
        std::set<IArea::BgType> types;
        for (const std::string& file : record.files) types.insert(parseRasterChartName(file)->type);
        for (const IArea::BgType type : {IArea::VFR, IArea::IFR_LOW, IArea::IFR_HIGH})
            if (fileExist(getRasterIndexPath(record, type))) types.insert(type);
        if (types.size() > 1) return Result::SecondChartKind;
    }
    return Result::Done;
}

/// So that coarser levels are computed anew, at the latest at the next start.
bool PackageStore::markDirty(const Record& record) const {
    if (!makePath(getFolder(record))) return false;
    if (record.package.kind == Kind::Terrain) return setTerrainDirty(getFolder(record), true);
    IniFile marker;
    marker.set("", "dirty", "1");
    return record.package.kind != Kind::Image || marker.save(getFolder(record) + "dirty.ini");
}

bool PackageStore::moveFiles(const Record& record, const std::string& from) const {
    return std::ranges::all_of(record.files, [&](const std::string& file) {
        const std::string path = getPath(record, file);
        return makePath(stripFile(path)) && std::rename((from + file).c_str(), path.c_str()) == 0;
    });
}

static bool isLastChart(const std::string& folder, const std::string& descriptorPath) {
    std::vector<std::string> paths = listFolder(folder);
    std::erase_if(paths, [](const std::string& path) { return !path.ends_with(".sci"); });
    return !paths.empty() && stripDir(paths.back()) == stripDir(descriptorPath);
}

/// Of elements by their ids. With a chart that comes or goes, those of all charts after it change.
std::string PackageStore::getRecentListPath() const { return locations_.getAbsolutePath("data/recent"); }

/// Writes the file by which the chart database finds the others.
bool PackageStore::announce(const Record& record) const {
    if (record.package.kind == Kind::Chart) {
        IniFile descriptor;
        descriptor.setSection("", {{"Vendor", record.vendor},
                                   {"AreaName", record.package.name},
                                   {"ChartVersion", record.package.version},
                                   {"Location", record.getName() + "/"}});
        const std::string folder = locations_.getAbsolutePath("ChartData/"),
                          path = folder + record.getName() + ".sci";
        return descriptor.save(path) &&
               (isLastChart(folder, path) || removeAtNextStart(locations_, {getRecentListPath()}));
    }
    if (record.package.kind != Kind::Image) return true;
    std::vector<int> areas;
    for (const std::string& file : record.files) areas.push_back(parseRasterChartName(file)->area);
    const IArea::BgType type = parseRasterChartName(record.files.front())->type;
    return mergeBgFile(getRasterIndexPath(record, type), record.vendor, type, false, areas);
}

// Removing

PackageStore::Result PackageStore::remove(const std::string& id) {
    return removeAllBut(id, -1) ? Result::Done : Result::WriteError;
}

bool PackageStore::removeAllBut(const std::string& id, int keptNumber) {
    return std::ranges::all_of(std::vector(records_), [&](const Record& record) {
        return record.package.id != id || record.number == keptNumber || removeRecord(record.number);
    });
}

bool PackageStore::removeRecord(int number) {
    const auto record = std::ranges::find(records_, number, &Record::number);
    // With half of its files gone it must not count as installed. A full disk can't take that note.
    Record going = *record;
    going.isComplete = false;
    if (save(going)) *record = going;

    if (!(going.package.kind == Kind::Chart ? removeChart(going) : removeFiles(going))) return false;
    std::remove(getRecordPath(going).c_str());
    records_.erase(record);
    return true;
}

bool PackageStore::removeChart(const Record& record) const {
    const std::string folder = getFolder(record);
    std::vector<std::string> paths{locations_.getAbsolutePath("ChartData/") + record.getName() + ".sci"};
    runForAllFiles(
        folder, [&](const std::string& path) { paths.push_back(folder + stripDir(path)); }, false);
    paths.push_back(folder);
    paths.push_back(getRecentListPath());
    return removeAtNextStart(locations_, paths);
}

/// Neighbouring packages may share files.
bool PackageStore::removeFiles(const Record& record) const {
    std::set<std::string> others;
    for (const Record& other : records_)
        if (other.number != record.number && other.package.kind == record.package.kind)
            for (const std::string& file : other.files) others.insert(getPath(other, file));
    std::vector<std::string> files = record.files;
    std::erase_if(files, [&](const std::string& file) { return others.contains(getPath(record, file)); });
    if (files.empty()) return true;

    // A full disk takes no marker before something is deleted.
    const bool isMarked = markDirty(record);
    for (const std::string& file : files) std::remove(getPath(record, file).c_str());
    return (isMarked || markDirty(record)) &&
           (record.package.kind != Kind::Image || forgetRasterCharts(record, files));
}

bool PackageStore::forgetRasterCharts(const Record& record, const std::vector<std::string>& files) const {
    const IArea::BgType type = parseRasterChartName(files.front())->type;
    const std::string index = getRasterIndexPath(record, type),
                      images = locations_.getAbsolutePath("Images/");
    std::set<int> gone;
    for (const std::string& file : files) gone.insert(parseRasterChartName(file)->area);
    std::vector<int> areas = parseBgFile(index).areas;
    std::erase_if(areas, [&gone](int area) { return gone.contains(area); });
    if (!areas.empty()) return writeBgFile(index, record.vendor, type, false, areas);
    VendorBackgrounds(images + record.vendor + "Common.bg", images).deleteFromStorage();
    std::remove(index.c_str());
    return true;
}
