// From top to bottom: with which altitude a leg begins, what the pilot is told on it, how that changes when
// he flies otherwise, and how he is seen to do so.

#include "procedures/plan/ToldAltitude.h"

#include <algorithm>
#include <cmath>
#include <utility>

#include "procedures/course/courseLists.h"
#include "procedures/plan/Track.h"

/// Whether the leg leads from one altitude that the plan sets to another.
static bool isBetweenPlanned(const IProcedure& leg, const IProcedure::Begin& begin) {
    return begin.isPlanned && leg.getPlannedAltitude() != IProcedure::autoAltitude;
}

/// No longer on the way to one.
static bool isOnApproach(const IProcedure& leg) {
    return leg.getType() == IProcedure::TYPE_APPROACH && !leg.isBeforePlanned();
}

/// Returns the floor: nobody sinks to begin a climb.
static double leadFrom(IProcedure& leg, double metres) {
    leg.leadFrom(metres);
    return leg.joinsClimb() ? std::min(metres, leg.getPlannedAltitude()) : IProcedure::lowestAltitude;
}

/// A leg without an altitude keeps the last one that was set before it, unless the aircraft is higher. The
/// climb of a circuit is drawn from the runway, else the course would dive there.
double ToldAltitude::beginLeg(IProcedure& leg, double altitude, const Begin& begin) {
    const double planned = leg.getPlannedAltitude();
    const double kept =
        isBetweenPlanned(leg, begin) ? begin.altitude : std::max(altitude, std::min(begin.altitude, planned));
    const double metres = std::max(kept, begin.climbOut);
    const bool startsThere = !leg.isBeforePlanned() || leg.getCourseList().front().altitude == metres;
    if (startsThere) return IProcedure::lowestAltitude;
    return leg.joinsClimb() && metres > altitude ? std::min(metres, planned) : leadFrom(leg, metres);
}

void ToldAltitude::forget(double climbOut) {
    const std::optional<double> field = std::exchange(*this, {}).field_;
    if (!field || climbOut == IProcedure::lowestAltitude) return;
    field_ = field;
    begin_.climbOut = climbOut;
}

void ToldAltitude::restart(double floor) {
    floor_ = floor;
    hasLeftDescent_ = false;
}

void ToldAltitude::takeOff(double runway) {
    field_ = runway;
    begin_ = {.altitude = begin_.altitude, .climbOut = runway + IProcedure::climbOutMetres};
    reached_ = IProcedure::lowestAltitude;
}

void ToldAltitude::keep(const IProcedure& flown) {
    const double climbOut = begin_.climbOut;
    begin_ = flown.getNextBegin(begin_);
    begin_.climbOut = std::max(begin_.climbOut, climbOut);
    std::erase_if(levels_, [this](double metres) { return metres < begin_.climbOut; });
}

void ToldAltitude::goAround(const IProcedure& missed) {
    if (isOnApproach(missed)) begin_ = missed.getNextBegin(begin_);
}

/// The floor holds until the course sinks, or he does by himself past a threshold.
void ToldAltitude::applyTo(IProcedure& leg) {
    const double metres = leg.commandedAltitude * metresPerFoot;
    hasLeftDescent_ = hasLeftDescent_ && leg.fliesAway;
    const bool isInDescent = leg.closestGradient < 0 && !hasLeftDescent_ && !leg.joinsClimb();
    const bool hasComeDown = leg.isPastThreshold() && (isHere(metres) || altitude_ < told_ - wellBelow);
    if (isInDescent || hasComeDown) floor_ = IProcedure::lowestAltitude;
    if (floor_ <= metres) return;
    leg.altitudeDeviation -= (floor_ - metres) / metresPerFoot;
    leg.commandedAltitude = floor_ / metresPerFoot;
}

bool ToldAltitude::follow(IProcedure& leg, const Track& track) {
    told_ = begin_.altitude = leg.commandedAltitude * metresPerFoot;
    if (!track.getAltitude()) return false;
    altitude_ = *track.getAltitude();
    watchClimb(track.getSeconds());
    level_.update(altitude_, track);
    roughlyLevel_.update(altitude_, track);
    watchTakeOff(!track.isFast() || (isOnApproach(leg) && leg.closestGradient < 0));
    watchClimbOut(leg);
    rememberLevel();
    const bool isRaised = keepReached(leg);
    const std::optional<double> taken = findTaken();
    return (taken && accept(leg, *taken)) || isRaised;
}

/// Where the course doesn't sink nobody is led down: he keeps the told altitude that he has reached. Above a
/// climb, and above a runway on which he can't land from there, he keeps his own. True when that is higher.
/// Satellites err by some hundred feet at times, but in the climb from a runway no foot is given away.
bool ToldAltitude::keepReached(const IProcedure& leg) {
    constexpr double tooHighToLand = 500 * metresPerFoot;
    const bool mayStayAbove =
        leg.closestGradient > 0 ||
        (leg.isPastThreshold() && altitude_ - leg.getCourseList().back().altitude > tooHighToLand);
    const double doubtful = field_ ? levelThresholdMetres : wellAbove;
    const bool isAbove = mayStayAbove && altitude_ > told_ + (isClimbingAway_ ? 0 : doubtful);
    if (leg.closestGradient < 0 || !(isAbove || isHere(told_))) return false;
    floor_ = isAbove ? std::max(told_, std::min(altitude_, leg.getPlannedTop())) : told_;
    return floor_ > told_;
}

/// Where the plan sets the altitudes only the floor changes, also above a descent. On the way there the
/// course leads on from this one, unless the plan sets where that began, too, or he is almost there.
bool ToldAltitude::accept(IProcedure& leg, double taken) {
    if (!leg.isBeforePlanned()) {
        floor_ = std::min(taken, leg.getPlannedTop());
        hasLeftDescent_ = leg.closestGradient < 0;
        return true;
    }
    if (isBetweenPlanned(leg, begin_) || leg.isNearPlanned()) {
        const bool hasComeDown = taken < floor_;
        if (hasComeDown) floor_ = IProcedure::lowestAltitude;
        return hasComeDown;
    }
    floor_ = leadFrom(leg, taken);
    return true;
}

/// The altitude that he has taken instead of the told one, if any: a climb, a much lower one that he has
/// chosen, any lower one at which his climb from a runway has ended, or one that he had kept before.
std::optional<double> ToldAltitude::findTaken() const {
    if (isClimbingAway_ && altitude_ > told_) return altitude_;
    const double below = reached_ == IProcedure::lowestAltitude ? leastClimb : wellBelow;
    if (altitude_ < told_ - below && hasLevelledOff()) return altitude_;
    if (isHere(told_) || level_.seconds < longerThanSinkingAir) return std::nullopt;
    const auto former = std::ranges::find_if(levels_, [this](double metres) { return isHere(metres); });
    return former == levels_.end() ? std::nullopt : std::optional(*former);
}

/// Below clouds nobody holds his height exactly. Who climbs back out of sinking air hasn't chosen it, and who
/// sinks slowly hasn't either. Who has yet to reach the told altitude may be climbing slowly.
bool ToldAltitude::hasLevelledOff() const {
    constexpr double longerUnderClouds = 90, longerThanSlowClimb = 180;  // seconds
    const bool wasThere = told_ < reached_ + leastClimb;
    const bool isRoughlyLevel = !isRising_ && isHere(roughlyLevel_.altitude);
    return level_.seconds > (wasThere ? longerThanSinkingAir : longerThanSlowClimb) ||
           (isRoughlyLevel && roughlyLevel_.seconds > (wasThere ? longerUnderClouds : longerThanSlowClimb));
}

void ToldAltitude::watchClimb(double seconds) {
    constexpr double levelSeconds = 20;
    const double climbed = altitude_ - climbStart_;
    if (climbed >= (isRising_ ? levelThresholdMetres : leastClimb)) {
        isRising_ = true;
        secondsSinceRise_ = 0;
        climbStart_ = altitude_;
    }
    secondsSinceRise_ += seconds;
    if (climbed < -levelThresholdMetres || secondsSinceRise_ > levelSeconds)
        isRising_ = isClimbingAway_ = false;
    if (!isRising_) climbStart_ = std::min(climbStart_, altitude_);
    isClimbingAway_ |= isRising_ && altitude_ - told_ > wellAbove;
}

void ToldAltitude::LevelFlight::update(double metres, const Track& track) {
    if (!track.isFast() || std::abs(metres - altitude) > withinMetres) {
        altitude = metres;
        seconds = 0;
    }
    seconds += track.getSeconds();
}

/// The climb from a runway ends 1000 ft higher, or where he levels off. In gusts a slow one looks level for a
/// while.
void ToldAltitude::watchTakeOff(bool isBeforeClimb) {
    constexpr double longerThanGusts = 30;  // seconds
    if (isBeforeClimb) field_ = altitude_;
    if (!field_) return;
    const double climbed = altitude_ - *field_;  // less than nothing in a roll after a landing
    if (std::abs(climbed) > 1000 * metresPerFoot ||
        (climbed > leastClimb && !isRising_ && level_.seconds > longerThanGusts))
        field_.reset();
}

/// After a take-off, a touch-and-go or a go-around he climbs well above the runway first, also when the plan
/// changes. That is over once he flies level, or is where he is told to be: the course may sink from there.
void ToldAltitude::watchClimbOut(const IProcedure& leg) {
    const bool isInCircuitsClimb =
        isOnApproach(leg) && leg.closestGradient >= 0 && told_ < leg.getPlannedTop() - leastClimb;
    if (field_ && isInCircuitsClimb && begin_.climbOut == IProcedure::lowestAltitude) goAround(leg);
    // There he may be told its own altitude, before he climbs.
    const bool isAtRunway = isHere(begin_.climbOut - IProcedure::climbOutMetres);
    const bool isThere = !isAtRunway && !isInCircuitsClimb && !isRising_ && altitude_ > told_ - leastClimb;
    if (!field_ || isThere || level_.seconds > longerThanSinkingAir)
        begin_.climbOut = IProcedure::lowestAltitude;
}

void ToldAltitude::rememberLevel() {
    if (isHere(told_)) reached_ = told_;
    if ((isClimbingAway_ && altitude_ > told_) || level_.seconds < longerThanTakeOff) return;
    while (!levels_.empty() && levels_.back() > told_ - leastClimb) levels_.pop_back();
    if (isHere(told_)) levels_.push_back(told_);
}
