#pragma once

#include <cmath>
#include <limits>
#include <optional>
#include <vector>

#include "foundation/geo/units.h"
#include "procedures/IProcedure.h"

class Track;

/// The altitude that the pilot is told on the current leg, and why. The course leads evenly from the aircraft
/// to the altitude that the plan sets; when he flies otherwise he is told another one. In metres.
class ToldAltitude {
public:
    using Begin = IProcedure::Begin;

    // When the course is laid anew

    /// An edit: the current leg begins at the aircraft's altitude, even if he was told a higher one.
    void forget() { *this = {}; }
    /// A leg has been flown: the next one keeps its altitude.
    void keep(const IProcedure& flown) { begin_ = flown.getNextBegin(begin_); }
    /// The current leg can't be flown from here. Beside a runway nobody stays as low as he was told.
    void keepSafe(const IProcedure& missed);

    /// How the current leg begins.
    const Begin& getBegin() const { return begin_; }
    /// The leg has a new course, from this altitude on, and begins higher if `begin` says so. Returns the
    /// least that the pilot is told on the way to what the plan sets.
    static double beginLeg(IProcedure& leg, double altitude, const Begin& begin);
    /// The current leg has begun.
    void restart(double leastTold);

    // Once a frame, with the current leg

    /// After its guidance, which only knows the course: it tells no less than he has climbed to.
    void applyTo(IProcedure& leg);
    /// True when he is told another altitude for what he has flown: the guidance is out of date.
    bool follow(IProcedure& leg, const Track& track);
    /// Whether he climbs, more than gusts lift him above what he is told.
    bool isClimbingAway() const { return isClimbingAway_; }

private:
    static constexpr double leastClimb = 100 * metresPerFoot, wellAbove = 200 * metresPerFoot;
    static constexpr double wellBelow = 500 * metresPerFoot;  // deeper than sinking air takes him

    bool keepReached(const IProcedure& leg);
    bool accept(IProcedure& leg, double taken);
    std::optional<double> findTaken() const;
    void watchClimb(double seconds);
    void watchLevelFlight(double seconds);
    void rememberLevel();
    bool isHere(double metres) const { return std::abs(metres - altitude_) < leastClimb; }

    Begin begin_;  // if the course were laid anew now
    double told_ = 0;
    double leastTold_ = IProcedure::lowestAltitude;  // until the course sinks
    bool hasClimbedAway_ = false;  // from a descent, which goes on without him until he can join it again

    // What he flies
    double altitude_ = 0;
    bool isRising_ = false;  // for 100 ft or more
    bool isClimbingAway_ = false;
    double secondsSinceRise_ = 0;                       // of flight
    double turn_ = std::numeric_limits<double>::max();  // where he was then, or the lowest since a climb
    double level_ = 0;                                  // about where he flies
    double secondsLevel_ = 0;                           // of flight there
    double reached_ = IProcedure::lowestAltitude;       // of what he was told, the last
    std::vector<double> levels_;                        // that he has kept as told, from the lowest
};
