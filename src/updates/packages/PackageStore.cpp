#include "updates/packages/PackageStore.h"

#include <unistd.h>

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
#include "shell/system/DiskUse.h"
#include "shell/system/KnownFile.h"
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
    Record record{number,
                  *package,
                  parseSeparatedString(ini.get("", "files"), ','),
                  ini.get("", "vendor"),
                  ini.get("", "complete") == "1",
                  ini.get("", "listed") == "1"};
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
    ini.set("", "listed", record.isListed ? "1" : "0");
    return makePath(stripFile(getRecordPath(record))) && ini.save(getRecordPath(record));
}

bool PackageStore::update(const Record& record) {
    if (!save(record)) return false;
    *std::ranges::find(records_, record.number, &Record::number) = record;
    return true;
}

void PackageStore::recover() {
    std::set<std::string> kept;
    for (Record& record : std::vector(records_)) {
        const bool isKept = record.isComplete && kept.insert(record.package.id).second;
        const bool wasListed = record.isListed;
        if (isKept && areFilesThere(record) && list(record) && !wasListed) (void)update(record);
        if (!isKept && !removeRecord(record, true))
            writeLog("Files of the package " + record.package.id + " are left over.\n");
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
    return record != records_.end() && !areFilesThere(*record);
}

bool PackageStore::areFilesThere(const Record& record) const {
    return isAtHand(record) && std::ranges::all_of(record.files, [&](const std::string& file) {
               std::error_code error;
               return std::filesystem::exists(getPath(record, file), error);
           });
}

/// Whether the disk with its files is there, and not another one at the same place.
bool PackageStore::isAtHand(const Record& record) const {
    const DiskUse use(locations_, getFolder(record));
    const auto isOurs = [&](const std::string& file) {
        return use.ours.contains(getListedName(record, file));
    };
    const auto exists = [&](const std::string& file) { return fileExist(getPath(record, file)); };
    if (record.isListed) {
        if (std::ranges::all_of(record.files, isOurs)) return true;
        // The user may have copied the files to another disk by hand, which nobody else uses.
        const bool isCopy =
            record.isComplete && use.others.empty() && std::ranges::all_of(record.files, exists);
        if (!isCopy) return false;
    }
    if (!record.isComplete) return findOwner(locations_, {getFolder(record)}) == Owner::Us;
    std::error_code error;
    if (!std::filesystem::is_directory(::getDataFolder(getFolder(record)), error)) return false;
    const IniFile descriptor(record.package.kind == Kind::Chart ? getDescriptorPath(record) : "");
    return descriptor.get("", "AreaName", record.package.name) == record.package.name &&
           descriptor.get("", "ChartVersion", record.package.version) == record.package.version;
}

// Where files lie

std::string PackageStore::getIncomingFolder(const Package& package) const {
    return locations_.getAbsolutePath(getDataFolder(package.kind)) + "incoming/" + package.id + "/";
}

/// Of a download that nobody waits for.
void PackageStore::removeIncoming(const Package& package) const {
    std::error_code error;
    const std::string folder = getIncomingFolder(package);
    if (!locations_.isMissing(folder)) std::filesystem::remove_all(folder, error);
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

std::string PackageStore::getListedName(const Record& record, const std::string& file) const {
    const std::string path = getPath(record, file);
    return path.substr(::getDataFolder(path).size());
}

/// Of a chart.
std::string PackageStore::getDescriptorPath(const Record& record) const {
    return locations_.getAbsolutePath("ChartData/") + record.getName() + ".sci";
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
    Record record{*number, download.package, {}, vendor, false, false};
    for (const PackageFile& file : download.files) record.files.push_back(file.name);
    if (const Result result = checkRoomFor(record); result != Result::Done) return result;

    // The record comes first, so that an installation that is cut off can be taken back.
    if (locations_.isMissing(download.folder) || !list(record) || !save(record)) return Result::WriteError;
    records_.push_back(record);
    record.isComplete = true;
    if (!markDirty(record) || !moveFiles(record, download.folder) || !announce(record) || !save(record))
        return Result::WriteError;
    records_.back().isComplete = true;
    removeIncoming(record.package);
    return removeAllBut(record.package.id, record.number) ? Result::Done : Result::WriteError;
}

/// Tells all who use the data folder whose the files are.
bool PackageStore::list(Record& record) const {
    DiskUse use(locations_, getFolder(record));
    bool isNew = false;
    for (const std::string& file : record.files) isNew |= use.ours.insert(getListedName(record, file)).second;
    return record.isListed = !isNew || use.save();
}

std::optional<int> PackageStore::findFreeNumber() const {
    for (Record candidate{}; candidate.number < recordNumbers; ++candidate.number) {
        const std::string chart = locations_.getAbsolutePath("ChartData/") + candidate.getName();
        std::error_code error;
        const bool isTaken = std::ranges::count(records_, candidate.number, &Record::number) > 0 ||
                             std::filesystem::exists(chart, error) || fileExist(chart + ".sci");
        if (!isTaken) return candidate.number;
    }
    return std::nullopt;
}

PackageStore::Result PackageStore::checkRoomFor(const Record& record) const {
    if (record.package.kind == Kind::Chart) {
        constexpr int mostCharts = 256;
        const auto isOtherChart = [&](const Record& other) {
            return other.isComplete && other.package.kind == Kind::Chart &&
                   other.package.id != record.package.id;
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
        const std::string folder = locations_.getAbsolutePath("ChartData/"), path = getDescriptorPath(record);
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
        return record.package.id != id || record.number == keptNumber || removeRecord(record, false);
    });
}

/// False when the disk can't be written. What can't go yet goes at the first start that finds its disk: the
/// files of a chart are open until then.
bool PackageStore::removeRecord(Record record, bool isStart) {
    const bool isHere = isAtHand(record), isChart = record.package.kind == Kind::Chart;
    if (isHere && access(::getDataFolder(getFolder(record)).c_str(), W_OK) != 0) return false;
    const std::string descriptor = getDescriptorPath(record);
    const bool isAnnounced = isHere && isChart && fileExist(descriptor);
    if (isAnnounced && !removeAtNextStart(locations_, {getRecentListPath()})) return false;
    if (isHere) (void)list(record);
    if (record.isComplete) {
        // With half of its files gone it must not count as installed. A full disk can't take that note.
        record.isComplete = false;
        if (!update(record) && (isChart || !isHere)) return false;
    }
    if (isAnnounced) std::remove(descriptor.c_str());
    if (!isHere || (isChart && !isStart)) return true;

    // Neighbouring packages may share files, and so may several devices.
    DiskUse use(locations_, getFolder(record));
    std::set<std::string> needed;
    for (const Record& other : records_)
        if (other.isComplete && other.number != record.number && other.package.kind == record.package.kind)
            for (const std::string& file : other.files) needed.insert(getListedName(other, file));
    std::erase_if(record.files, [&](const std::string& file) {
        const std::string name = getListedName(record, file);
        if (needed.contains(name)) return true;
        use.ours.erase(name);
        return use.others.contains(name);
    });

    if (!(record.package.kind == Kind::Chart ? removeChart(record) : removeFiles(record))) return false;
    std::remove(getRecordPath(record).c_str());
    std::erase_if(records_, [&record](const Record& other) { return other.number == record.number; });
    if (!use.save()) writeLog("Can't note the use of " + getFolder(record) + "\n");
    return true;
}

bool PackageStore::removeChart(const Record& record) const {
    std::error_code error;
    std::filesystem::remove_all(getFolder(record), error);
    return !error;
}

bool PackageStore::removeFiles(const Record& record) const {
    if (record.files.empty()) return true;

    // A full disk takes no marker before something is deleted.
    const bool isMarked = markDirty(record);
    for (const std::string& file : record.files) std::remove(getPath(record, file).c_str());
    return (isMarked || markDirty(record)) &&
           (record.package.kind != Kind::Image || forgetRasterCharts(record));
}

bool PackageStore::forgetRasterCharts(const Record& record) const {
    const IArea::BgType type = parseRasterChartName(record.files.front())->type;
    const std::string index = getRasterIndexPath(record, type),
                      images = locations_.getAbsolutePath("Images/");
    std::set<int> gone;
    for (const std::string& file : record.files) gone.insert(parseRasterChartName(file)->area);
    std::vector<int> areas = parseBgFile(index).areas;
    std::erase_if(areas, [&gone](int area) { return gone.contains(area); });
    if (!areas.empty()) return writeBgFile(index, record.vendor, type, false, areas);
    VendorBackgrounds(images + record.vendor + "Common.bg", images).deleteFromStorage();
    std::remove(index.c_str());
    return true;
}
