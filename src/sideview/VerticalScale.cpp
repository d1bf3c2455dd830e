/*
 * Keeps one altitude, the top edge of the side view. Each fit() raises it as far as ground,
 * aircraft and plan ask, up to a cap, and doesn't lower it. A pinch may set it too low; the next
 * fit() corrects that.
 */
#include "sideview/VerticalScale.h"

#include <algorithm>

#include "terrain/PointCall.h"

double VerticalScale::fit(const PointCall& call, std::optional<double> aircraftAltitude) {
    constexpr double aboveAircraftMetres = 300, leastRangeMetres = 1;
    constexpr double highestPlannedMetres = 20000;  // others are mistakes, and would flatten all else
    constexpr double planPart = 0.9;                // so that a handle dropped below that stays there
    double top = std::max(maxAltitude_, call.maxHeight + 0.5 * (call.maxHeight - call.minHeight));
    if (aircraftAltitude) top = std::max(top, *aircraftAltitude + aboveAircraftMetres);
    // With the lowest ground at 100 m, a plan of 1000 m asks for 100 + 900 / 0.9 = 1100 m.
    for (const double planned : call.altitudes)
        if (planned <= highestPlannedMetres)
            top = std::max(top, call.minHeight + (planned - call.minHeight) / planPart);
    setMaxAltitude(top);
    return std::max(maxAltitude_ - call.minHeight, leastRangeMetres);
}

void VerticalScale::setMaxAltitude(double metres) {
    constexpr double highestMetres = 121920;  // 400,000 ft
    maxAltitude_ = std::min(metres, highestMetres);
}

void VerticalScale::OnTouch(const engine::Touch& touch, const irr::core::recti& panel) {
    const TwoFingers::Change change = fingers_.processTouch(touch, panel);
    if (change == TwoFingers::Change::PinchBegan) pinchStartMaxAltitude_ = maxAltitude_;
    if (change != TwoFingers::Change::PinchMoved) return;
    // Divides the altitude stored when the pinch began, so that successive moves don't compound.
    if (const std::optional<double> spread = fingers_.getSpread())
        setMaxAltitude(pinchStartMaxAltitude_ / *spread);
}
