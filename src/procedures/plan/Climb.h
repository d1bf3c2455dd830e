#pragma once

#include <algorithm>
#include <limits>

#include "foundation/geo/units.h"
#include "procedures/course/courseLists.h"

/// Whether the aircraft climbs. Gusts are no climb.
class Climb {
public:
    /// Once a frame, in metres.
    void update(double altitude, double seconds) {
        constexpr double least = 100 * metresPerFoot, longestPause = 20;  // seconds
        const double climbed = altitude - top_;
        hasJustBegun_ = !isRising_ && climbed >= least;
        if (climbed >= (isRising_ ? levelThresholdMetres : least)) {
            isRising_ = true;
            secondsSinceRise_ = 0;
            top_ = altitude;
        }
        secondsSinceRise_ += seconds;
        if (climbed < -levelThresholdMetres || secondsSinceRise_ > longestPause) isRising_ = false;
        if (!isRising_) top_ = std::min(top_, altitude);
        constexpr double noError = 10;
        mayRise_ = isRising_ || climbed >= noError;
    }

    bool isRising() const { return isRising_; }
    /// The same, but also for who has only just begun, or is lifted by a gust.
    bool mayRise() const { return mayRise_; }
    /// In this frame he has been found to climb.
    bool hasJustBegun() const { return hasJustBegun_; }
    /// Of flight.
    double getSecondsSinceRise() const { return secondsSinceRise_; }

private:
    double top_ = std::numeric_limits<double>::max();  // of the climb, or the lowest since
    double secondsSinceRise_ = 0;
    bool isRising_ = false, mayRise_ = false, hasJustBegun_ = false;
};
