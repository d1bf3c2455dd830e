/*
 * Keeps tiles and grids of highest points by node number and reads them from the folder when first
 * asked for. A failed read is stored as an empty entry, so the disk isn't asked again until that
 * entry is dropped or the cache cleared.
 */
#include "terrain/tiles/TileCache.h"

#include <algorithm>
#include <utility>

#include "terrain/tiles/MMTerrainNode.h"
#include "terrain/tiles/tileFiles.h"

constexpr int summitCapacity = 40;  // 4.6 MB

TileCache::TileCache(std::string terrainFolder, int capacity)
    : terrainFolder_(std::move(terrainFolder)),
      minTileCacheCapacity_(std::max(static_cast<int>(capacity * 0.45), 1)),
      tiles_(std::max(capacity, 1)),
      summits_(summitCapacity) {}

const MMData& TileCache::requestCachedTerrainData(MMTerrainNode& node) {
    if (const MMData* cached = tiles_.find(node.getId())) return *cached;
    tiles_.addElement(node.getId(), node.loadCorrespondingData(terrainFolder_));
    // Looked up again to return the cache's own copy; the capacity of at least 1 leaves room for
    // it.
    return *tiles_.find(node.getId());
}

const SummitGrid* TileCache::requestSummits(const MMTerrainNode& node) {
    if (node.isLeaf()) return nullptr;
    if (const auto* cached = summits_.find(node.getId())) return cached->get();
    auto summits = std::make_unique_for_overwrite<SummitGrid>();
    if (readTile(getSummitsPath(terrainFolder_, node.getId()), *summits) != TileState::Loaded)
        summits.reset();
    summits_.addElement(node.getId(), std::move(summits));
    return summits_.find(node.getId())->get();
}

void TileCache::clear() {
    tiles_.clear();
    summits_.clear();
}

void TileCache::OnMustFreeMemory() {
    clear();
    // Starting from 10 the capacity goes 9, 8, 7, 6, 5 and stays at 4.
    tiles_.setCapacity(std::max(static_cast<int>(getCapacity() * 0.9), minTileCacheCapacity_));
}
