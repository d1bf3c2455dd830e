/*
 * Carries a label box between the chart and the solver's pixels. A box starts at an estimated
 * place, hands the solver a rectangle, and later turns the solved middle back into a chart
 * position. Both conversions need the same frame, or the box would land elsewhere.
 */
#include "map2d/labels/RGDContent.h"

#include <cmath>

#include "foundation/geo/geodesy.h"
#include "foundation/math/angles.h"
#include "map2d/labels/ConcurrentRectangleGradientDescent.h"

RGDContent::RGDContent(const LabelPlace& place, irr::core::dimension2du size, const Frame& frame)
    : place_(place), size_(size), labelPosition_(place.anchor) {
    if (place.side == LabelPlace::Side::None) return;
    // A bearing from north, so the map's rotation is added to the angle on the screen. With an
    // anchor 20 high, a box 30 high and 2 metres per pixel the middle lies 50 metres away.
    const double bearing = getScreenAngle(frame) + frame.rotationDeg / degreesPerRadian;
    const double metres = (place.anchorHeight + size.Height) / 2 * frame.metresPerPixel;
    labelPosition_ =
        Vector3df642ChartPosition(place.anchor, {std::sin(bearing) * metres, 0, std::cos(bearing) * metres});
}

// On a map turned by 90 degrees, a label to the east of its anchor (90, OfMap) gets 0, which is
// above it on the screen.
double RGDContent::getScreenAngle(const Frame& frame) const {
    const double turned = place_.side == LabelPlace::Side::OfMap ? frame.rotationDeg : 0;
    return (place_.angle - turned) / degreesPerRadian;
}

void RGDContent::calculateRGDRect(ConcurrentRectangleGradientDescent& solver, const Frame& frame) {
    // Cleared first, so that a box turned away by a running solver keeps its position in
    // backAnnotatePosition().
    solverRectangle_ = nullptr;
    if (solver.isRunning()) return;
    const auto anchor = ChartPosition2Vector3df64(frame.centre, place_.anchor) / frame.metresPerPixel;
    const double c = std::cos(frame.rotationDeg / degreesPerRadian);
    const double s = std::sin(frame.rotationDeg / degreesPerRadian);
    // Turns east and north into right and down. At a rotation of 90 degrees, a point 100 pixels
    // east of the centre comes to (0, -100), straight above it.
    const irr::core::vector2d<double> centre(anchor.X * c - anchor.Z * s, -(anchor.Z * c + anchor.X * s));
    const irr::core::vector2d<double> half(size_.Width / 2.0, size_.Height / 2.0);
    // The solver keeps a pointer to this limit, so it has to be a member. It is as large as the
    // box, which therefore ends up on its anchor at any angle.
    solverLimit_ = {centre - half, centre + half};
    solverRectangle_ = solver.getRectangleGradientDescent().addRectangle({
        .x = centre.X,
        .y = centre.Y,
        .width = static_cast<double>(size_.Width),
        .height = static_cast<double>(size_.Height),
        .angle = getScreenAngle(frame),
        .anchorWidth = place_.anchorWidth,
        .anchorHeight = place_.anchorHeight,
        .limit = place_.side == LabelPlace::Side::None ? &solverLimit_ : nullptr,
    });
}

void RGDContent::backAnnotatePosition(const Frame& frame) {
    if (!solverRectangle_) return;
    const auto middle = solverRectangle_->box.getCenter() * frame.metresPerPixel;
    const double c = std::cos(frame.rotationDeg / degreesPerRadian);
    const double s = std::sin(frame.rotationDeg / degreesPerRadian);
    // The same formula as in calculateRGDRect(), which is its own inverse: (0, -100) at 90 degrees
    // becomes 100 east and 0 north again.
    labelPosition_ = Vector3df642ChartPosition(
        frame.centre, {middle.X * c - middle.Y * s, 0, -(middle.Y * c + middle.X * s)});
}
