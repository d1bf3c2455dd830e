/*
 * Makes and reads squares of random hills that repeat without a seam. randomAt turns a grid point
 * and a seed into a fixed number, fractal blends such numbers over ever finer grids, and
 * fractalTile stores the result for quick and smooth to look up.
 */
#include "Tile.h"

#include <algorithm>
#include <cmath>

float Tile::smooth(float x, float y) const {
    // Values belong to the middles of cells, hence the half; fractalTile samples at the same
    // middles.
    const auto [column, across] = Place(x * float(side_) - 0.5F);
    const auto [row, down] = Place(y * float(side_) - 0.5F);
    const auto weigh = [](float t, float(&weights)[4]) {  // cubic B-spline
        const float s = 1 - t;
        // The four weights add up to 1. At t = 0 they are 1/6, 4/6, 1/6 and 0, so even there the
        // neighbours pull the surface away from the value.
        weights[0] = s * s * s / 6;
        weights[1] = (4 - 6 * t * t + 3 * t * t * t) / 6;
        weights[2] = (4 - 6 * s * s + 3 * s * s * s) / 6;
        weights[3] = t * t * t / 6;
    };
    float horizontal[4];
    float vertical[4];
    weigh(across, horizontal);
    weigh(down, vertical);
    float sum = 0;
    for (int j = 0; j < 4; ++j)
        for (int i = 0; i < 4; ++i)
            sum += vertical[j] * horizontal[i] * cells_[std::size_t(cell(column + i - 1, row + j - 1))];
    return sum;
}

float randomAt(int column, int row, std::uint32_t seed) {
    std::uint32_t bits =
        std::uint32_t(column) * 73856093U ^ std::uint32_t(row) * 19349663U ^ seed * 83492791U;
    bits = (bits ^ bits >> 16) * 0x7FEB352DU;
    bits = (bits ^ bits >> 15) * 0x846CA68BU;
    // 24 bits fit a float exactly, which keeps the result below 1.
    return float((bits ^ bits >> 16) >> 8) / float(1 << 24);
}

float fractal(float x, float y, int period, int octaves, std::uint32_t seed) {
    float sum = 0;
    float strength = 0.5F;
    for (int octave = 0; octave < octaves; ++octave, period *= 2, strength /= 2) {
        const auto [column, across] = Place(x * float(period));
        const auto [row, down] = Place(y * float(period));
        const auto ease = [](float t) { return t * t * t * (t * (6 * t - 15) + 10); };
        const auto at = [&, column = column, row = row](int i, int j) {
            // Wrapping the corners closes the seam: with a period of 8, the one after column 7 is
            // column 0 again.
            return randomAt((column + i) & (period - 1), (row + j) & (period - 1),
                            seed + std::uint32_t(octave));
        };
        const float right = ease(across);
        sum += strength * mix(mix(at(0, 0), at(1, 0), right), mix(at(0, 1), at(1, 1), right), ease(down));
    }
    // The strengths halve from 0.5, so four octaves stay below 0.9375.
    return sum;
}

Tile fractalTile(int side, int period, int octaves, std::uint32_t seed) {
    Tile tile(side);
    for (int row = 0; row < side; ++row)
        for (int column = 0; column < side; ++column)
            tile[tile.cell(column, row)] = fractal((float(column) + 0.5F) / float(side),
                                                   (float(row) + 0.5F) / float(side), period, octaves, seed);
    return tile;
}
