#pragma once

#include <array>
#include <cstddef>
#include <cstdint>
#include <memory>

/// Steps between the edges of a tile. Neighbours share the row or column at their common edge.
inline constexpr int tileSteps = 1200;
inline constexpr int tileSide = tileSteps + 1;

/// Metres above mean sea level, row by row from the north, each row from the west.
using HeightGrid = std::array<std::int16_t, std::size_t{tileSide} * tileSide>;

/// A sample without a measurement.
inline constexpr std::int16_t voidHeight = -32768;

/// The grid of one node of the terrain tree.
struct MMData {
    std::int16_t& at(int row, int column) { return (*heights)[row * tileSide + column]; }
    std::int16_t at(int row, int column) const { return (*heights)[row * tileSide + column]; }

    std::unique_ptr<HeightGrid> heights;  // null when the node has no data
};
