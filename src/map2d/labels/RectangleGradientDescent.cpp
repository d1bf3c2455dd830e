/*
 * Lowers the overlap of boxes by turning them around their anchors. A box's place follows from its
 * angle alone, so the angle is what the descent changes. Each step files the boxes in a new
 * quadtree, measures how the overlap of each would change if it turned a little either way, and
 * then turns those above the threshold. Angles stay in the entries, so a further call goes on from
 * there.
 */
#include "map2d/labels/RectangleGradientDescent.h"

#include <cmath>
#include <vector>

#include "map2d/labels/RectangleQuadTree.h"

using Box = RectangleGradientDescent::Box;
using Point = irr::core::vector2d<double>;

static Box centredAt(Point centre, double width, double height) {
    const Point half(width / 2, height / 2);
    return {centre - half, centre + half};
}

/// The move along one axis that brings the end `a` up to `atLeast`, or else the end `b` down to `atMost`.
static double calcMove(double a, double atLeast, double b, double atMost) {
    return a < atLeast ? atLeast - a : b > atMost ? atMost - b : 0;
}

// With the corners in order this brings a box into the range. With the corners swapped it only
// brings the box near enough to touch it.
static Point calcMove(Point a, Point b, const Box& range) {
    const Point &low = range.UpperLeftCorner, &high = range.LowerRightCorner;
    return {calcMove(a.X, low.X, b.X, high.X), calcMove(a.Y, low.Y, b.Y, high.Y)};
}

Box RectangleGradientDescent::Rectangle::getAnchorBox() const {
    return centredAt({x, y}, anchorWidth, anchorHeight);
}

Box RectangleGradientDescent::Rectangle::convertToRect() const {
    // Half of both diagonals keeps the two clear of each other at any angle. A box of 30 by 40 and
    // an anchor of 6 by 8 start 25 + 5 = 30 apart; at angle 0 the box ends 10 above the anchor's
    // middle, and the next move takes it down by 6 to the anchor's edge at 4.
    const double distance = std::sqrt(width * width + height * height) / 2 +
                            std::sqrt(anchorWidth * anchorWidth + anchorHeight * anchorHeight) / 2;
    Box box = centredAt({x + std::sin(angle) * distance, y - std::cos(angle) * distance}, width, height);
    box += calcMove(box.LowerRightCorner, box.UpperLeftCorner, getAnchorBox());  // closes the gap
    // The limit comes last and so outranks touching the anchor: such a box may cover it.
    if (limit) box += calcMove(box.UpperLeftCorner, box.LowerRightCorner, *limit);
    return box;
}

const RectangleGradientDescent::Entry* RectangleGradientDescent::addRectangle(const Rectangle& rectangle) {
    entries_.push_back({rectangle, rectangle.convertToRect()});
    return &entries_.back();
}

static double calcGradient(const RectangleQuadTree& tree, const RectangleGradientDescent::Entry& entry,
                           double angleStep) {
    const auto overlapTurnedBy = [&](double angle) {
        RectangleGradientDescent::Rectangle probe = entry.rectangle;
        probe.angle += angle;
        return tree.calcOverlappingArea(&entry.box, probe.convertToRect());
    };
    // In square pixels per radian: overlaps of 120 and 100 at a step of 0.1 give 200. The box's
    // own entry is skipped, or it would count as an obstacle to itself.
    return (overlapTurnedBy(angleStep / 2) - overlapTurnedBy(-angleStep / 2)) / angleStep;
}

bool RectangleGradientDescent::step(double angleStep, double threshold, bool anchorsAsObstacles) {
    RectangleQuadTree tree(spaceLimit_);
    for (const Entry& entry : entries_) tree.insert(&entry.box);
    // The tree keeps pointers, and a deque doesn't move its elements as it grows.
    std::deque<Box> anchors;
    if (anchorsAsObstacles)
        for (const Entry& entry : entries_)
            tree.insert(&anchors.emplace_back(entry.rectangle.getAnchorBox()));

    std::vector<double> gradients;  // all of them before any box moves
    gradients.reserve(entries_.size());
    // The tree points to the entries' boxes and has filed them by their present places, so moving
    // one now would falsify the results for the rest.
    for (const Entry& entry : entries_) gradients.push_back(calcGradient(tree, entry, angleStep));

    bool converged = true;
    for (std::size_t i = 0; i < entries_.size(); ++i) {
        // The threshold must be above 0. Otherwise a box without any overlap would be turned as
        // well, and no step would count as converged.
        if (std::abs(gradients[i]) < threshold) continue;
        converged = false;
        // Half a step leads to the better of the two places just probed.
        entries_[i].rectangle.angle += gradients[i] > 0 ? -angleStep / 2 : angleStep / 2;
        entries_[i].box = entries_[i].rectangle.convertToRect();
    }
    return converged;
}

bool RectangleGradientDescent::optimize(unsigned maxIterations, double angleStep, double threshold,
                                        bool anchorsAsObstacles) {
    for (unsigned i = 0; i < maxIterations; ++i)
        if (step(angleStep, threshold, anchorsAsObstacles)) return true;
    return false;
}
