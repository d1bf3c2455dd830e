/*
 * Replaces tiles by formulas: both height queries of the interface go to functions that a test can
 * swap, by default flat ground at 100 m.
 */
#pragma once

#include <cmath>
#include <functional>

#include "terrain/tiles/ITerrainNode.h"

/// Terrain without tiles. Infinity stands for missing data.
struct ComputedGround : ITerrainNode {
    float getHeight(const ChartPosition& position, double density, bool, bool unavailableAsZero) override {
        const float height = compute(position, density);
        return std::isinf(height) && unavailableAsZero ? 0 : height;
    }

    float getHighest(const ChartPosition& middle, const GroundExtent& extent, double grain) override {
        // Without computeHighest the point at the middle speaks for the whole extent, whatever its
        // size.
        return computeHighest ? computeHighest(middle, extent, grain) : compute(middle, 0);
    }

    std::function<float(ChartPosition, double density)> compute = [](ChartPosition, double) { return 100; };
    std::function<float(ChartPosition, GroundExtent, double grain)> computeHighest;
};
