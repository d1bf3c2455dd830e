#include "charts/packages/staticAreaData.h"

#include <algorithm>
#include <cstdio>
#include <map>
#include <optional>
#include <unordered_map>

#include "charts/areas/AreaTree.h"
#include "charts/chartElementId.h"
#include "charts/packages/SubChart.h"
#include "charts/packages/packageFiles.h"
#include "foundation/files/ByteReader.h"
#include "foundation/files/ByteWriter.h"
#include "foundation/files/Logger.h"
#include "foundation/files/files.h"
#include "foundation/files/replaceFile.h"
#include "foundation/text/IniFile.h"

namespace {

template <class Entry>
using ByLeaf = std::map<int, std::vector<Entry>>;

/// What one package adds to the tree.
struct PackageEntries {
    SubChart& package;
    ByLeaf<int> ids;
    ByLeaf<ElementInfo> infos;
};

/// The records of both files, up to the end or the first one that makes no sense.
template <class Entry, class ReadEntry>
ByLeaf<Entry> readRecords(ByteReader& reader, const std::string& path, ReadEntry readEntry) {
    ByLeaf<Entry> records;
    while (reader.left() > 0) {
        const auto leaf = reader.little<std::int32_t>();
        const auto count = reader.little<std::uint32_t>();
        if (!AreaTree::isLeafIndex(leaf) || count > reader.left() / sizeof(Entry)) reader.fail();
        if (!reader.ok() || count == 0) continue;
        std::generate_n(std::back_inserter(records[leaf]), count, readEntry);
    }
    if (!reader.ok()) packageFiles::logDamage(path);
    return records;
}

/// Nothing when the file is missing or of another version.
std::optional<ByLeaf<int>> readAreaLeafes(const SubChart& package) {
    const std::string path = package.getAreaLeafesPath();
    const auto bytes = readFile(path, packageFiles::maxSize);
    if (!bytes) return {};
    ByteReader reader(*bytes);
    if (reader.little<std::uint8_t>() != packageFiles::leavesVersion) {
        packageFiles::logDamage(path);
        return {};
    }
    return readRecords<int>(
        reader, path, [&] { return package.OnIndexCorrect(getLocalIndex(reader.little<std::int32_t>())); });
}

/// The marker says "1" from the start of a computation until its whole result is on the disk.
std::string getMarkerPath(const SubChart& package) { return package.getAreaLeafesAccPath() + ".dirty"; }

void setMarker(const SubChart& package, bool dirty) {
    IniFile marker;
    marker.set("", "dirty", dirty ? "1" : "0");
    if (!marker.save(getMarkerPath(package))) writeLog("Couldn't write " + getMarkerPath(package) + "\n");
}

/// Nothing when they have to be computed.
std::optional<ByLeaf<ElementInfo>> readStaticData(const SubChart& package) {
    if (IniFile(getMarkerPath(package)).getFlag("", "dirty")) {
        std::printf("DIRTY!!! Static Data for %s\n", package.getName().c_str());
        return {};
    }
    const std::string path = package.getAreaLeafesAccPath();
    const auto bytes = readFile(path, packageFiles::maxSize);
    if (!bytes) return {};
    ByteReader reader(*bytes);
    const auto version = reader.little<std::int32_t>();
    if (!reader.ok()) packageFiles::logDamage(path);
    if (version != packageFiles::staticDataVersion) return {};
    return readRecords<ElementInfo>(reader, path, [&] {
        ElementInfo info;
        for (std::uint8_t& byte : info) byte = reader.little<std::uint8_t>();
        return info;
    });
}

bool writeStaticData(const SubChart& package, const ByLeaf<ElementInfo>& infos) {
    ByteWriter out;
    out.little<std::int32_t>(packageFiles::staticDataVersion);
    for (const auto& [leaf, entries] : infos) {
        out.little<std::int32_t>(leaf);
        out.little<std::int32_t>(static_cast<std::int32_t>(entries.size()));
        for (const ElementInfo& info : entries) out.bytes(info);
    }
    return replaceFile(package.getAreaLeafesAccPath(), out.getBytes());
}

ElementInfo loadInfo(SubChart& package, int id) {
    ElementInfo info{255, 255, 255};
    if (const auto element = package.loadChartElement(getLocalIndex(id)))
        element->writeStaticData(info);
    else
        std::printf("Something is wrong with the SubChart. Could not load element: %i (%i)\n",
                    getLocalIndex(id), id);
    return info;
}

ByLeaf<ElementInfo> calcStaticData(SubChart& package, const ByLeaf<int>& ids,
                                   const ChartLoadingObserver& observer) {
    setMarker(package, true);
    std::printf("Calculating static chart acceleration data...\n");
    ByLeaf<ElementInfo> infos;
    std::unordered_map<int, ElementInfo> known;  // a border is long, and in many leaves
    for (const auto& [leaf, entries] : ids) {
        observer.showProgress(package, (leaf + 1.0) / AreaTree::areaCount);
        std::vector<ElementInfo>& leafInfos = infos[leaf];
        for (const int id : entries) {
            const auto [place, isNew] = known.try_emplace(id);
            if (isNew) place->second = loadInfo(package, id);
            leafInfos.push_back(place->second);
        }
    }
    if (!writeStaticData(package, infos))
        writeLog("Couldn't write " + package.getAreaLeafesAccPath() + "\n");
    else if (package.isReadable())  // else the next start tries again
        setMarker(package, false);
    return infos;
}

bool checkStaticDataSanity(const PackageEntries& entries) {
    const bool sane = std::ranges::equal(entries.ids, entries.infos, [](const auto& ids, const auto& infos) {
        return ids.first == infos.first && ids.second.size() == infos.second.size();
    });
    if (!sane)
        writeLog(entries.package.getAreaLeafesAccPath() + " doesn't fit " +
                 entries.package.getAreaLeafesPath() + "\n");
    return sane;
}

}  // namespace

void mergeAreaTree(std::span<SubChart> packages, AreaTree& tree, const ChartLoadingObserver& observer) {
    std::vector<PackageEntries> all;
    for (SubChart& package : packages) {
        std::printf("Merge Area Leafes: %s, leafPath: %s\n", package.getName().c_str(),
                    package.getAreaLeafesPath().c_str());
        observer.keepAlive();
        auto ids = readAreaLeafes(package);
        if (!ids) continue;
        observer.keepAlive();
        auto infos = readStaticData(package);
        if (!infos) infos = calcStaticData(package, *ids, observer);
        all.push_back({package, std::move(*ids), std::move(*infos)});
    }

    if (!std::ranges::all_of(all, checkStaticDataSanity))
        for (PackageEntries& entries : all)
            entries.infos = calcStaticData(entries.package, entries.ids, observer);

    for (const PackageEntries& entries : all) {
        std::map<int, std::pair<ElementInfo, std::vector<int>>> outlines;  // by id
        for (const auto& [leaf, ids] : entries.ids) {
            const std::vector<ElementInfo>& infos = entries.infos.at(leaf);
            for (std::size_t i = 0; i < ids.size(); ++i) {
                tree.addToLeaf(leaf, ids[i], infos[i]);
                if (!AreaTree::hasInside(infos[i])) continue;
                auto& [info, leaves] = outlines[ids[i]];
                info = infos[i];
                leaves.push_back(leaf);
            }
        }
        for (const auto& [id, outline] : outlines) tree.addInside(outline.second, id, outline.first);
    }
}
