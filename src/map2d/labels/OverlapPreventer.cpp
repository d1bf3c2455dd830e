/*
 * Pushes a few rectangles apart pair by pair, pass after pass, until a pass moves nothing or the
 * passes run out. A pair is judged by the corners of one that lie in the other, and both give way
 * in inverse proportion to their weights. The conversions lead from whole pixels to doubles and
 * back.
 */
#include "map2d/labels/OverlapPreventer.h"

#include <cmath>

#include "map2d/view/pixels.h"

using namespace irr;
using Point = core::vector2d<double>;

/// The smaller move that takes a corner to the edge of a rectangle on the side of `direction`. The corner
/// counts from the rectangle's middle.
static Point calculateForce(Point direction, Point corner, double width, double height) {
    // For a 10 by 10 rectangle, direction (1, 1) and corner (3, 2) the moves are 2 in x and 3 in
    // y, so (2, 0) wins.
    const double x = (direction.X > 0 ? width : -width) / 2 - corner.X;
    const double y = (direction.Y > 0 ? height : -height) / 2 - corner.Y;
    return std::abs(y) > std::abs(x) ? Point(x, 0) : Point(0, y);
}

/// True when they had to move.
static bool pushApart(OverlapRecord& a, OverlapRecord& b) {
    const Point centre = a.rectangle.getCenter();
    const Point direction = b.rectangle.getCenter() - centre;
    const Point low = b.rectangle.UpperLeftCorner, high = b.rectangle.LowerRightCorner;
    Point sum;
    int corners = 0;
    for (const Point& corner : {low, Point(high.X, low.Y), high, Point(low.X, high.Y)}) {
        if (!a.rectangle.isPointInside(corner)) continue;
        sum += calculateForce(direction, corner - centre, a.rectangle.getWidth(), a.rectangle.getHeight());
        ++corners;
    }
    // With no corner inside the sum is zero too, so this also keeps the division below from
    // dividing by zero.
    if (sum.X == 0 && sum.Y == 0) return false;
    // The mean is halved because both move: a mean of 2 shifts two boxes of weight 1 by 1 each.
    sum /= 2.0 * corners;
    a.rectangle -= sum / a.weight;
    b.rectangle += sum / b.weight;
    return true;
}

void OverlapPreventer::overlapSolver(int maxPasses) {
    bool moved = true;
    for (int pass = 0; pass < maxPasses && moved; ++pass) {
        moved = false;
        // Pairs come up both ways round, as pushApart() looks for b's corners in a and not the
        // reverse.
        for (OverlapRecord& a : *this)
            for (OverlapRecord& b : *this)
                if (&a != &b && pushApart(a, b)) moved = true;
    }
}

core::rect<double> toRectf64(const core::recti& rectangle) {
    const core::vector2di low = rectangle.UpperLeftCorner, high = rectangle.LowerRightCorner;
    return {Point(low.X, low.Y), Point(high.X, high.Y)};
}

core::recti toRects32(const core::rect<double>& rectangle) {
    const Point low = rectangle.UpperLeftCorner, high = rectangle.LowerRightCorner;
    return {roundToPixel(low.X), roundToPixel(low.Y), roundToPixel(high.X), roundToPixel(high.Y)};
}
