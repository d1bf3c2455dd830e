/*
 * Carries package records from ini files in data/Packages over to the PackageRecords of the folder
 * for their kind. takeFormerRecords first clears old marks and lists, then builds a record from
 * each ini file and passes it to takeFormerRecord, which compares it with the files and records in
 * that folder. Only when this returns true is the ini file deleted; otherwise it stays for a later
 * call.
 */
#include "updates/packages/formerRecords.h"

#include <algorithm>
#include <cstdio>
#include <filesystem>
#include <map>
#include <set>

#include "charts/listFolder.h"
#include "foundation/files/files.h"
#include "foundation/text/strings.h"
#include "shell/system/DataLocations.h"
#include "shell/system/fileTree.h"
#include "updates/packages/fileNames.h"
#include "updates/packages/installedFiles.h"

static void removeFormerMarks(const std::string& dataFolder) {
    std::error_code error;
    for (const std::string& path : listEntries(dataFolder, error)) {
        const std::string name = stripDir(path);
        if (name.starts_with("pending-") || (name.starts_with("user-") && name.ends_with(".txt")))
            std::filesystem::remove_all(path, error);
    }
}

/// False when it waits for another disk.
static bool takeFormerRecord(PackageRecord record, PackageRecords& records) {
    std::list<PackageRecord>& all = records.getAll();
    const auto isSamePackage = [&](const PackageRecord& other) {
        return other.package.id == record.package.id;
    };
    const auto isThere = [&](const std::string& file) {
        return fileExist(records.getFolder() + getSubpath(record, file));
    };
    // Kept apart because the state of the record may be changed below, while the results still
    // depend on what it was at first.
    const bool isGoing = record.state == PackageRecord::State::Going;
    if (record.package.kind != Package::Kind::Chart) {
        // With a record of the same id already there, one that was to go has nothing left to do
        // and counts as taken; a current one is refused and keeps its ini file.
        if (std::ranges::any_of(all, isSamePackage)) return isGoing;
        record.state = PackageRecord::State::There;  // it was to go from another disk, perhaps
        return std::ranges::all_of(record.files, isThere) && records.add(record);
    }

    const auto descriptor = std::ranges::find(all, record.chartFolder, &PackageRecord::chartFolder);
    // A chart folder without a record here matters only if it is to go and still holds one of its
    // files: then the record is saved, so that the rest can be deleted.
    if (descriptor == all.end())
        return isGoing && std::ranges::any_of(record.files, isThere) && records.save(record);
    // The folder may meanwhile hold another chart or version under the same folder name. Unless
    // name and version agree with a record made by hand, nothing in it is touched.
    const bool isOurs = descriptor->package.isByHand() && descriptor->package.name == record.package.name &&
                        descriptor->package.version == record.package.version;
    if (!isOurs) return false;
    if (isGoing) return records.setState(*descriptor, record.state);
    // Saving comes last among the conditions and before the assignment, so the list in memory
    // changes only when the record has been written.
    if (std::ranges::any_of(all, isSamePackage) || !std::ranges::all_of(record.files, isThere) ||
        !records.save(record))
        return false;
    *descriptor = record;
    return true;
}

void takeFormerRecords(const DataLocations& locations) {
    for (const std::string& folder : {locations.getImagePath(), locations.getTerrainPath(),
                                      locations.getDataPath(), locations.getLogPath()})
        removeFormerMarks(folder);
    for (const char* list : {"data/moveList.txt", "data/id.txt"})
        std::remove(locations.getAbsolutePath(list).c_str());

    // One PackageRecords for each folder, made when its first record turns up, so that later
    // records are compared with those taken before them.
    std::map<std::string, PackageRecords> disks;
    std::set<std::string> taken;
    for (const std::string& path : listFolder(locations.getAbsolutePath("data/Packages"))) {
        const IniFile ini(path);
        const auto package = Package::fromKeys(ini.getSection(""));
        if (!package) continue;  // the queue
        const std::string name = stripExt(stripDir(path)),
                          folder = locations.getAbsolutePath(getKindFolder(package->kind));
        PackageRecord record{*package, ini.get("", "vendor"),
                             parseSeparatedString(ini.get("", "files"), ',')};
        // getSubpath dereferences the parsed name of a tile, so names that don't parse must be
        // dropped before any path is made.
        std::erase_if(record.files,
                      [&](const std::string& file) { return !isFileOfKind(file, package->kind); });
        record.name = name;
        record.chartFolder = name + "/";
        // Of two versions the second one was to go.
        if (ini.get("", "complete") != "1" || taken.contains(package->id))
            record.state = PackageRecord::State::Going;
        if (!takeFormerRecord(record, disks.try_emplace(folder, folder, package->kind).first->second))
            continue;
        std::remove(path.c_str());
        if (record.state == PackageRecord::State::There) taken.insert(package->id);
    }
}
