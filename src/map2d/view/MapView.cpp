/*
 * Turns the aircraft's position, offsets, zoom and panel into the box of the world that is shown,
 * and a projection for it. The span in degrees has to be calculated first, as the placing of the
 * box builds on it; recalculate() keeps that order. The projection is north up in every mode, and
 * track up is a rotation applied to its points afterwards.
 */
#include "map2d/view/MapView.h"

#include <algorithm>
#include <cmath>

#include "foundation/geo/geodesy.h"
#include "foundation/math/angles.h"

using namespace irr;

constexpr double initialScreenHeightMetres = 83396.20525904474;  // three quarters of a degree
constexpr double resolutionMetresPerDegree = 111194.9403599124;
constexpr double widestViewDeg = 180;

MapView::MapView(core::dimension2di screen, int margin, int turnMargin)
    : zoom(screen.Height / initialScreenHeightMetres),
      screen_(screen),
      margin_(margin),
      turnMargin_(turnMargin),
      panel_({0, 0}, screen) {
    recalculate();
}

double MapView::getPanelAreaFraction() const {
    // Multiplied as doubles, because an integer division would give 0 for any panel smaller than
    // the screen.
    return double{1} * getWidth() * getHeight() / (double{1} * screen_.Width * screen_.Height);
}

void MapView::setTrack(double degrees) {
    track_ = degrees;
    cosine_ = std::cos(degrees / degreesPerRadian);
    sine_ = std::sin(degrees / degreesPerRadian);
}

void MapView::calculateResolutionParameters() {
    heightDeg_ = getHeight() / zoom / metresPerDegree;
    // Keeps the cosine below well above zero near a pole. The lower limit of 0 keeps the clamp's
    // range valid for views higher than 179.8 degrees.
    const double highest = std::max(89.9 - heightDeg_ / 2, 0.0);
    const double latitude = std::clamp(position.latitude + settledOffset.Y + dragOffset.Y, -highest, highest);
    // At latitude 60 the cosine is 0.5, so the same metres span twice as many degrees of
    // longitude.
    widthDeg_ =
        std::min(getWidth() / zoom / std::cos(latitude / degreesPerRadian) / metresPerDegree, widestViewDeg);
    metresPerPixel_ = heightDeg_ * resolutionMetresPerDegree / getHeight();
}

void MapView::calculateViewPortParameters() {
    const PanOffset offset = settledOffset + dragOffset;
    GeoBox bounds{Angle180(position.longitude + offset.X - widthDeg_ / 2),
                  position.latitude + offset.Y + heightDeg_ / 2, widthDeg_, heightDeg_};

    const auto diagonal =
        ChartPosition2Vector3df64({bounds.west, bounds.north}, {bounds.west + widthDeg_, bounds.getSouth()});
    viewArea_ = std::abs(diagonal.X * diagonal.Z);
    // A panel on half the screen that shows half a square degree gives 1.
    degArea_ = widthDeg_ * heightDeg_ / getPanelAreaFraction();

    // Keeps both edges within the highest latitude; if the view is too high for that, the southern
    // edge wins. A free map 2 degrees high with its north at 90 is put at 89, and 1 degree is
    // taken from the offset in use, so that no unseen excess remains.
    const double north =
        std::max(std::min(bounds.north, GeoBox::highestLatitude), heightDeg_ - GeoBox::highestLatitude);
    // Not while it follows: one false fix at a pole would leave the aircraft off the map for good.
    if (isFree()) (dragOffset == PanOffset() ? settledOffset : dragOffset).Y += north - bounds.north;
    bounds.north = north;
    projection_ = Projection(bounds, panel_.getSize(), margin_);
}

void MapView::recalculate() {
    calculateResolutionParameters();
    calculateViewPortParameters();
}

GeoBox MapView::getTurnBounds(int margin) const {
    // The turning point lies a quarter of the height below the panel's middle, and no corner is
    // further from that middle than half the diagonal. A panel of 800 by 600 without margin gives
    // 500 + 150 = 650, which covers it at any track.
    const double radius = margin + std::hypot(getWidth(), getHeight()) / 2 + getHeight() / 4.0;
    return projection_.getBounds().grown((radius - getWidth() / 2.0) * projection_.getLonPerPixel(),
                                         (radius - getHeight() / 2.0) * projection_.getLatPerPixel());
}

GeoBox MapView::getVisibleBounds() const {
    return isTrackUp() ? getTurnBounds(turnMargin_) : projection_.getExtendedBounds();
}

bool MapView::doesCoverScreen(ChartPosition northWest, ChartPosition southEast) const {
    return GeoBox::between(northWest, southEast)
        .encloses(isTrackUp() ? getTurnBounds(0) : projection_.getBounds());
}

// At track 90, a point 100 pixels east of the middle is seen 100 pixels above the turning point.
core::vector2df MapView::turn(core::vector2df point) const {
    if (!isTrackUp()) return point;
    const core::vector2df from = point - getMiddle();
    return {static_cast<float>(getWidth() / 2.0 + cosine_ * from.X + sine_ * from.Y),
            static_cast<float>(getHeight() * 0.75 - sine_ * from.X + cosine_ * from.Y)};
}

// The inverse of turn(): it takes off the shift first, then rotates the other way.
core::vector2df MapView::turnBack(core::vector2df seen) const {
    if (!isTrackUp()) return seen;
    const double dx = seen.X - getWidth() / 2.0, dy = seen.Y - getHeight() * 0.75;
    return getMiddle() + core::vector2df(static_cast<float>(cosine_ * dx - sine_ * dy),
                                         static_cast<float>(sine_ * dx + cosine_ * dy));
}

// Moving the picture right brings the west into view, hence the minus: 200 of 800 pixels at a span
// of 2 degrees give -0.5.
PanOffset MapView::toPanOffset(double right, double down) const {
    return {-right / getWidth() * widthDeg_, down / getHeight() * heightDeg_};
}
