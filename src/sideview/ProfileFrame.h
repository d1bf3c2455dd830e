#pragma once

#include <cstdint>

#include "foundation/irrlicht.h"
#include "terrain/PointCall.h"

/// Where samples and altitudes of a height profile lie in its area: pixels from the upper left corner, and
/// metres above mean sea level.
struct ProfileFrame {
    irr::core::recti area;  // in the window
    std::uint32_t sampleCount = 1;
    double bottomAltitude = 0;
    double altitudeRange = 1;

    double getX(std::uint32_t sample) const { return double{1} * sample / sampleCount * area.getWidth(); }
    /// What is far outside of the area comes nearer, so that it fits an int.
    double getY(double altitude) const;
    double getAltitude(double y) const;

    /// An automatic one sits on the planned altitude.
    irr::core::vector2d<double> getHandle(const PointCall& call,
                                          const PointCall::AltitudeMarker& marker) const;
};
