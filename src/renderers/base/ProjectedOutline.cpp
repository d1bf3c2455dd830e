/*
 * Turns the vertices of one outline into pixels and tests them against the view or a tap. begin()
 * has to come first and leaves the points of the former element in place, so projectPoints() must
 * run before isAnyEdgeInView(), whereas contains() calls it itself.
 */
#include "renderers/base/ProjectedOutline.h"

#include "charts/elements/base/OutlineElement.h"
#include "foundation/math/isInsidePolygon.h"
#include "foundation/math/polygons.h"
#include "map2d/view/Projection.h"
#include "map2d/view/pixels.h"

using namespace irr;

constexpr u32 usualMostPoints = 32768;

static core::vector2d<double> toDouble(core::vector2df point) { return {point.X, point.Y}; }

ProjectedOutline::ProjectedOutline() { points_.reallocate(usualMostPoints); }

void ProjectedOutline::begin(const OutlineElement& element, const Projection& projection) {
    element_ = &element;
    projection_ = &projection;
    box_ = projection.project(GeoBox::between(element.boundingBox.northWest, element.boundingBox.southEast));
}

bool ProjectedOutline::isBoxInView() const {
    const core::dimension2df size(projection_->getSize());
    return box_.LowerRightCorner.X >= 0 && box_.UpperLeftCorner.X <= size.Width &&
           box_.LowerRightCorner.Y >= 0 && box_.UpperLeftCorner.Y <= size.Height;
}

ProjectedOutline::Points& ProjectedOutline::projectPoints() {
    // What lies across the far side of the world stays in one piece, with its box.
    const auto aroundTheWorld = static_cast<float>(360 / projection_->getLonPerPixel());
    const float middle = box_.getCenter().X;

    // Empties the array but keeps its memory for the next element.
    points_.set_used(0);
    for (const ChartPosition& vertex : element_->vertices) {
        core::vector2df point = projection_->project(vertex);
        // Moves the point by whole worlds to the copy nearest the middle of the box. In a world
        // 1000 pixels wide with the middle at 990, a point at 10 goes to 1010.
        point.X += aroundTheWorld * std::round((middle - point.X) / aroundTheWorld);
        points_.push_back(point);
    }
    return points_;
}

// Projects afresh, so changes that a caller made to the points are lost.
bool ProjectedOutline::contains(core::vector2di tap) {
    if (!box_.isPointInside(toFloat(tap))) return false;
    projectPoints();
    polygon_.clear();
    for (u32 i = 0; i < points_.size(); ++i) polygon_.push_back(toDouble(points_[i]));
    return isInsidePolygon(polygon_, toDouble(toFloat(tap)));
}

// The modulo joins the last point to the first. An outline that surrounds the whole view without
// crossing it gives false, as does an empty one.
bool ProjectedOutline::isAnyEdgeInView(int margin) const {
    const core::dimension2di size = projection_->getSize();
    for (u32 i = 0; i < points_.size(); ++i) {
        core::vector2di from = roundToPixel(points_[i]), to = roundToPixel(points_[(i + 1) % points_.size()]);
        if (clipline(from.X, from.Y, to.X, to.Y, -margin, size.Width + margin, -margin, size.Height + margin))
            return true;
    }
    return false;
}
