#include "sideview/VerticalScale.h"

#include <algorithm>
#include <cmath>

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

void VerticalScale::OnTouch(const engine::Touch& touch) {
    if (touch.kind == engine::Touch::Up) {
        touchDown_[touch.finger] = false;
    } else if (touch.kind == engine::Touch::Down) {
        touchDown_[touch.finger] = true;
        touchPos_[touch.finger] = touch.position;
        pinchStartDistance_ = getFingerDistance();
        pinchStartMaxAltitude_ = maxAltitude_;
    } else if (isPinching()) {
        constexpr double leastPixels = 4;
        touchPos_[touch.finger] = touch.position;
        if (std::min(pinchStartDistance_, getFingerDistance()) >= leastPixels)
            setMaxAltitude(pinchStartMaxAltitude_ * pinchStartDistance_ / getFingerDistance());
    }
}

double VerticalScale::getFingerDistance() const {
    return std::hypot(touchPos_[0].X - touchPos_[1].X, touchPos_[0].Y - touchPos_[1].Y);
}
