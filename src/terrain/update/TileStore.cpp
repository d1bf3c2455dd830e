/*
 * Gives the workers tiles in recycled grids and remembers whether a save has failed. hasTilesBelow
 * answers from the ids of the last list(), not from the folder, so list() has to come first.
 */
#include "terrain/update/TileStore.h"

#include <algorithm>
#include <cstdio>

#include "foundation/files/files.h"
#include "terrain/tiles/MMTerrainNode.h"
#include "terrain/tiles/tileFiles.h"

void TileStore::list() { ids_ = listTiles(folder_); }

bool TileStore::hasTilesBelow(const MMTerrainNode& node) const {
    // The ids of all descendants follow directly on the node's own. For node 100 with 20
    // descendants, a first id of 113 is a hit, and 121 is not.
    const auto first = std::ranges::lower_bound(ids_, node.getId());
    return first != ids_.end() && *first <= node.getId() + node.countChildren();
}

MMData TileStore::createFlat() {
    MMData data{mmDataCollector_.take()};
    data.heights->fill(0);
    return data;
}

MMData TileStore::loadMMDataWithCollector(MMTerrainNode& node) {
    MMData data{mmDataCollector_.take()};
    if (node.loadCorrespondingData(folder_, *data.heights)) return data;
    // The caller gets null heights instead, and the grid is free for others.
    returnMMGarbage(std::move(data));
    return {};
}

bool TileStore::save(const MMTerrainNode& node, const MMData& data) {
    const bool saved = node.saveCorrespondingData(folder_, data);
    if (!saved) failed_ = true;
    return saved;
}

void TileStore::saveSummits(const MMTerrainNode& node, const SummitGrid& summits) {
    if (!writeTile(getSummitsPath(folder_, node.getId()), summits)) failed_ = true;
}

void TileStore::removeSummits() const {
    runForAllFiles(
        folder_,
        [](const std::string& path) {
            if (path.ends_with(".summits")) std::remove(path.c_str());
        },
        false);
}

void TileStore::remove(const MMTerrainNode& node) const {
    std::remove(getTilePath(folder_, node.getId()).c_str());
}
