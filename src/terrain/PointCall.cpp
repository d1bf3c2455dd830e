#include "terrain/PointCall.h"

#include <algorithm>
#include <cmath>
#include <utility>

#include "foundation/geo/geodesy.h"
#include "foundation/math/angles.h"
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

/// Compares on a flat map around the position: great circles to every sample cost too much for each frame.
std::uint32_t PointCall::findNearestSample(const ChartPosition& position) const {
    const double eastFactor = std::cos(position.latitude / degreesPerRadian);
    const auto getSquaredDistance = [&](const ChartPosition& sample) {
        const double east = Angle180(sample.longitude - position.longitude) * eastFactor;
        const double north = sample.latitude - position.latitude;
        return east * east + north * north;
    };
    return static_cast<std::uint32_t>(std::ranges::min_element(positions, {}, getSquaredDistance) -
                                      positions.begin());
}

/// Walks to the next sample in small boxes. Each counts for the nearer of the two.
static void raiseToNext(PointCall& call, std::uint32_t sample, ITerrainNode& terrain, double grain) {
    constexpr double boxLength = 30;  // a third of the finest spacing
    const ChartPosition& start = call.positions[sample];
    const irr::core::vector3d<double> way = ChartPosition2Vector3df64(start, call.positions[sample + 1]);
    const int half = static_cast<int>(std::max(1., std::ceil(way.getLength() / 2 / boxLength)));
    const irr::core::vector3d<double> step = way / (2 * half);
    // With a grain, each box must hold the middles of the coarse cells that the way crosses.
    const GroundExtent box{std::abs(step.X) + grain, std::abs(step.Z) + grain};
    for (int i = 0; i < 2 * half; ++i) {
        const float found =
            terrain.getHighest(Vector3df642ChartPosition(start, step * (i + 0.5)), box, grain);
        float& height = call.heights[i < half ? sample : sample + 1];
        height = std::max(height, std::isinf(found) ? 0 : found);
    }
}

void PointCall::fillHeights(ITerrainNode& terrain) {
    constexpr float beyondAllLand = 10000;
    // Reading every tile below a long route would hold up the thread for seconds, and only near its ends does
    // one fly so low that the slopes beside it must not count.
    constexpr double exactRange = 300'000, leastGrain = 1000;
    const double spacing = pathLength / (count - 1), halfSpacing = 1000 * std::sqrt(squaredHalfSpacing);

    std::ranges::fill(heights, -beyondAllLand);
    for (std::uint32_t i = 0; i + 1 < count; ++i) {
        const double distanceToEnd = std::min(i, count - 2 - i) * spacing;
        raiseToNext(*this, i, terrain, distanceToEnd < exactRange ? 0 : std::max(halfSpacing, leastGrain));
    }
    const auto [lowest, highest] = std::ranges::minmax(heights);
    minHeight = lowest;
    maxHeight = highest;
}

void PointCall::spliceFilledAirspaces(PointCall& other) {
    filled = other.filled;
    filledFinished = std::exchange(other.filledFinished, true);
    crossedAirspaces = std::exchange(other.crossedAirspaces, {});
    fillProgress = std::exchange(other.fillProgress, {});
}
