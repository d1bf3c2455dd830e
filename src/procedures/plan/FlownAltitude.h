#pragma once

#include <algorithm>
#include <cmath>
#include <limits>
#include <utility>

#include "foundation/geo/units.h"
#include "procedures/course/courseLists.h"
#include "procedures/plan/Track.h"

/// How high the aircraft flies, and whether it climbs or stays there, whatever the plan. In metres and
/// seconds of flight. Gusts are no climb.
class FlownAltitude {
public:
    static constexpr double near = 100 * metresPerFoot;
    static constexpr double longerThanSlowClimb = 180;  // seconds; no longer time is counted

    /// Once a frame in which the altitude is known.
    void update(const Track& track) {
        altitude_ = *track.getAltitude();
        watchClimb(track);
        watchLevel(track);
    }

    double get() const { return altitude_; }
    bool isNear(double metres) const { return std::abs(metres - altitude_) < near; }

    bool isRising() const { return isRising_; }
    /// The same, but also for who has only just begun, or is lifted by a gust.
    bool mayRise() const { return mayRise_; }
    double getSecondsSinceRise() const { return secondsSinceRise_; }
    /// True once for each climb.
    bool hasBegunToRise() { return std::exchange(hasBegun_, false); }
    /// A climb begins, though nobody sees it yet.
    void expectRise() { secondsSinceRise_ = 0; }

    /// For how long he has been near an altitude. Below clouds nobody holds his height exactly: that takes
    /// half as long again to be believed.
    double getLevelSeconds() const {
        return std::max(levelSeconds_, !isRising_ && isNear(rough_) ? roughSeconds_ / 1.5 : 0);
    }

private:
    void watchClimb(const Track& track) {
        constexpr double longestPause = 20, noError = 10;
        const double climbed = altitude_ - top_;
        if (climbed >= (isRising_ ? levelThresholdMetres : near)) {
            hasBegun_ |= !isRising_;
            isRising_ = true;
            secondsSinceRise_ = 0;
            top_ = altitude_;
        }
        secondsSinceRise_ += track.getSeconds();
        if (climbed < -levelThresholdMetres || secondsSinceRise_ > longestPause) isRising_ = false;
        if (!isRising_) top_ = std::min(top_, altitude_);
        mayRise_ = isRising_ || (track.isFast() && climbed >= noError);
    }

    /// Nobody holds his height exactly, and satellites err. Who leaves it by 100 ft more begins anew. A roll
    /// is no flight.
    void watchLevel(const Track& track) {
        const double last = std::exchange(level_, std::clamp(level_, altitude_ - near, altitude_ + near));
        const double lost = std::abs(level_ - last) / near * longerThanSlowClimb;
        const double rest = std::clamp(levelSeconds_ - lost, 0., longerThanSlowClimb);
        levelSeconds_ = track.isFast() ? rest + track.getSeconds() : 0;

        if (!track.isFast() || std::abs(altitude_ - rough_) > 2 * near) {
            rough_ = altitude_;
            roughSeconds_ = 0;
        }
        roughSeconds_ += track.getSeconds();
    }

    double altitude_ = 0;
    double top_ = std::numeric_limits<double>::max();  // of the climb, or the lowest since
    double secondsSinceRise_ = 0;
    bool isRising_ = false, mayRise_ = false, hasBegun_ = false;
    double level_ = 0, levelSeconds_ = 0, rough_ = 0, roughSeconds_ = 0;
};
