#include "sideview/ProfileFrame.h"

#include <algorithm>

double ProfileFrame::getY(double altitude) const {
    constexpr double farOutside = 1e6;
    const double height = area.getHeight();
    return std::clamp(height - (altitude - bottomAltitude) * height / altitudeRange, -farOutside, farOutside);
}

double ProfileFrame::getAltitude(double y) const {
    return bottomAltitude + (area.getHeight() - y) * altitudeRange / area.getHeight();
}

irr::core::vector2d<double> ProfileFrame::getHandle(const PointCall& call,
                                                    const PointCall::AltitudeMarker& marker) const {
    const bool isAutomatic = marker.altitude == PointCall::AltitudeMarker::automatic;
    return {getX(marker.sample), getY(isAutomatic ? call.altitudes[marker.sample] : marker.altitude)};
}
