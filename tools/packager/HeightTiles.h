#pragma once

#include <cstdint>
#include <functional>
#include <memory>
#include <string>
#include <unordered_set>
#include <vector>

#include "terrain/tiles/MMData.h"

/// Makes the program's height tiles of public ones. The program takes a height of 0 for the sea. Finer tiles
/// may have its depth instead, up to the shore or only further out. What tells a shallow sea from a polder is
/// then its connection to deep water, which may lie in a neighbouring tile.
class HeightTiles {
public:
    using Sink = std::function<void(int westDeg, int southDeg, const HeightGrid& heights)>;

    explicit HeightTiles(Sink sink) : sink_(std::move(sink)) {}

    /// False unless these are 1201 x 1201 or 3601 x 3601 heights.
    [[nodiscard]] bool read(int westDeg, int southDeg, const std::string& bytes);
    /// Hands over those that have waited for their neighbours, from which the sea may come in.
    void finish();

private:
    struct Tile {
        int westDeg, southDeg;
        std::unique_ptr<HeightGrid> heights;
        std::vector<bool> isSea;  // each of its heights; empty where the tile has no depths
    };

    /// Of a height on an edge: the same for all tiles that have it.
    static std::int64_t getPlace(const Tile& tile, int height);
    /// False where it may yet come in from a neighbour.
    bool findSea(Tile& tile);
    void writeOrWait(Tile tile);
    void write(Tile tile) const;

    const Sink sink_;
    std::unordered_set<std::int64_t> seaOnEdges_;  // by place
    std::vector<Tile> waiting_;
};
