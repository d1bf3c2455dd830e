#pragma once

#include <algorithm>
#include <optional>

#include "foundation/geo/geodesy.h"
#include "foundation/geo/units.h"

/// The altitude of an aircraft, which climbs no faster than one can: a single wrong measurement raises it
/// little.
class SteadyAltitude {
public:
    /// Once a frame. Returns metres. A ground speed that isn't a number is unknown.
    double update(const ChartPosition& position, double altitudeMetres, double groundSpeedKnots) {
        constexpr double steepestClimb = 15, usualKnots = 100;  // metres per second
        const double knots = groundSpeedKnots > 1 ? groundSpeedKnots : usualKnots;
        const double seconds = last_ ? calcDistance2(*last_, position) / (knots * metresPerSecondPerKnot) : 0;
        altitude_ = last_ ? std::min(altitudeMetres, altitude_ + steepestClimb * seconds) : altitudeMetres;
        last_ = position;
        return altitude_;
    }

private:
    std::optional<ChartPosition> last_;
    double altitude_ = 0;
};
