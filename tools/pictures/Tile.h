#pragma once

#include <cstddef>
#include <cstdint>
#include <vector>

#include "light.h"

/// A position between two whole numbers.
struct Place {
    int whole;
    float rest;
    explicit Place(float position)
        : whole(int(position) - (position < 0 ? 1 : 0)),  // quicker than std::floor
          rest(position - float(whole)) {}
};

/// A square of values that repeats without end in both directions.
/// A position is counted in squares: (0.25, 2.5) is a quarter from the left and half way down.
class Tile {
public:
    /// side: a power of two
    explicit Tile(int side) : side_(side), cells_(std::size_t(side) * std::size_t(side)) {}

    int side() const { return side_; }
    int count() const { return int(cells_.size()); }

    float& operator[](int cell) { return cells_[std::size_t(cell)]; }
    float operator[](int cell) const { return cells_[std::size_t(cell)]; }
    int cell(int column, int row) const { return (row & (side_ - 1)) * side_ + (column & (side_ - 1)); }

    /// A smooth surface near the values.
    float smooth(float x, float y) const;

    /// A rougher one through the values, for many calls.
    float quick(float x, float y) const {
        const auto [column, across] = Place(x * float(side_) - 0.5F);
        const auto [row, down] = Place(y * float(side_) - 0.5F);
        const auto at = [&, column = column, row = row](int i, int j) {
            return (*this)[cell(column + i, row + j)];
        };
        return mix(mix(at(0, 0), at(1, 0), across), mix(at(0, 1), at(1, 1), across), down);
    }

private:
    int side_;
    std::vector<float> cells_;
};

/// 0 to 1, always the same for the same cell and seed.
float randomAt(int column, int row, std::uint32_t seed);

/// Hills of many sizes between 0 and 1, the largest with a width of 1 / period. period: a power of two
float fractal(float x, float y, int period, int octaves, std::uint32_t seed);
Tile fractalTile(int side, int period, int octaves, std::uint32_t seed);
