// From top to bottom: with which altitude a leg begins, what the pilot is told on it, how that changes when
// he flies otherwise, and how he is seen to do so. What a rule is for, its test tells: leave the rule out,
// and a flight in tests/procedures/ goes wrong.

#include "procedures/plan/ToldAltitude.h"

#include <algorithm>

/// Whether the leg leads from one altitude that the plan sets to another.
static bool isBetweenPlanned(const IProcedure& leg, const IProcedure::Begin& begin) {
    return begin.isPlanned && leg.getPlannedAltitude() != IProcedure::autoAltitude;
}

/// No longer on the way to it.
static bool isOnApproach(const IProcedure& leg) {
    return leg.getType() == IProcedure::TYPE_APPROACH && !leg.isBeforePlanned();
}

/// Returns the floor: nobody sinks to join a climb.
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
    if (leg.joinsClimb() && metres > altitude) return std::min(metres, planned);
    const bool startsThere = !leg.isBeforePlanned() || leg.getCourseList().front().altitude == metres;
    return startsThere ? IProcedure::lowestAltitude : leadFrom(leg, metres);
}

/// Who no longer climbs has chosen to stay, though low above a runway a gust may have stopped him. There he
/// may also have only just begun, or be about to.
ToldAltitude ToldAltitude::forNextPlan(std::optional<double> elevation) const {
    ToldAltitude next;
    next.flown_ = flown_;
    const bool isLow = flown_.get() < begin_.climbOut - IProcedure::climbOutMetres / 2;
    const double longestPause = isLow ? longerThanGusts : 10;
    if (flown_.getSecondsSinceRise() < longestPause) next.begin_.climbOut = begin_.climbOut;
    const bool isLevel = flown_.getLevelSeconds() > longerThanGusts;
    const bool mayLeave = elevation && !isLevel && (flown_.mayRise() || flown_.isNear(*elevation));
    if (mayLeave && !next.isClimbingOut()) next.leaveRunway(*elevation);
    return next;
}

void ToldAltitude::leaveRunway(double elevation) {
    if (flown_.getLevelSeconds() > longerThanGusts) return;  // he has only passed it
    begin_.climbOut = elevation + IProcedure::climbOutMetres;
    flown_.expectRise();
    reached_ = IProcedure::lowestAltitude;
}

void ToldAltitude::goAround(const IProcedure& missed) {
    if (!isOnApproach(missed)) return;
    keep(missed);
    flown_.expectRise();
}

void ToldAltitude::keep(const IProcedure& flown) {
    const double climbOut = begin_.climbOut;
    begin_ = flown.getNextBegin(begin_);
    begin_.climbOut = std::max(begin_.climbOut, climbOut);
    std::erase_if(levels_, [this](double metres) { return metres < begin_.climbOut; });
}

/// The floor holds until the course sinks, or he does by himself past a threshold.
void ToldAltitude::applyTo(IProcedure& leg) {
    const double metres = leg.commandedAltitude * metresPerFoot;
    hasLeftDescent_ = hasLeftDescent_ && leg.fliesAway;
    const bool isInDescent = leg.closestGradient < 0 && !hasLeftDescent_ && !leg.joinsClimb();
    const bool hasComeDown = leg.isPastThreshold() && flown_.isNear(metres);
    if (isInDescent || hasComeDown) floor_ = IProcedure::lowestAltitude;
    if (floor_ <= metres) return;
    leg.altitudeDeviation -= (floor_ - metres) / metresPerFoot;
    leg.commandedAltitude = floor_ / metresPerFoot;
}

bool ToldAltitude::follow(IProcedure& leg, const Track& track) {
    const bool isPlanned = !leg.getCourseList().empty();
    told_ = begin_.altitude = isPlanned ? leg.commandedAltitude * metresPerFoot : begin_.climbOut;
    if (!track.getAltitude()) return false;
    flown_.update(track);
    isClimbingAway_ = flown_.isRising() && (isClimbingAway_ || flown_.get() - told_ > wellAbove);
    const bool isThere = !flown_.isRising() && flown_.get() > told_ - FlownAltitude::near;
    if (isThere || flown_.getSecondsSinceRise() > longerThanSinkingAir)
        begin_.climbOut = IProcedure::lowestAltitude;  // from there the course may sink
    if (!isPlanned) return false;
    rememberLevel();
    const bool isRaised = keepReached(leg);
    const std::optional<double> taken = findTaken(leg);
    return (taken && accept(leg, *taken)) || isRaised;
}

/// Where the course doesn't sink nobody is led down: he keeps what he is told. Above a climb, and above a
/// runway on which he can't land from there, he keeps his own altitude. True when that is higher.
/// Satellites err by some hundred feet at times, but a climb is believed to the foot.
bool ToldAltitude::keepReached(const IProcedure& leg) {
    if (leg.closestGradient < 0) return false;
    constexpr double tooHighToLand = 500 * metresPerFoot;
    const bool mayStayAbove =
        leg.closestGradient > 0 ||
        (leg.isPastThreshold() && flown_.get() - leg.getCourseList().back().altitude > tooHighToLand);
    const double doubtful = isClimbingAway_ || isOnApproach(leg) ? 0 : wellAbove;
    const bool isAbove = mayStayAbove && flown_.get() > told_ + doubtful;
    if (!isAbove && !flown_.isNear(told_)) return false;
    floor_ = isAbove ? std::min(flown_.get(), leg.getPlannedTop()) : told_;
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

/// The altitude that he has taken instead of the told one, if any: that of a climb, the one of an approach
/// to which he has sunk before the course does, or a lower one at which he has levelled off, if it is much
/// lower, the first since his take-off, or one that he had kept before. Who climbs back out of sinking air
/// hasn't chosen it, and who has yet to reach the told altitude may be climbing slowly.
std::optional<double> ToldAltitude::findTaken(const IProcedure& leg) const {
    if (isClimbingAway_ && flown_.get() > told_) return flown_.get();
    if (flown_.isNear(told_)) return std::nullopt;
    const bool wasThere = told_ < reached_ + FlownAltitude::near;
    const bool isJoining = leg.getType() == IProcedure::TYPE_APPROACH && leg.isBeforePlanned();
    const bool isDown = !flown_.isRising() && flown_.isNear(leg.getPlannedAltitude());
    if (wasThere && isJoining && isDown && flown_.get() < told_) return flown_.get();
    if (flown_.getLevelSeconds() < longerThanSinkingAir) return std::nullopt;
    const double below = reached_ == IProcedure::lowestAltitude ? FlownAltitude::near : wellBelow;
    if (flown_.get() < told_ - below &&
        (wasThere || flown_.getLevelSeconds() > FlownAltitude::longerThanSlowClimb))
        return flown_.get();
    const auto former =
        std::ranges::find_if(levels_, [this](double metres) { return flown_.isNear(metres); });
    return former == levels_.end() ? std::nullopt : std::optional(*former);
}

void ToldAltitude::rememberLevel() {
    if (flown_.isNear(told_)) reached_ = told_;
    if (flown_.getLevelSeconds() < longerThanGusts) return;
    while (!levels_.empty() && levels_.back() > told_ - FlownAltitude::near) levels_.pop_back();
    if (flown_.isNear(told_)) levels_.push_back(told_);
}
