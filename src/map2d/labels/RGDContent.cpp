#include "map2d/labels/RGDContent.h"

#include <cmath>

#include "foundation/geo/geodesy.h"
#include "foundation/math/angles.h"
#include "map2d/labels/ConcurrentRectangleGradientDescent.h"

RGDContent::RGDContent(const LabelPlace& place, irr::core::dimension2du size, const Frame& frame)
    : place_(place), size_(size) {
    const double bearing = (place.angle + frame.rotationDeg) / degreesPerRadian;
    const double metres = (place.anchorHeight + size.Height) / 2 * frame.metresPerPixel;
    labelPosition_ =
        Vector3df642ChartPosition(place.anchor, {std::sin(bearing) * metres, 0, std::cos(bearing) * metres});
}

void RGDContent::calculateRGDRect(ConcurrentRectangleGradientDescent& solver, const Frame& frame) {
    solverRectangle_ = nullptr;
    if (solver.isRunning()) return;
    solverFrame_ = frame;
    const auto anchor = ChartPosition2Vector3df64(frame.centre, place_.anchor) / frame.metresPerPixel;
    const double c = std::cos(frame.rotationDeg / degreesPerRadian);
    const double s = std::sin(frame.rotationDeg / degreesPerRadian);
    solverRectangle_ = solver.getRectangleGradientDescent().addRectangle({
        .x = anchor.X * c - anchor.Z * s,
        .y = -(anchor.Z * c + anchor.X * s),
        .width = static_cast<double>(size_.Width),
        .height = static_cast<double>(size_.Height),
        .angle = place_.angle / degreesPerRadian,
        .anchorWidth = place_.anchorWidth,
        .anchorHeight = place_.anchorHeight,
    });
}

void RGDContent::backAnnotatePosition() {
    if (!solverRectangle_) return;
    const auto middle = solverRectangle_->box.getCenter() * solverFrame_.metresPerPixel;
    const double c = std::cos(solverFrame_.rotationDeg / degreesPerRadian);
    const double s = std::sin(solverFrame_.rotationDeg / degreesPerRadian);
    labelPosition_ = Vector3df642ChartPosition(
        solverFrame_.centre, {middle.X * c - middle.Y * s, 0, -(middle.Y * c + middle.X * s)});
}
