#pragma once

#include <atomic>
#include <string>
#include <vector>

#include "terrain/tiles/MMData.h"
#include "terrain/update/ArrayAllocationCollector.h"

class MMTerrainNode;

/// The folder as the workers of an update use it. They need no lock for a node: a tile is replaced whole, and
/// no step changes samples that another node reads in the same step.
class TileStore {
public:
    explicit TileStore(std::string folder) : folder_(std::move(folder)) {}

    /// Looks which tiles there are. Not while workers run.
    void list();
    /// Whether the node or a descendant had a tile then. Most of the world has none and needs no visit.
    bool hasTilesBelow(const MMTerrainNode& node) const;

    // Grids are recycled: give each back with returnMMGarbage().

    /// All 0.
    MMData createFlat();
    MMData loadMMDataWithCollector(MMTerrainNode& node);
    void returnMMGarbage(MMData data) { mmDataCollector_.giveBack(std::move(data.heights)); }

    bool save(const MMTerrainNode& node, const MMData& data);
    void remove(const MMTerrainNode& node) const;
    void saveSummits(const MMTerrainNode& node, const SummitGrid& summits);
    /// Those of all nodes.
    void removeSummits() const;
    bool hasFailed() const { return failed_; }

private:
    const std::string folder_;
    std::vector<int> ids_;
    ArrayAllocationCollector<HeightGrid> mmDataCollector_{"mmDataCollector"};
    std::atomic<bool> failed_ = false;  // to save any tile
};
