#pragma once

#include <algorithm>
#include <cmath>

#include "terrain/tiles/ITerrainNode.h"

/// Takes the heights for one image or mesh and keeps their statistics. Missing heights count as 0.
class HeightSampler {
public:
    /// The lowest and the highest value before there is any.
    static constexpr float beyondAllHeights = 40000;

    explicit HeightSampler(ITerrainNode& terrain) : terrain_(terrain) {}

    /// The highest ground in the caller's cell around a position. `grain` as in ITerrainNode::getHighest().
    float take(const ChartPosition& middle, const GroundExtent& cell, double grain) {
        const float found = terrain_.getHighest(middle, cell, grain);
        const float height = std::isinf(found) ? 0 : found;
        undefined_ = undefined_ && std::isinf(found);
        lowest_ = std::min(lowest_, height);
        highest_ = std::max(highest_, height);
        sum_ += height;
        ++count_;
        return height;
    }

    /// All heights were missing.
    bool isUndefined() const { return undefined_; }
    float getLowest() const { return lowest_; }
    float getHighest() const { return highest_; }
    double getAverage() const { return count_ == 0 ? 0 : sum_ / count_; }

private:
    ITerrainNode& terrain_;
    bool undefined_ = true;
    float lowest_ = beyondAllHeights;
    float highest_ = -beyondAllHeights;
    double sum_ = 0;
    int count_ = 0;
};
