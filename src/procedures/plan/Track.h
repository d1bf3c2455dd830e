#pragma once

#include <algorithm>
#include <cmath>
#include <optional>

#include "foundation/geo/aviation.h"
#include "foundation/geo/geodesy.h"
#include "foundation/geo/units.h"

/// The aircraft's movement without implausible measurements. Time is distance over ground speed: a recording
/// may be played faster. When the position was lost, begin a new track: the aircraft may be anywhere.
class Track {
public:
    /// Once a frame. The altitude is in metres, and none while it isn't known. A ground speed that isn't a
    /// number is unknown.
    void update(const ChartPosition& position, std::optional<double> altitude, double groundSpeedKnots) {
        constexpr double jitterKnots = 10;
        const double knots = std::isnan(groundSpeedKnots) ? 100 : std::max(groundSpeedKnots, jitterKnots);
        isFast_ = knots > slowestFlightKnots;
        const double way = last_ ? calcDistance2(*last_, position) : 0;
        last_ = position;
        seconds_ = std::min(way / (knots * metresPerSecondPerKnot), doubtfulSeconds);
        // Where reports are rare or the speed is told too low, each step is long.
        constexpr double farther = 2;
        const bool hasJumped = seconds_ == doubtfulSeconds && way > farther * lastWay_;
        if (hasJumped) secondsHere_ = seconds_ = 0;
        if (way > 0) lastWay_ = way;
        secondsHere_ += seconds_;
        updateAltitude(isSure() ? altitude : std::nullopt);
    }

    /// Since the last update.
    double getSeconds() const { return seconds_; }
    bool isFast() const { return isFast_; }
    /// False for some seconds of flight after the position has jumped: a wrong one is left within a moment.
    bool isSure() const { return secondsHere_ >= doubtfulSeconds; }
    /// Changes no faster than an aircraft climbs, so that a single wrong measurement hardly counts.
    std::optional<double> getAltitude() const { return altitude_; }

private:
    static constexpr double doubtfulSeconds = 3;

    void updateAltitude(std::optional<double> measured) {
        // The first ones after a silence may be wrong.
        constexpr double settledSeconds = 1.5, steepest = 15;  // metres per second
        secondsMeasured_ = measured ? secondsMeasured_ + seconds_ : 0;
        const double farthest = steepest * seconds_;
        if (secondsMeasured_ < settledSeconds)
            altitude_.reset();
        else
            altitude_ =
                altitude_ ? std::clamp(*measured, *altitude_ - farthest, *altitude_ + farthest) : *measured;
    }

    std::optional<ChartPosition> last_;
    double lastWay_ = 0;  // metres between the last two positions
    std::optional<double> altitude_;
    double secondsMeasured_ = 0;  // since it was unknown
    double seconds_ = 0;
    double secondsHere_ = doubtfulSeconds;  // since it has jumped
    bool isFast_ = false;
};
