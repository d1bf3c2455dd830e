#include "terrain/tiles/TileCache.h"

#include <algorithm>
#include <utility>

#include "terrain/tiles/MMTerrainNode.h"

TileCache::TileCache(std::string terrainFolder, int capacity)
    : terrainFolder_(std::move(terrainFolder)),
      minTileCacheCapacity_(std::max(static_cast<int>(capacity * 0.45), 1)),
      tiles_(std::max(capacity, 1)) {}

const MMData& TileCache::requestCachedTerrainData(MMTerrainNode& node) {
    if (const MMData* cached = tiles_.find(node.getId())) return *cached;
    tiles_.addElement(node.getId(), node.loadCorrespondingData(terrainFolder_));
    return *tiles_.find(node.getId());
}

void TileCache::OnMustFreeMemory() {
    clear();
    tiles_.setCapacity(std::max(static_cast<int>(getCapacity() * 0.9), minTileCacheCapacity_));
}
