// From top to bottom: with which altitude a leg begins, what the pilot is told on it, how that changes when
// he flies otherwise, and how he is seen to do so.

#include "procedures/plan/ToldAltitude.h"

#include <algorithm>
#include <cmath>

#include "procedures/course/courseLists.h"
#include "procedures/plan/Track.h"

/// Whether the leg leads from one altitude that the plan sets to another.
static bool isCommanded(const IProcedure& leg, const IProcedure::Begin& begin) {
    return begin.isPlanned && leg.getPlannedAltitude() != IProcedure::autoAltitude;
}

void ToldAltitude::keepSafe(const IProcedure& missed) {
    if (missed.getType() == IProcedure::TYPE_APPROACH)
        begin_.altitude = std::max(begin_.altitude, missed.getNextBegin(begin_).altitude);
}

/// A leg without an altitude keeps the last one that was set before it, unless the aircraft is higher.
double ToldAltitude::lead(IProcedure& leg, double altitude, const Begin& begin) {
    const double least = std::min(begin.altitude, leg.getPlannedAltitude());
    const double metres = isCommanded(leg, begin) ? begin.altitude : std::max(altitude, least);
    const bool startsThere = !leg.isBeforePlanned() || leg.getCourseList().front().altitude == metres;
    return startsThere ? IProcedure::lowestAltitude : leg.leadFrom(metres);
}

void ToldAltitude::restart(double least) {
    least_ = least;
    hasClimbedAway_ = false;
}

/// The course's altitude; but what he has climbed to he keeps until the course sinks.
void ToldAltitude::tell(IProcedure& leg) {
    const double course = leg.commandedAltitude * metresPerFoot;
    hasClimbedAway_ = hasClimbedAway_ && leg.missesDescent;
    if (leg.closestGradient < 0 && !hasClimbedAway_ && !leg.joinsClimb()) least_ = IProcedure::lowestAltitude;
    if (least_ <= course) return;
    leg.altitudeDeviation -= (least_ - course) / metresPerFoot;
    leg.commandedAltitude = least_ / metresPerFoot;
}

bool ToldAltitude::follow(IProcedure& leg, const Track& track) {
    begin_.altitude = leg.commandedAltitude * metresPerFoot;
    if (!track.getAltitude()) return false;
    altitude_ = *track.getAltitude();
    watchClimb(track.getSeconds());
    watchLevelFlight(track.isFast() ? track.getSeconds() : 0);
    const std::optional<double> taken = findTaken();
    const bool isAhead = stayAhead(leg);
    return (taken && leadOn(leg, *taken)) || isAhead;
}

/// Who is ahead of a climb that the plan sets stays there, up to where that leads.
bool ToldAltitude::stayAhead(const IProcedure& leg) {
    const bool isAhead = isFollowing_ || altitude_ - begin_.altitude > wellAbove;
    const double reached = std::min(altitude_, leg.getPlannedTop());
    if (!isAhead || leg.closestGradient <= 0 || reached <= begin_.altitude) return false;
    least_ = reached;
    return true;
}

/// Where the plan leaves the altitude open, the course leads on from this one. Where it sets it, he only
/// keeps what he has climbed to, and a descent goes on without him.
bool ToldAltitude::leadOn(IProcedure& leg, double metres) {
    if (!leg.isBeforePlanned()) {
        least_ = std::min(metres, leg.getPlannedTop());
        hasClimbedAway_ = leg.closestGradient < 0;
        return true;
    }
    if (isCommanded(leg, begin_) || leg.isAlmostPlanned()) return false;
    least_ = leg.leadFrom(metres);
    return true;
}

/// The altitude that he has taken instead of the told one, if any: a climb, one that he had kept before, or a
/// much lower one that he has chosen.
std::optional<double> ToldAltitude::findTaken() {
    const double told = begin_.altitude;
    if (isHere(told)) reached_ = told;
    if (isFollowing_ && altitude_ > told) return altitude_;

    constexpr double longerThanTakeOff = 20, longerThanTrough = 60, longerThanSlowClimb = 180;  // seconds
    if (secondsLevel_ < longerThanTakeOff) return std::nullopt;
    while (!kept_.empty() && kept_.back() > told - leastClimb) kept_.pop_back();
    if (isHere(told)) {
        kept_.push_back(told);
        return std::nullopt;
    }
    const bool wasThere = told < reached_ + leastClimb;
    constexpr double wellBelow = 500 * metresPerFoot;  // deeper than sinking air takes him
    if (secondsLevel_ < longerThanTrough) return std::nullopt;
    if (altitude_ < told - wellBelow && (wasThere || secondsLevel_ > longerThanSlowClimb)) return altitude_;
    const auto former = std::ranges::find_if(kept_, [this](double metres) { return isHere(metres); });
    return former == kept_.end() ? std::nullopt : std::optional(*former);
}

void ToldAltitude::watchClimb(double seconds) {
    constexpr double levelSeconds = 20;
    const double climbed = altitude_ - turn_;
    if (climbed >= (isRising_ ? levelThresholdMetres : leastClimb)) {
        isRising_ = true;
        secondsSinceRise_ = 0;
        turn_ = altitude_;
    }
    secondsSinceRise_ += seconds;
    if (climbed < -levelThresholdMetres || secondsSinceRise_ > levelSeconds) isRising_ = isFollowing_ = false;
    if (!isRising_) turn_ = std::min(turn_, altitude_);
    isFollowing_ |= isRising_ && altitude_ - begin_.altitude > wellAbove;
}

void ToldAltitude::watchLevelFlight(double seconds) {
    constexpr double levelMetres = 60 * metresPerFoot;
    if (std::abs(altitude_ - level_) > levelMetres) {
        level_ = altitude_;
        secondsLevel_ = 0;
    }
    secondsLevel_ += seconds;
}
