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

    /// `density` is that of the caller's own samples, per km².
    float take(const ChartPosition& position, double density) {
        const float found = terrain_.getHeight(position, density, true, false);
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
