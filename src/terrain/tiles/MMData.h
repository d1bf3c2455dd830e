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

/// The highest ground in each of the even cells of a node: voidHeight where nothing is known. Rows from the
/// north, each from the west.
inline constexpr int summitSide = 240;
using SummitGrid = std::array<std::int16_t, std::size_t{summitSide} * summitSide>;

/// The grid of one node of the terrain tree.
struct MMData {
    std::int16_t& at(int row, int column) { return (*heights)[row * tileSide + column]; }
    std::int16_t at(int row, int column) const { return (*heights)[row * tileSide + column]; }

    std::unique_ptr<HeightGrid> heights;  // null when the node has no data
};
