#pragma once

#include "foundation/geo/ChartPosition.h"

/// The sides of a box on the ground, in metres.
struct GroundExtent {
    double east = 0, north = 0;
};

/// A rectangle of the world that tells the height of its ground.
class ITerrainNode {
public:
    virtual ~ITerrainNode() = default;

    /// Metres above mean sea level, from the finest grid with less than `requiredDensity` samples per km².
    /// A void in the data is 0, and so is the sea. Where there are no data at all it is infinity, unless
    /// `unavailableAsZero`.
    virtual float getHeight(const ChartPosition& position, double requiredDensity, bool interpolate,
                            bool unavailableAsZero) = 0;

    /// The highest ground in a box around the position, or the ground there for a box without extent.
    /// Infinity where there are no data at all.
    ///
    /// With a `grain` of 0 that is exact. Up to so many metres may else be taken as one, which saves reading
    /// whole tiles: ground just outside of the box may count, and a summit at its edge may count for the next
    /// box alone. Boxes side by side miss none.
    virtual float getHighest(const ChartPosition& middle, const GroundExtent& extent, double grain) = 0;
};
