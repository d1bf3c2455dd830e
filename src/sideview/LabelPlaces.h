#pragma once

#include <algorithm>
#include <vector>

#include "foundation/irrlicht.h"

/// Keeps the labels of one drawing off each other: the first one keeps its place.
class LabelPlaces {
public:
    void clear() { taken_.clear(); }

    /// Of a line of text. False, and nothing is taken, when its letters would touch others.
    bool take(irr::core::recti line) {
        const int blank = line.getHeight() / 6;  // above and below the letters
        line.UpperLeftCorner.Y += blank;
        line.LowerRightCorner.Y -= blank;
        if (std::ranges::any_of(taken_, [&line](const auto& other) { return line.isRectCollided(other); }))
            return false;
        taken_.push_back(line);
        return true;
    }

private:
    std::vector<irr::core::recti> taken_;
};
