#pragma once

#include <algorithm>
#include <cmath>
#include <limits>
#include <optional>
#include <utility>

#include "foundation/geo/geodesy.h"
#include "foundation/geo/units.h"

/// The altitude of an aircraft without what only a single wrong measurement tells.
class SteadyAltitude {
public:
    /// Once a frame. Answers after each two seconds of flight, with the lowest altitude of these. A ground
    /// speed that isn't a number is unknown.
    std::optional<double> update(const ChartPosition& position, double altitudeMetres,
                                 double groundSpeedKnots) {
        constexpr double seconds = 2, slowestKnots = 30, usualKnots = 100;
        const double knots =
            std::isnan(groundSpeedKnots) ? usualKnots : std::max(groundSpeedKnots, slowestKnots);
        lowest_ = std::min(lowest_, altitudeMetres);
        if (calcDistance2(begin_, position) < seconds * knots * metresPerSecondPerKnot) return std::nullopt;
        begin_ = position;
        return std::exchange(lowest_, altitudeMetres);
    }

private:
    ChartPosition begin_;
    double lowest_ = std::numeric_limits<double>::max();  // since then, in metres
};
