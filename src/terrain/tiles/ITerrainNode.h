#pragma once

#include "foundation/geo/ChartPosition.h"

/// A rectangle of the world that tells the height of its ground.
class ITerrainNode {
public:
    virtual ~ITerrainNode() = default;

    /// Metres above mean sea level, from the finest grid with less than `requiredDensity` samples per km².
    /// A void in the data is 0. Where there are no data at all it is infinity, unless `unavailableAsZero`.
    virtual float getHeight(const ChartPosition& position, double requiredDensity, bool interpolate,
                            bool unavailableAsZero) = 0;
};
