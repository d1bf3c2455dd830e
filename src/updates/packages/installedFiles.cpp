/*
 * Maps the files of a package to their places on disk and keeps what is derived from them in step.
 * getSubpath gives the place for each kind, and marking, announcing and deleting build on it.
 * deleteFiles sets the dirty marker, removes the files and then, for raster charts, takes their
 * areas out of the vendor's index; announceFiles enters them there. File names must already have
 * passed isFileOfKind, as their parsed form is used unchecked.
 */
#include "updates/packages/installedFiles.h"

#include <algorithm>
#include <cerrno>
#include <cstdio>
#include <set>

#include "charts/backgrounds/VendorBackgrounds.h"
#include "charts/backgrounds/bgFile.h"
#include "charts/packages/packageFiles.h"
#include "terrain/terrainFolder.h"
#include "updates/packages/fileNames.h"

using Kind = Package::Kind;

std::string getSubpath(const PackageRecord& record, const std::string& file) {
    switch (record.package.kind) {
        case Kind::Chart:
            return record.chartFolder + file;
        case Kind::Terrain:
            return file;
        case Kind::Image:
            return record.vendor + "_Backgrounds/" + file;
        case Kind::Tiles:
            return "tiles/" + getTileSubpath(*parseTileName(file));
        case Kind::count:
            break;
    }
    return {};
}

std::string getIncomingSubpath(const Package& package, bool isSecond) {
    return "incoming/" + package.id + (isSecond ? ".next/" : "/");  // no id has a dot
}

bool markDirty(const PackageRecord& record, const std::string& folder) {
    if (record.package.kind == Kind::Terrain) return setTerrainDirty(folder, true);
    IniFile marker;
    marker.set("", "dirty", "1");
    // The marker is written only for raster charts, into the vendor's folder; for charts and tiles
    // this is true without writing anything.
    return record.package.kind != Kind::Image || marker.save(folder + getSubpath(record, "dirty.ini"));
}

std::string getRasterIndexPath(const std::string& folder, const std::string& vendor, IArea::BgType type) {
    return folder + vendor + "_" + getBgTypeWord(type) + ".bg";
}

static std::vector<int> getAreas(const std::vector<std::string>& rasterCharts) {
    std::vector<int> areas;
    for (const std::string& file : rasterCharts) areas.push_back(parseRasterChartName(file)->area);
    return areas;
}

bool announceFiles(const PackageRecord& record, const std::string& folder) {
    if (record.package.kind != Kind::Image) return true;
    // The type of the first file stands for all, so a record of raster charts needs at least one
    // file, and all of one type.
    const IArea::BgType type = parseRasterChartName(record.files.front())->type;
    return mergeBgFile(getRasterIndexPath(folder, record.vendor, type), record.vendor, type, false,
                       getAreas(record.files));
}

static bool forgetRasterCharts(const std::vector<std::string>& files, const std::string& vendor,
                               const std::string& folder) {
    const IArea::BgType type = parseRasterChartName(files.front())->type;
    const std::string index = getRasterIndexPath(folder, vendor, type);
    const std::vector<int> gone = getAreas(files);
    const std::set<int> goneAreas(gone.begin(), gone.end());
    std::vector<int> areas = parseBgFile(index).areas;
    // With areas 3, 5 and 8 in the index and 5 gone, 3 and 8 are written back. Once none is left,
    // the vendor's common data and the index itself go instead.
    std::erase_if(areas, [&goneAreas](int area) { return goneAreas.contains(area); });
    if (!areas.empty()) return writeBgFile(index, vendor, type, false, areas);
    VendorBackgrounds(folder + vendor + "Common.bg", folder).deleteFromStorage();
    return std::remove(index.c_str()) == 0 || errno == ENOENT;
}

bool deleteFiles(const PackageRecord& record, const std::string& folder,
                 const std::unordered_set<std::string>& needed) {
    std::vector<std::string> files = record.files;
    std::erase_if(files, [&](const std::string& file) { return needed.contains(getSubpath(record, file)); });
    if (files.empty()) return true;

    // A full disk takes no marker before something is deleted.
    const bool isMarked = markDirty(record, folder);
    bool areGone = true;
    // A file that is already gone counts as deleted, so a call that failed halfway can be
    // repeated. One failure doesn't keep the remaining files from being tried.
    for (const std::string& file : files)
        areGone &= std::remove((folder + getSubpath(record, file)).c_str()) == 0 || errno == ENOENT;
    // If the first marker failed, the deletions may have made room for it, so it is tried again.
    // Without it the result is false and the index stays as it was.
    if (!areGone || !(isMarked || markDirty(record, folder))) return false;
    if (record.package.kind == Kind::Chart) {
        // These have to go before the folder, since std::remove takes only an empty one. Their
        // results don't count.
        for (const char* end : {"", ".dirty"})  // what the program itself has computed there
            std::remove((folder + record.chartFolder + packageFiles::staticData + end).c_str());
        std::remove((folder + record.chartFolder).c_str());  // unless it holds something else
    }
    // Only the files really deleted leave the index, not those that were needed. The early return
    // above ensures that there is at least one.
    return record.package.kind != Kind::Image || forgetRasterCharts(files, record.vendor, folder);
}
