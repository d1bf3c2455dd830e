#pragma once

#include "foundation/geo/ChartPosition.h"

/// A rectangle of the world's area tree: an AreaLeaf or an AreaNode. Its longitudes run from 0 to 360.
class IArea {
public:
    /// The kinds of raster charts, which have one picture for each area. Stored in settings.
    enum BgType : int { VFR = 0, IFR_LOW = 1, IFR_HIGH = 2, NO_BACKGROUND = 5 };

    static constexpr int rootIndex = 0;
    static constexpr int noParent = -1;

    IArea(ChartPosition northWest, ChartPosition southEast, int parentIndex)
        : northWest_(northWest), southEast_(southEast), parentIndex_(parentIndex) {}
    virtual ~IArea() = default;

    virtual bool isLeaf() const = 0;
    ChartPosition getNWEdge() const { return northWest_; }
    ChartPosition getSEEdge() const { return southEast_; }
    int getParentIndex() const { return parentIndex_; }

    /// What lies on an edge, give or take 11 m, is inside both neighbours.
    bool isInside(ChartPosition position) const;
    /// Touching counts. The rectangle crosses longitude 0 when its western edge is the greater one.
    bool Overlap(ChartPosition northWest, ChartPosition southEast) const;

    /// To the console.
    virtual void print() const;

private:
    ChartPosition northWest_;
    ChartPosition southEast_;
    int parentIndex_;
};
