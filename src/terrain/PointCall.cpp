#include "terrain/PointCall.h"

#include <algorithm>
#include <utility>

#include "terrain/tiles/ITerrainNode.h"

PointCall::PointCall(ITerrainPointCallback* callback, std::uint32_t count, double squaredHalfSpacing,
                     double pathLength)
    : callback(callback),
      count(count),
      squaredHalfSpacing(squaredHalfSpacing),
      pathLength(pathLength),
      positions(count),
      flags(count),
      altitudes(count),
      heights(count) {}

void PointCall::fillHeights(ITerrainNode& terrain) {
    constexpr float beyondAllLand = 10000;
    maxHeight = -beyondAllLand;
    minHeight = beyondAllLand;
    for (std::uint32_t i = 0; i < count; ++i) {
        heights[i] = terrain.getHeight(positions[i], 1 / squaredHalfSpacing, true, true);
        maxHeight = std::max(maxHeight, heights[i]);
        minHeight = std::min(minHeight, heights[i]);
    }
}

void PointCall::spliceFilledAirspaces(PointCall& other) {
    filled = other.filled;
    filledFinished = std::exchange(other.filledFinished, true);
    crossedAirspaces = std::exchange(other.crossedAirspaces, {});
    fillProgress = std::exchange(other.fillProgress, {});
}
