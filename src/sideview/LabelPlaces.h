#pragma once

#include <algorithm>
#include <vector>

#include "foundation/irrlicht.h"

/// Keeps the labels of one drawing off each other: the first one keeps its place.
class LabelPlaces {
public:
    void clear() { taken_.clear(); }

    /// Of a line of text. False, and nothing is taken, when its letters would touch others.
    bool take(const irr::core::recti& line) {
        const irr::core::recti letters = getLetters(line);
        if (std::ranges::any_of(taken_, [&](const auto& other) { return letters.isRectCollided(other); }))
            return false;
        taken_.push_back(letters);
        return true;
    }
    /// Over others, if need be.
    void force(const irr::core::recti& line) { taken_.push_back(getLetters(line)); }

private:
    static irr::core::recti getLetters(irr::core::recti line) {
        const int blank = line.getHeight() / 6;  // above and below them
        line.UpperLeftCorner.Y += blank;
        line.LowerRightCorner.Y -= blank;
        return line;
    }

    std::vector<irr::core::recti> taken_;
};
