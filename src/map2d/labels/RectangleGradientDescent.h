#pragma once

#include <deque>

#include "foundation/irrlicht.h"

/// Slides boxes around their anchors until they overlap as little as they can. Pixels, y down.
class RectangleGradientDescent {
public:
    using Box = irr::core::rect<double>;

    struct Rectangle {
        double x = 0, y = 0;  // the middle of the anchor box
        double width = 0, height = 0;
        double angle = 0;  // radians from the anchor to the box: 0 above it, π/2 to its right
        double anchorWidth = 0, anchorHeight = 0;
        const Box* limit = nullptr;  // that the box is moved into

        /// The box at its angle, touching the anchor box.
        Box convertToRect() const;
        Box getAnchorBox() const;
    };

    struct Entry {
        Rectangle rectangle;
        Box box;
    };

    /// Most boxes are expected within the limit.
    explicit RectangleGradientDescent(const Box& spaceLimit) : spaceLimit_(spaceLimit) {}

    /// The entry keeps its address until clear().
    const Entry* addRectangle(const Rectangle& rectangle);
    void clear() { entries_.clear(); }

    const Entry* getRectangle(unsigned index) const { return &entries_[index]; }
    unsigned getRectangleCount() const { return static_cast<unsigned>(entries_.size()); }
    const Box& getSpaceLimit() const { return spaceLimit_; }

    /// Turns each box whose overlap changes by `threshold` per radian or more half of `angleStep` downhill.
    /// True when there is no such box.
    bool step(double angleStep, double threshold, bool anchorsAsObstacles);

    /// Steps until it has converged, and then is true.
    bool optimize(unsigned maxIterations, double angleStep, double threshold, bool anchorsAsObstacles);

private:
    Box spaceLimit_;
    std::deque<Entry> entries_;
};
