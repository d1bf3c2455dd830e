#pragma once

#include <optional>
#include <vector>

#include "foundation/geo/units.h"
#include "procedures/IProcedure.h"
#include "procedures/plan/FlownAltitude.h"

/// The altitude that the pilot is told on the current leg, and why. The course leads evenly from the aircraft
/// to the altitude that the plan sets; when he flies otherwise he is told another one. In metres.
class ToldAltitude {
public:
    using Begin = IProcedure::Begin;

    // When courses are calculated anew

    /// For another plan, which begins at the aircraft's altitude, even if he was told a higher one. Only his
    /// climb from a runway goes on. The elevation is that of an airport nearby, if there is one.
    ToldAltitude forNextPlan(std::optional<double> elevation) const;
    /// He takes off, touches and goes, or goes around, whatever the plan: first he climbs well above the
    /// runway, whose elevation this is.
    void leaveRunway(double elevation);
    /// He leaves an approach: wherever he goes next, he climbs first.
    void goAround(const IProcedure& missed);
    /// A leg has been flown: the next one keeps its altitude. Behind an approach he climbs from the runway,
    /// whatever he has kept lower down.
    void keep(const IProcedure& flown);

    /// How the current leg begins.
    const Begin& getBegin() const { return begin_; }
    /// Sets the altitudes of a new course up to those of the plan. They begin at `altitude`, raised to
    /// `begin`; where the plan sets that too, they begin there. Returns the floor: the least that the pilot
    /// is told until the course descends.
    static double beginLeg(IProcedure& leg, double altitude, const Begin& begin);
    /// The current leg has a new course, with this floor.
    void restart(double floor) { floor_ = floor; }

    // Once a frame, with the current leg; the second also with the null procedure

    /// After updatePosRelated(), which only knows the course: raises the commanded altitude to the floor.
    void applyTo(IProcedure& leg);
    /// True when he is told another altitude now: call updatePosRelated() again.
    bool follow(IProcedure& leg, const Track& track);
    /// Whether he climbs, more than gusts lift him above what he is told.
    bool isClimbingAway() const { return isClimbingAway_; }
    FlownAltitude& getFlown() { return flown_; }

private:
    static constexpr double wellAbove = 200 * metresPerFoot;
    static constexpr double wellBelow = 500 * metresPerFoot;  // deeper than sinking air takes him
    static constexpr double longerThanGusts = 30, longerThanSinkingAir = 60;  // seconds

    bool keepReached(const IProcedure& leg);
    bool accept(IProcedure& leg, double taken);
    std::optional<double> findTaken(const IProcedure& leg) const;
    void rememberLevel();
    bool isClimbingOut() const { return begin_.climbOut > IProcedure::lowestAltitude; }

    Begin begin_;  // for the next calculation of the courses
    double told_ = 0;
    double floor_ = IProcedure::lowestAltitude;
    bool hasLeftDescent_ = false;  // by a climb; until he can join it again

    // What he flies
    FlownAltitude flown_;
    bool isClimbingAway_ = false;
    double reached_ = IProcedure::lowestAltitude;  // the last told one at which he was since the take-off
    std::vector<double> levels_;                   // that he has kept as told, from the lowest
};
