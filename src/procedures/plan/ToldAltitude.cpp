// From top to bottom: with which altitude a leg begins, what the pilot is told on it, how that changes when
// he flies otherwise, and how he is seen to do so.

#include "procedures/plan/ToldAltitude.h"

#include <algorithm>
#include <cmath>

#include "procedures/course/courseLists.h"
#include "procedures/plan/Track.h"

/// Whether the leg leads from one altitude that the plan sets to another.
static bool isBetweenPlanned(const IProcedure& leg, const IProcedure::Begin& begin) {
    return begin.isPlanned && leg.getPlannedAltitude() != IProcedure::autoAltitude;
}

/// Returns the least that he is told on the way: nobody sinks to begin a climb.
static double leadFrom(IProcedure& leg, double metres) {
    leg.leadFrom(metres);
    return leg.joinsClimb() ? std::min(metres, leg.getPlannedAltitude()) : IProcedure::lowestAltitude;
}

/// A leg without an altitude keeps the last one that was set before it, unless the aircraft is higher.
double ToldAltitude::beginLeg(IProcedure& leg, double altitude, const Begin& begin) {
    const double kept = std::min(begin.altitude, leg.getPlannedAltitude());
    const double metres = isBetweenPlanned(leg, begin) ? begin.altitude : std::max(altitude, kept);
    const bool startsThere = !leg.isBeforePlanned() || leg.getCourseList().front().altitude == metres;
    return startsThere ? IProcedure::lowestAltitude : leadFrom(leg, metres);
}

void ToldAltitude::restart(double leastTold) {
    leastTold_ = leastTold;
    hasClimbedAway_ = false;
}

void ToldAltitude::keepSafe(const IProcedure& missed) {
    if (missed.getType() == IProcedure::TYPE_APPROACH)
        begin_.altitude = std::max(begin_.altitude, missed.getNextBegin(begin_).altitude);
}

/// What he has climbed to he keeps until the course sinks, or he does by himself behind a runway.
void ToldAltitude::applyTo(IProcedure& leg) {
    const double course = leg.commandedAltitude * metresPerFoot;
    hasClimbedAway_ = hasClimbedAway_ && leg.fliesAway;
    const bool isInDescent = leg.closestGradient < 0 && !hasClimbedAway_ && !leg.joinsClimb();
    const bool hasComeDown = leg.isBehindRunway() && (isHere(course) || altitude_ < told_ - wellBelow);
    if (isInDescent || hasComeDown) leastTold_ = IProcedure::lowestAltitude;
    if (leastTold_ <= course) return;
    leg.altitudeDeviation -= (leastTold_ - course) / metresPerFoot;
    leg.commandedAltitude = leastTold_ / metresPerFoot;
}

bool ToldAltitude::follow(IProcedure& leg, const Track& track) {
    told_ = begin_.altitude = leg.commandedAltitude * metresPerFoot;
    if (!track.getAltitude()) return false;
    altitude_ = *track.getAltitude();
    watchClimb(track.getSeconds());
    watchLevelFlight(track.isFast() ? track.getSeconds() : 0);
    rememberLevel();
    const bool isAhead = keepReached(leg);
    const std::optional<double> taken = findTaken();
    return (taken && accept(leg, *taken)) || isAhead;
}

/// Where the course doesn't sink nobody is led down. He keeps the told altitude that he has reached, and a
/// higher one ahead of a climb, up to where that leads, or above a runway on which he can't land from there.
bool ToldAltitude::keepReached(const IProcedure& leg) {
    constexpr double tooHighToLand = 500 * metresPerFoot;
    const bool mayBeAhead =
        leg.closestGradient > 0 ||
        (leg.isBehindRunway() && altitude_ - leg.getCourseList().back().altitude > tooHighToLand);
    const bool isAhead = mayBeAhead && altitude_ > told_ + (isClimbingAway_ ? 0 : wellAbove);
    if (leg.closestGradient < 0 || !(isAhead || isHere(told_))) return false;
    leastTold_ = isAhead ? std::max(told_, std::min(altitude_, leg.getPlannedTop())) : told_;
    return leastTold_ > told_;
}

/// Where the plan leaves the altitude open, the course leads on from this one. Where it sets it, he only
/// keeps what he has climbed to, and a descent goes on without him.
bool ToldAltitude::accept(IProcedure& leg, double taken) {
    if (!leg.isBeforePlanned()) {
        leastTold_ = std::min(taken, leg.getPlannedTop());
        hasClimbedAway_ = leg.closestGradient < 0;
        return true;
    }
    if (isBetweenPlanned(leg, begin_) || leg.isAlmostPlanned()) {
        const bool hasComeDown = taken < leastTold_;
        if (hasComeDown) leastTold_ = IProcedure::lowestAltitude;
        return hasComeDown;
    }
    leastTold_ = leadFrom(leg, taken);
    return true;
}

/// The altitude that he has taken instead of the told one, if any: a climb, a much lower one that he has
/// chosen, or one that he had kept before.
std::optional<double> ToldAltitude::findTaken() const {
    if (isClimbingAway_ && altitude_ > told_) return altitude_;
    constexpr double longerThanTrough = 60, longerThanSlowClimb = 180;  // seconds
    if (isHere(told_) || secondsLevel_ < longerThanTrough) return std::nullopt;
    const bool wasThere = told_ < reached_ + leastClimb;
    if (altitude_ < told_ - wellBelow && (wasThere || secondsLevel_ > longerThanSlowClimb)) return altitude_;
    const auto former = std::ranges::find_if(levels_, [this](double metres) { return isHere(metres); });
    return former == levels_.end() ? std::nullopt : std::optional(*former);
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
    if (climbed < -levelThresholdMetres || secondsSinceRise_ > levelSeconds)
        isRising_ = isClimbingAway_ = false;
    if (!isRising_) turn_ = std::min(turn_, altitude_);
    isClimbingAway_ |= isRising_ && altitude_ - told_ > wellAbove;
}

void ToldAltitude::watchLevelFlight(double seconds) {
    constexpr double levelMetres = 60 * metresPerFoot;
    if (std::abs(altitude_ - level_) > levelMetres) {
        level_ = altitude_;
        secondsLevel_ = 0;
    }
    secondsLevel_ += seconds;
}

void ToldAltitude::rememberLevel() {
    if (isHere(told_)) reached_ = told_;
    constexpr double longerThanTakeOff = 20;  // seconds
    if ((isClimbingAway_ && altitude_ > told_) || secondsLevel_ < longerThanTakeOff) return;
    while (!levels_.empty() && levels_.back() > told_ - leastClimb) levels_.pop_back();
    if (isHere(told_)) levels_.push_back(told_);
}
