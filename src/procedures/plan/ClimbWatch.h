#pragma once

#include <algorithm>
#include <limits>
#include <optional>

#include "foundation/geo/geodesy.h"
#include "foundation/geo/units.h"
#include "procedures/course/courseLists.h"

/// Tells when an aircraft climbs away from the altitude that it is told. Altitudes are in metres.
class ClimbWatch {
public:
    /// Once a frame. The altitude to which the course has to follow, if any. A ground speed that isn't a
    /// number is unknown.
    std::optional<double> update(const ChartPosition& position, double altitude, double groundSpeedKnots,
                                 double toldAltitude) {
        constexpr double wellAbove = 200 * metresPerFoot, leastClimb = 100 * metresPerFoot, levelSeconds = 10;
        const double knots = groundSpeedKnots > 1 ? groundSpeedKnots : 100;
        const double seconds = last_ ? calcDistance2(*last_, position) / (knots * metresPerSecondPerKnot) : 0;
        // No aircraft climbs faster: a single wrong measurement must not count for long.
        constexpr double steepestClimb = 15;
        altitude_ = last_ ? std::min(altitude, altitude_ + steepestClimb * seconds) : altitude;
        last_ = position;

        const double climbed = altitude_ - turn_;
        if (climbed >= (isRising_ ? levelThresholdMetres : leastClimb)) {
            isRising_ = true;
            secondsLevel_ = 0;
            turn_ = altitude_;
        }
        secondsLevel_ += seconds;
        if (climbed < -levelThresholdMetres || secondsLevel_ > levelSeconds) isRising_ = isFollowed_ = false;
        if (!isRising_) turn_ = std::min(turn_, altitude_);
        isFollowed_ |= isRising_ && altitude_ - toldAltitude > wellAbove;
        return isFollowed_ && altitude_ > toldAltitude ? std::optional(altitude_) : std::nullopt;
    }
    bool isFollowed() const { return isFollowed_; }

private:
    std::optional<ChartPosition> last_;
    double altitude_ = 0;
    bool isRising_ = false;                             // the aircraft, for 100 ft or more
    bool isFollowed_ = false;                           // by the course, until the climb ends
    double secondsLevel_ = 0;                           // of flight, since it has risen last
    double turn_ = std::numeric_limits<double>::max();  // where it was then, or the lowest since a climb
};
