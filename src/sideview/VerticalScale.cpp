#include "sideview/VerticalScale.h"

#include <algorithm>

#include "terrain/PointCall.h"

double VerticalScale::fit(const PointCall& call, std::optional<double> aircraftAltitude) {
    constexpr double aboveAircraftMetres = 300, leastRangeMetres = 1;
    double top = std::max(maxAltitude_, call.maxHeight + 0.5 * (call.maxHeight - call.minHeight));
    if (aircraftAltitude) top = std::max(top, *aircraftAltitude + aboveAircraftMetres);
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
    if (const std::optional<double> spread = fingers_.getSpread())
        setMaxAltitude(pinchStartMaxAltitude_ / *spread);
}
