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
    for (const std::string& line : parseSeparatedString(ini.get("", "known"), '\n'))
        record.known.push_back(KnownFile::fromLine(line));
    std::erase_if(record.files, [&](const std::string& name) { return !isFileOfKind(name, package->kind); });
    return stripDir(path) == record.getName() + ".ini" ? std::optional(record) : std::nullopt;
}

bool PackageStore::save(const Record& record) const {
    std::string files;
    for (const std::string& name : record.files) files += name + ",";
    std::string known;
    for (const KnownFile& file : record.known) known += file.toLine() + "\n";
    IniFile ini;
    ini.setSection("", record.package.toKeys());
    ini.set("", "files", files);
    ini.set("", "vendor", record.vendor);
    ini.set("", "complete", record.isComplete ? "1" : "0");
    if (!known.empty()) ini.set("", "known", known);
    return makePath(stripFile(getRecordPath(record))) && ini.save(getRecordPath(record));
}

void PackageStore::recover() {
    std::vector<Record> records = records_;
    // Of two versions the new one still knows its files, and is taken back.
    std::ranges::stable_partition(records, [](const Record& record) { return record.known.empty(); });
    std::set<std::string> kept;
    for (Record& record : records) {
        const bool isKept = record.isComplete && kept.insert(record.package.id).second;
        if (isKept ? !conclude(record) : !takeBack(record))
            writeLog("Files of the package " + record.package.id + " are left over.\n");
    }
    std::vector<KnownFile> waiting;
    for (const Record& record : records_)
        waiting.insert(waiting.end(), record.known.begin(), record.known.end());
    forgetRemovalsOfOthers(locations_, waiting);
}

/// Deletes what is left of a package, unless its disk has become another one.
bool PackageStore::takeBack(Record record) {
    std::vector<std::string> files;
    for (std::size_t i = 0; i < record.files.size(); ++i) {
        const KnownFile unknown{getPath(record, record.files[i])};
        const bool isKnown = record.known.size() == record.files.size();
        const Owner owner = findOwner(locations_, isKnown ? record.known[i] : unknown);
        if (owner == Owner::MissingDisk) return false;
        if (owner == Owner::Us) files.push_back(record.files[i]);
    }
    record.files = std::move(files);
    if (!record.files.empty()) return removeRecord(record);
    forget(record);
    return true;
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
    if (locations_.isMissing(download.folder) || !know(record, download.folder) || !save(record))
        return Result::WriteError;
    records_.push_back(record);
    record.isComplete = true;
    if (!markDirty(record) || !moveFiles(record, download.folder) || !announce(record) || !save(record))
        return Result::WriteError;
    records_.back().isComplete = true;
    removeIncoming(record.package);
    return removeAllBut(record.package.id, record.number) && conclude(record) ? Result::Done
                                                                              : Result::WriteError;
}

/// Remembers the files, which lie at their places or still in the folder `from`.
bool PackageStore::know(Record& record, const std::string& from) const {
    const std::string mark = leaveMark(::getDataFolder(getFolder(record)));
    record.known.clear();
    for (const std::string& file : record.files) {
        const std::string place = getPath(record, file);
        record.known.push_back(KnownFile::describe(from.empty() ? place : from + file, place, mark));
    }
    return !mark.empty();
}

/// Nothing is left to do for its files.
bool PackageStore::conclude(Record record) {
    if (record.known.empty()) return true;
    const std::string mark = record.known.front().mark;
    record.known.clear();
    if (!save(record)) return false;
    *std::ranges::find(records_, record.number, &Record::number) = record;
    removeMark(mark);
    return true;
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
        return record.package.id != id || record.number == keptNumber || removeRecord(record);
    });
}

/// False, with all as it was, when the disk can't be written.
bool PackageStore::removeRecord(Record record) {
    if (!know(record, "")) return false;
    // With half of its files gone it must not count as installed. A full disk can't take that note.
    record.isComplete = false;
    if (save(record)) *std::ranges::find(records_, record.number, &Record::number) = record;

    if (!(record.package.kind == Kind::Chart ? removeChart(record) : removeFiles(record))) return false;
    forget(record);
    return true;
}

void PackageStore::forget(const Record& record) {
    std::remove(getRecordPath(record).c_str());
    if (!record.known.empty()) removeMark(record.known.front().mark);
    std::erase_if(records_, [&record](const Record& other) { return other.number == record.number; });
}

/// Its files are open, but without its descriptor no later start finds it, whatever becomes of the disk.
bool PackageStore::removeChart(const Record& record) const {
    const std::string folder = getFolder(record),
                      descriptor = locations_.getAbsolutePath("ChartData/") + record.getName() + ".sci";
    std::vector<std::string> paths{descriptor};
    runForAllFiles(
        folder, [&](const std::string& path) { paths.push_back(folder + stripDir(path)); }, false);
    paths.push_back(folder);
    paths.push_back(getRecentListPath());
    if (!removeAtNextStart(locations_, paths)) return false;
    std::remove(descriptor.c_str());
    return true;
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
