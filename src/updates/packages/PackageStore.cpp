#include "updates/packages/PackageStore.h"

#include <unistd.h>

#include <algorithm>
#include <cerrno>
#include <cstdio>
#include <filesystem>
#include <map>
#include <unordered_set>

#include "charts/backgrounds/bgFile.h"
#include "foundation/files/Logger.h"
#include "foundation/files/disk.h"
#include "foundation/files/files.h"
#include "foundation/text/strings.h"
#include "shell/system/DataLocations.h"
#include "shell/system/fileTree.h"
#include "updates/packages/fileNames.h"
#include "updates/packages/installedFiles.h"

using Kind = Package::Kind;
using enum PackageRecord::State;

namespace fs = std::filesystem;

/// One for each folder, whose records tell of all kinds in it.
static const std::vector<Kind> kindsOfFolders = [] {
    std::vector<Kind> kinds;
    for (int i = 0; i < static_cast<int>(Kind::count); ++i)
        if (const Kind kind{i}; std::ranges::count(kinds, getKindFolder(kind), getKindFolder) == 0)
            kinds.push_back(kind);
    return kinds;
}();

PackageRecords PackageStore::readRecords(Kind kind) const {
    return PackageRecords(locations_.getAbsolutePath(getKindFolder(kind)), kind);
}

void PackageStore::recover() const {
    for (const Kind kind : kindsOfFolders) {
        PackageRecords records = readRecords(kind);
        for (PackageRecord& record : records.getAll())
            if ((record.state == Waiting || record.state == Coming) && !complete(record, records))
                writeLog("The package " + record.package.id + " could not be completed.\n");
        retireDoubles(records);
        chooseVersions(records);
        removeRetired(records, true);
    }
}

static bool hasIncomingFiles(const PackageRecord& record) {
    return record.state == Waiting || record.state == Coming;
}

std::vector<PackageStore::Installed> PackageStore::getInstalled() const {
    std::vector<Installed> packages;
    for (const Kind kind : kindsOfFolders) {
        PackageRecords records = readRecords(kind);
        // Simple disks search a whole folder for each file, so each folder is listed once.
        std::map<std::string, std::unordered_set<std::string>> folders;
        const auto isThere = [&folders](const std::string& path) {
            const auto [folder, isNew] = folders.try_emplace(stripFile(path));
            std::error_code error;
            if (isNew)
                for (std::string& entry : listEntries(folder->first, error))
                    folder->second.insert(std::move(entry));
            return folder->second.contains(path);
        };
        records.getAll().sort([](const PackageRecord& one, const PackageRecord& other) {
            return one.state < other.state;  // what waits will replace what is there
        });
        for (const PackageRecord& record : records.getAll()) {
            if (record.state == Going || std::ranges::count(packages, record.package.id, &Package::id) > 0)
                continue;
            const bool isWhole = std::ranges::all_of(record.files, [&](const std::string& file) {
                return (record.state != Waiting && isThere(records.getFolder() + getSubpath(record, file))) ||
                       (record.state != There && isThere(getIncomingFolder(record) + file));
            });
            packages.push_back(
                {record.package, isWhole || record.package.isByHand(), hasIncomingFiles(record)});
        }
    }
    std::ranges::sort(packages, {}, &Package::name);
    return packages;
}

std::string PackageStore::getIncomingFolder(const PackageRecord& record) const {
    return locations_.getAbsolutePath(getKindFolder(record.package.kind)) +
           getIncomingSubpath(record.package, record.isInSecondFolder);
}

std::string PackageStore::getIncomingFolder(const Package& package) const {
    PackageRecords records = readRecords(package.kind);
    std::string unused;
    for (const bool isSecond : {false, true}) {
        const std::string folder = records.getFolder() + getIncomingSubpath(package, isSecond);
        const auto waitsThere = [&](const PackageRecord& record) {
            return hasIncomingFiles(record) && getIncomingFolder(record) == folder;
        };
        const bool isUsed =
            std::ranges::any_of(records.getAll(), waitsThere) || (!records.areAllRead() && isThere(folder));
        if (!isUsed && (unused.empty() || isThere(folder))) unused = folder;  // to go on with what is there
    }
    return unused;
}

bool PackageStore::hasIncoming(const Package& package) const { return isThere(getIncomingFolder(package)); }

bool PackageStore::removeIncoming(const Package& package) const {
    std::error_code error;
    const std::string folder = getIncomingFolder(package);
    fs::remove_all(folder, error);
    return !error && readRecords(package.kind).areAllRead() &&
           fs::is_directory(locations_.getAbsolutePath(getKindFolder(package.kind)), error);
}

// Installing

/// A chart comes into a folder of its own. The files of these kinds lie among others that are in use.
static bool waitsForNextStart(const Package& package) {
    return package.kind == Kind::Terrain || package.kind == Kind::Image;
}

static bool isVersionOf(const PackageRecord& other, const PackageRecord& record) {
    const bool hasSameName = other.vendor == record.vendor && other.package.name == record.package.name;
    return other.package.id == record.package.id || (other.package.isByHand() && hasSameName);
}

PackageStore::Result PackageStore::install(const Download& download) const {
    PackageRecords records = readRecords(download.package.kind);
    PackageRecord record{download.package, locations_.readSettings().get("", "Vendor", "Aurilon")};
    for (const PackageRecord& other : records.getAll())  // whichever vendor is in use now
        if (other.state == There && other.package.id == record.package.id) record.vendor = other.vendor;
    record.package.bytes = 0;  // a catalogue's figure may be rounded
    for (const PackageFile& file : download.files) {
        record.files.push_back(file.name);
        record.package.bytes += file.bytes;
    }
    if (const Result result = checkRoomFor(record, records); result != Result::Done) return result;

    record.isInSecondFolder = download.folder.ends_with(getIncomingSubpath(record.package, true));
    record.state = waitsForNextStart(record.package) ? Waiting : Coming;
    // A power cut may leave files without a record, but no record without its files.
    PackageRecord* const added = flushDisk(records.getFolder()) ? records.add(std::move(record)) : nullptr;
    const bool isDone =
        added && records.areAllRead() &&
        (added->state == Waiting ? replaceWaiting(*added, records) : complete(*added, records));
    removeRetired(records, false);
    return isDone ? Result::Done : Result::WriteError;
}

/// An earlier version that waits, too, goes only now that this one is whole. Were the program to end before,
/// the next start would take either.
bool PackageStore::replaceWaiting(const PackageRecord& record, PackageRecords& records) const {
    return std::ranges::all_of(records.getAll(), [&](PackageRecord& other) {
        const bool isReplaced =
            &other != &record && other.package.id == record.package.id && hasIncomingFiles(other);
        return !isReplaced || retire(other, records);
    });
}

/// Those that the vendor's raster charts will have after the next start.
static std::set<IArea::BgType> findRasterTypes(const std::string& vendor, PackageRecords& records) {
    std::set<IArea::BgType> types;
    std::set<std::pair<IArea::BgType, int>> going;
    for (const PackageRecord& record : records.getAll()) {
        if (record.package.kind != Kind::Image || record.vendor != vendor) continue;
        for (const std::string& file : record.files) {
            const auto [type, area] = *parseRasterChartName(file);
            if (record.state == Going)
                going.emplace(type, area);
            else
                types.insert(type);
        }
    }
    for (const IArea::BgType type : {IArea::VFR, IArea::IFR_LOW, IArea::IFR_HIGH})  // some came by hand
        for (const int area : parseBgFile(getRasterIndexPath(records.getFolder(), vendor, type)).areas)
            if (!going.contains({type, area})) types.insert(type);
    return types;
}

PackageStore::Result PackageStore::checkRoomFor(const PackageRecord& record, PackageRecords& records) const {
    constexpr int mostCharts = 256;
    const auto isOtherChart = [&](const PackageRecord& other) {
        return other.state == There && other.package.kind == Kind::Chart && !isVersionOf(other, record);
    };
    if (record.package.kind == Kind::Chart &&
        std::ranges::count_if(records.getAll(), isOtherChart) >= mostCharts)
        return Result::TooManyCharts;
    if (record.package.kind == Kind::Image) {  // the coarser levels would mix two kinds
        std::set<IArea::BgType> types = findRasterTypes(record.vendor, records);
        for (const std::string& file : record.files) types.insert(parseRasterChartName(file)->type);
        if (types.size() > 1) return Result::SecondChartKind;
    }
    return Result::Done;
}

/// Goes on wherever an earlier attempt was cut off. False when the disk can't be written, or when files that
/// were to come are lost: then the package goes.
bool PackageStore::complete(PackageRecord& record, PackageRecords& records) const {
    if (!records.areAllRead()) return false;  // one of them may be the version that it replaces
    const std::string& folder = records.getFolder();
    const std::string incoming = getIncomingFolder(record);
    if (record.state == Waiting) {
        for (const std::string& file : record.files) {
            if (access((incoming + file).c_str(), F_OK) == 0) continue;
            if (errno == ENOENT) (void)retire(record, records);
            return false;
        }
        // From here on, a file that is missing there has been moved.
        if (!records.setState(record, Coming)) return false;
    }
    std::string subfolder;
    for (const std::string& file : record.files) {
        const std::string path = folder + getSubpath(record, file);
        if (stripFile(path) != subfolder) {
            subfolder = stripFile(path);
            if (!makePath(subfolder) || !markDirty(record, folder)) return false;
        }
        if (std::rename((incoming + file).c_str(), path.c_str()) == 0) continue;
        const bool isMoved = errno == ENOENT && access(path.c_str(), F_OK) == 0;
        if (!isMoved && errno == ENOENT) (void)retire(record, records);
        if (!isMoved) return false;
    }
    if (!announceFiles(record, folder) || !flushDisk(folder)) return false;
    std::error_code error;
    fs::remove_all(incoming, error);
    for (PackageRecord& other : records.getAll())
        if (&other != &record && isVersionOf(other, record) && !retire(other, records)) return false;
    return records.setState(record, There);
}

// Removing

PackageStore::Result PackageStore::remove(const Package& package) const {
    PackageRecords records = readRecords(package.kind);
    for (PackageRecord& record : records.getAll())
        if (record.package.id == package.id && !retire(record, records)) return Result::WriteError;
    removeRetired(records, false);
    return Result::Done;
}

/// From now on the package is going. False when the disk can't be written.
bool PackageStore::retire(PackageRecord& record, PackageRecords& records) const {
    if (record.state == Going) return true;
    const bool isChart = record.package.kind == Kind::Chart;
    // In a folder that packages share, a file that hasn't been moved there yet is somebody else's.
    std::vector<std::string> moved = record.files;
    if (record.state == Waiting) moved.clear();
    const std::string incoming = hasIncomingFiles(record) ? getIncomingFolder(record) : "";
    if (record.state == Coming && !isChart)
        std::erase_if(moved, [&](const std::string& file) { return fileExist(incoming + file); });
    if (!records.retire(record, std::move(moved))) return false;
    std::error_code error;
    fs::remove_all(incoming, error);
    return true;
}

static bool isOtherRecordOfFolder(const PackageRecord& other, const PackageRecord& record) {
    return other.chartFolder == record.chartFolder && other.chartFolder == other.name + "/";
}

static bool isChartAtItsPlace(const PackageRecord& record) {
    return record.package.kind == Kind::Chart && (record.state == There || record.state == Aside);
}

/// Every chart that has a record counts. So it would count twice when a sync program has left a copy of its
/// record. Those of other kinds share places.
void PackageStore::retireDoubles(PackageRecords& records) const {
    if (!records.areAllRead()) return;
    for (PackageRecord& record : records.getAll()) {
        const auto replaces = [&record](const PackageRecord& other) {
            return &other != &record && other.state == There && isOtherRecordOfFolder(other, record);
        };
        if (!isChartAtItsPlace(record) || std::ranges::none_of(records.getAll(), replaces)) continue;
        (void)records.retire(record, {});  // the files are the other one's
    }
}

/// What was copied onto a full disk has all its files, but some are cut short.
static bool isWhole(const PackageRecord& record, const std::string& folder) {
    std::uint64_t bytes = 0;
    std::error_code error;
    for (const std::string& file : record.files)
        if (!error) bytes += fs::file_size(folder + getSubpath(record, file), error);
    return !error && bytes == record.package.bytes;
}

static bool isNewer(const PackageRecord& one, const PackageRecord& other) {
    const int order = compareVersions(one.package.version, other.package.version);
    return order > 0 || (order == 0 && one.name < other.name);
}

/// A backup or another computer may have brought another version, which has a folder of its own. Only the
/// newest whole one counts, and older ones go. A newer one that isn't whole stays aside: the rest of it may
/// still be copied.
void PackageStore::chooseVersions(PackageRecords& records) const {
    if (!records.areAllRead()) return;
    for (PackageRecord& record : records.getAll()) {
        if (!isChartAtItsPlace(record)) continue;
        const bool isRecordWhole = isWhole(record, records.getFolder());
        bool isReplaced = false, isAside = false;
        for (const PackageRecord& other : records.getAll()) {
            if (!isChartAtItsPlace(other) || other.package.id != record.package.id) continue;
            const bool isOtherWhole = isWhole(other, records.getFolder());
            isReplaced |= isOtherWhole && isNewer(other, record);
            isAside |= isOtherWhole == isRecordWhole ? isNewer(other, record) : isOtherWhole;
        }
        if (isReplaced) {
            (void)retire(record, records);
        } else if (isAside != (record.state == Aside)) {
            (void)records.setState(record, isAside ? Aside : There);
        }
    }
}

/// Neighbouring packages may share files. Most are in use until the next start.
void PackageStore::removeRetired(PackageRecords& records, bool isStart) const {
    std::list<PackageRecord>& all = records.getAll();
    if (!records.areAllRead() || std::ranges::count(all, Going, &PackageRecord::state) == 0) return;
    std::unordered_set<std::string> needed;
    for (const PackageRecord& record : all)
        if (record.state != Going)
            for (const std::string& file : record.files) needed.insert(getSubpath(record, file));
    for (auto next = all.begin(); next != all.end();) {
        PackageRecord& record = *next++;
        if (record.state != Going || (record.package.countsFromNextStart() && !isStart)) continue;
        if (deleteFiles(record, records.getFolder(), needed) && flushDisk(records.getFolder()))
            records.remove(record);
        else
            writeLog("Files of the package " + record.package.id + " are left over.\n");
    }
}
