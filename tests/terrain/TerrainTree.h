/*
 * Ties a temporary folder, a tile cache and a root node together, so that a test can write a tile
 * as a file and load it back through the node it belongs to.
 */
#pragma once

#include "support/TemporaryFolder.h"
#include "support/terrain.h"
#include "terrain/tiles/MMTerrainNode.h"
#include "terrain/tiles/TileCache.h"
#include "terrain/tiles/tileFiles.h"

/// The world's tree over an empty folder.
struct TerrainTree {
    static MMData makeFlat(std::int16_t height) {
        MMData data{std::make_unique_for_overwrite<HeightGrid>()};
        std::fill_n(data.heights->data(), tileSide, height);
        // The buffer starts uninitialised and the fill covers row 0 only.
        for (int row = 1; row < tileSide; ++row) std::copy_n(&data.at(0, 0), tileSide, &data.at(row, 0));
        return data;
    }

    MMTerrainNode& find(double west, double north, double east, double south) {
        return *root.findFittingNode({west, north}, {east, south});
    }
    std::string getPath(const MMTerrainNode& node) const { return getTilePath(folder.path(), node.getId()); }
    void write(const MMTerrainNode& node, const MMData& data) const {
        writeTileFast(folder.path(), node.getId(), *data.heights);
    }
    MMData load(MMTerrainNode& node) const { return node.loadCorrespondingData(folder.path()); }

    // Comes first because the cache takes its path, and so also goes last.
    const TemporaryFolder folder;
    TileCache cache{folder.path(), 22};
    MMTerrainNode root{cache};
};
