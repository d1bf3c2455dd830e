#pragma once

#include <algorithm>
#include <cmath>
#include <limits>
#include <optional>
#include <vector>

#include "foundation/geo/geodesy.h"
#include "foundation/geo/units.h"
#include "procedures/course/courseLists.h"

/// Tells when an aircraft climbs away from the altitude that it is told, and when it has come back to one
/// from which it has climbed. Altitudes are in metres.
class ClimbWatch {
public:
    /// Once a frame. The altitude that the aircraft has taken instead of the told one, if any. A ground speed
    /// that isn't a number is unknown.
    std::optional<double> update(const ChartPosition& position, double altitude, double groundSpeedKnots,
                                 double toldAltitude) {
        const double knots = groundSpeedKnots > 1 ? groundSpeedKnots : 100;
        const double seconds = last_ ? calcDistance2(*last_, position) / (knots * metresPerSecondPerKnot) : 0;
        // No aircraft climbs faster: a single wrong measurement must not count for long.
        constexpr double steepestClimb = 15;
        altitude_ = last_ ? std::min(altitude, altitude_ + steepestClimb * seconds) : altitude;
        last_ = position;

        const bool wasFollowed = isFollowed_;
        watchClimb(seconds, toldAltitude);
        if (isFollowed_ && !wasFollowed) left_.push_back(toldAltitude);
        if (isFollowed_ && altitude_ > toldAltitude) return altitude_;
        return findReturn(seconds, toldAltitude);
    }
    bool isFollowed() const { return isFollowed_; }

private:
    static constexpr double leastClimb = 100 * metresPerFoot;

    void watchClimb(double seconds, double toldAltitude) {
        constexpr double wellAbove = 200 * metresPerFoot, levelSeconds = 10;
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
    }

    /// Only who stays there has come back: a downdraft takes an aircraft lower, too.
    std::optional<double> findReturn(double seconds, double toldAltitude) {
        constexpr double secondsToStay = 60;
        while (!left_.empty() && left_.back() > toldAltitude - leastClimb) left_.pop_back();
        const auto back = std::ranges::find_if(
            left_, [this](double metres) { return std::abs(metres - altitude_) < leastClimb; });
        secondsBack_ = back == left_.end() ? 0 : secondsBack_ + seconds;
        return secondsBack_ > secondsToStay ? std::optional(*back) : std::nullopt;
    }

    std::optional<ChartPosition> last_;
    double altitude_ = 0;
    bool isRising_ = false;                             // the aircraft, for 100 ft or more
    bool isFollowed_ = false;                           // by the course, until the climb ends
    double secondsLevel_ = 0;                           // of flight, since it has risen last
    double turn_ = std::numeric_limits<double>::max();  // where it was then, or the lowest since a climb
    std::vector<double> left_;                          // what it was told before each climb, from the lowest
    double secondsBack_ = 0;                            // of flight, at one of those
};
