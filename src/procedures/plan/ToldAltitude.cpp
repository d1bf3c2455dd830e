// From top to bottom: with which altitude a leg begins, what the pilot is told on it, how that changes when
// he flies otherwise, and how he is seen to do so. What a rule is for, its test tells: leave the rule out,
// and a flight in tests/procedures/ goes wrong.

#include "procedures/plan/ToldAltitude.h"

#include <algorithm>

/// Whether the leg leads from one altitude that the plan sets to another.
static bool isBetweenPlanned(const IProcedure& leg, const IProcedure::Begin& begin) {
    return begin.isPlanned && leg.getPlannedAltitude() != IProcedure::autoAltitude;
}

/// A leg without an altitude keeps the last one that was set before it, unless the aircraft is higher. The
/// climb of a circuit is drawn from the runway, else the course would dive there.
double ToldAltitude::beginLeg(IProcedure& leg, double altitude, const Begin& begin) {
    const double planned = leg.getPlannedAltitude();
    const double kept =
        isBetweenPlanned(leg, begin) ? begin.altitude : std::max(altitude, std::min(begin.altitude, planned));
    const double metres = std::max(kept, begin.climbOut);
    if (leg.joinsClimb() && metres > altitude) return std::min(metres, planned);
    if (leg.isBeforePlanned()) leg.leadFrom(metres);
    return IProcedure::lowestAltitude;
}

/// Who no longer climbs has chosen to stay low. Near a runway he may only just have begun, or be about to.
ToldAltitude ToldAltitude::forNextPlan(std::optional<double> elevation) const {
    ToldAltitude next;
    next.flown_ = flown_;
    if (flown_.getSecondsSinceRise() < longerThanGusts) next.begin_.climbOut = begin_.climbOut;
    const bool isLevel = flown_.getLevelSeconds() > longerThanGusts;
    const bool mayLeave = elevation && !isLevel && (flown_.mayRise() || flown_.isNear(*elevation));
    if (mayLeave && !next.isClimbingOut()) next.leaveRunway(*elevation);
    return next;
}

void ToldAltitude::leaveRunway(double elevation) {
    begin_.climbOut = elevation + IProcedure::climbOutMetres;
    flown_.expectRise();
    if (flown_.isNear(elevation)) reached_ = IProcedure::lowestAltitude;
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
    const bool isInDescent = leg.closestGradient < 0 && !hasLeftDescent_;
    const bool hasComeDown = leg.isPastThreshold() && flown_.isNear(metres);
    if (isInDescent || hasComeDown) floor_ = IProcedure::lowestAltitude;
    if (floor_ <= metres) return;
    leg.altitudeDeviation -= (floor_ - metres) / metresPerFoot;
    leg.commandedAltitude = floor_ / metresPerFoot;
}

bool ToldAltitude::follow(IProcedure& leg, const Track& track) {
    const bool isPlanned = !leg.getCourseList().empty();
    told_ = isPlanned ? leg.commandedAltitude * metresPerFoot : begin_.climbOut;
    if (isPlanned) begin_.altitude = told_;
    if (!track.getAltitude()) return false;
    flown_.update(track);
    isClimbingAway_ = flown_.isRising() && (isClimbingAway_ || flown_.get() - told_ > wellAbove);
    const bool isThere = !flown_.isRising() && flown_.get() > told_ - FlownAltitude::near;
    if (isThere || flown_.getSecondsSinceRise() > longerThanSinkingAir)
        begin_.climbOut = IProcedure::lowestAltitude;  // from there the course may sink
    if (!isPlanned) return false;
    rememberLevel();
    const bool isRaised = keepReached(leg);
    const std::optional<double> taken = findTaken();
    return (taken && accept(leg, *taken)) || isRaised;
}

/// Where the course doesn't sink nobody is led down: he keeps the told altitude that he has reached. Above a
/// climb, and above a runway on which he can't land from there, he keeps his own. True when that is higher.
/// Satellites err by some hundred feet at times, but a climb is believed to the foot.
bool ToldAltitude::keepReached(const IProcedure& leg) {
    constexpr double tooHighToLand = 500 * metresPerFoot;
    const bool mayStayAbove =
        leg.closestGradient > 0 ||
        (leg.isPastThreshold() && flown_.get() - leg.getCourseList().back().altitude > tooHighToLand);
    const double doubtful = isClimbingAway_ || isClimbingOut() ? 0 : wellAbove;
    const bool isAbove = mayStayAbove && flown_.get() > told_ + doubtful;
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
    floor_ = IProcedure::lowestAltitude;
    leg.leadFrom(taken);
    return true;
}

/// The altitude that he has taken instead of the told one, if any: that of a climb, or a lower one at which
/// he has levelled off, if it is much lower, the first since his take-off, or one that he had kept before.
/// Who climbs back out of sinking air hasn't chosen it, and who has yet to reach the told altitude may be
/// climbing slowly.
std::optional<double> ToldAltitude::findTaken() const {
    if (isClimbingAway_ && flown_.get() > told_) return flown_.get();
    if (flown_.isNear(told_) || flown_.getLevelSeconds() < longerThanSinkingAir) return std::nullopt;
    const bool wasThere = told_ < reached_ + FlownAltitude::near;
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
