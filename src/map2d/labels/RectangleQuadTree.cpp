/*
 * Stores pointers to boxes in nested quarters, so that a query can pass over quarters it doesn't
 * touch. A box sinks into the smallest existing quarter that holds all of it, and one that
 * straddles a dividing line stays with the parent. The boxes must outlive the tree and keep their
 * places while it is in use.
 */
#include "map2d/labels/RectangleQuadTree.h"

using Box = RectangleQuadTree::Box;

constexpr int greatestDepth = 30;  // boxes of no size on one point can't be told apart by any split

static bool holds(const Box& outer, const Box& inner) {
    return outer.isPointInside(inner.UpperLeftCorner) && outer.isPointInside(inner.LowerRightCorner);
}

static double measureOverlap(const Box& query, const Box& stored) {
    const auto &q0 = query.UpperLeftCorner, &q1 = query.LowerRightCorner;
    const auto &s0 = stored.UpperLeftCorner, &s1 = stored.LowerRightCorner;
    // For a query from 0 to 10 and a stored box from 2 to 4 this is 8, not 2, and it shrinks as
    // the query slides left.
    const double x = q0.X < s0.X ? q1.X - s0.X : s1.X - q0.X;
    const double y = q0.Y < s0.Y ? q1.Y - s0.Y : s1.Y - q0.Y;
    return x > 0 && y > 0 ? x * y : 0;
}

void RectangleQuadTree::insert(const Box* box) {
    // A leaf above the greatest depth holds one box at most, and the second one splits it. split()
    // relies on that when it takes the last box as the only one.
    if (children_.empty() && !boxes_.empty() && depth_ < greatestDepth) split();
    for (RectangleQuadTree& child : children_)
        if (holds(child.bounds_, *box)) return child.insert(box);
    boxes_.push_back(box);
}

void RectangleQuadTree::split() {
    const auto low = bounds_.UpperLeftCorner, high = bounds_.LowerRightCorner, mid = bounds_.getCenter();
    children_.reserve(4);
    for (const Box& quadrant :
         {Box(low, mid), Box(low.X, mid.Y, mid.X, high.Y), Box(mid, high), Box(mid.X, low.Y, high.X, mid.Y)})
        children_.emplace_back(quadrant, depth_ + 1);
    const Box* const only = boxes_.back();
    boxes_.clear();
    insert(only);
}

double RectangleQuadTree::calcOverlappingArea(const Box* skip, const Box& query) const {
    double sum = 0;
    // Compared by address, so another box of the same place and size still counts.
    for (const Box* box : boxes_)
        if (box != skip) sum += measureOverlap(query, *box);
    for (const RectangleQuadTree& child : children_)
        if (child.bounds_.isRectCollided(query)) sum += child.calcOverlappingArea(skip, query);
    return sum;
}
