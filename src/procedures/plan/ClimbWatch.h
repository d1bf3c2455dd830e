#pragma once

#include <algorithm>
#include <cmath>
#include <limits>
#include <optional>
#include <vector>

#include "foundation/geo/units.h"
#include "procedures/course/courseLists.h"
#include "procedures/plan/Track.h"

/// Tells when an aircraft climbs away from the altitude that it is told, and when it has come back to one
/// that it had kept before, or chosen a much lower one. Altitudes are in metres.
class ClimbWatch {
public:
    /// Once a frame. The altitude that the aircraft has taken instead of the told one, if any.
    std::optional<double> update(const Track& track, double toldAltitude) {
        if (!track.getAltitude()) return std::nullopt;
        altitude_ = *track.getAltitude();
        if (isHere(toldAltitude)) reached_ = toldAltitude;
        watchClimb(track.getSeconds(), toldAltitude);
        watchLevelFlight(track.isFast() ? track.getSeconds() : 0);
        return isFollowed_ && altitude_ > toldAltitude ? altitude_ : findReturn(toldAltitude);
    }
    bool isFollowed() const { return isFollowed_; }
    /// Higher than gusts lift it, or still climbing from there.
    bool isAhead(double toldAltitude) const { return isFollowed_ || altitude_ - toldAltitude > wellAbove; }

private:
    static constexpr double leastClimb = 100 * metresPerFoot, wellAbove = 200 * metresPerFoot;

    bool isHere(double metres) const { return std::abs(metres - altitude_) < leastClimb; }

    void watchClimb(double seconds, double toldAltitude) {
        constexpr double levelSeconds = 20;
        const double climbed = altitude_ - turn_;
        if (climbed >= (isRising_ ? levelThresholdMetres : leastClimb)) {
            isRising_ = true;
            secondsSinceRise_ = 0;
            turn_ = altitude_;
        }
        secondsSinceRise_ += seconds;
        if (climbed < -levelThresholdMetres || secondsSinceRise_ > levelSeconds)
            isRising_ = isFollowed_ = false;
        if (!isRising_) turn_ = std::min(turn_, altitude_);
        isFollowed_ |= isRising_ && altitude_ - toldAltitude > wellAbove;
    }

    void watchLevelFlight(double seconds) {
        constexpr double levelMetres = 60 * metresPerFoot;
        if (std::abs(altitude_ - level_) > levelMetres) {
            level_ = altitude_;
            secondsLevel_ = 0;
        }
        secondsLevel_ += seconds;
    }

    std::optional<double> findReturn(double toldAltitude) {
        constexpr double longerThanTakeOff = 20, longerThanTrough = 60, longerThanSlowClimb = 180;  // seconds
        if (secondsLevel_ < longerThanTakeOff) return std::nullopt;
        while (!kept_.empty() && kept_.back() > toldAltitude - leastClimb) kept_.pop_back();
        if (isHere(toldAltitude)) {
            kept_.push_back(toldAltitude);
            return std::nullopt;
        }
        const bool wasThere = toldAltitude < reached_ + leastClimb;
        constexpr double wellBelow = 500 * metresPerFoot;  // deeper than sinking air takes him
        if (secondsLevel_ < longerThanTrough) return std::nullopt;
        if (altitude_ < toldAltitude - wellBelow && (wasThere || secondsLevel_ > longerThanSlowClimb))
            return altitude_;
        const auto former = std::ranges::find_if(kept_, [this](double metres) { return isHere(metres); });
        return former == kept_.end() ? std::nullopt : std::optional(*former);
    }

    double altitude_ = 0;
    bool isRising_ = false;                             // the aircraft, for 100 ft or more
    bool isFollowed_ = false;                           // by the course, until the climb ends
    double secondsSinceRise_ = 0;                       // of flight
    double turn_ = std::numeric_limits<double>::max();  // where it was then, or the lowest since a climb
    double level_ = 0;                                  // about where the aircraft flies
    double secondsLevel_ = 0;                           // of flight there
    double reached_ = std::numeric_limits<double>::lowest();  // of what it was told, the last
    std::vector<double> kept_;                                // as it was told, from the lowest
};
