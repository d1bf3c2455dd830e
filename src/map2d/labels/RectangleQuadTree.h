#pragma once

#include <vector>

#include "foundation/irrlicht.h"

/// Finds the boxes that overlap another one without looking at all of them. It only points to its boxes.
class RectangleQuadTree {
public:
    using Box = irr::core::rect<double>;

    /// Boxes outside the bounds are found as well, only no faster.
    explicit RectangleQuadTree(const Box& bounds, int depth = 0) : bounds_(bounds), depth_(depth) {}

    void insert(const Box* box);

    /// How far `query` overlaps all boxes but `skip`. More than their common area where one box spans the
    /// other, so that sliding on across it still makes a difference.
    double calcOverlappingArea(const Box* skip, const Box& query) const;

private:
    void split();

    Box bounds_;
    int depth_;
    std::vector<const Box*> boxes_;            // those that fit into no child
    std::vector<RectangleQuadTree> children_;  // none or four
};
