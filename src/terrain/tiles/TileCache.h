#pragma once

#include <cstddef>
#include <string>

#include "foundation/LRUCache.h"
#include "terrain/tiles/MMData.h"

class MMTerrainNode;

/// The tiles of a folder that were used last, at 2.9 MB each, and small grids of highest points. Not locked:
/// it belongs to one thread at a time.
class TileCache {
public:
    /// Holds at least one tile.
    TileCache(std::string terrainFolder, int capacity);

    /// Loads the node's tile unless it is here; that a node has none is cached too. Valid until the next
    /// call.
    const MMData& requestCachedTerrainData(MMTerrainNode& node);
    /// The same for its highest points. Null for a leaf, and where none have been computed.
    const SummitGrid* requestSummits(const MMTerrainNode& node);

    void clear();
    /// Clears it and gives up a tenth of its capacity, down to 45 % of the first one.
    void OnMustFreeMemory();
    int getCapacity() const { return static_cast<int>(tiles_.getCapacity()); }

private:
    const std::string terrainFolder_;
    const int minTileCacheCapacity_;
    LRUCache<int, MMData> tiles_;  // by node id
    LRUCache<int, std::unique_ptr<SummitGrid>> summits_;
};
