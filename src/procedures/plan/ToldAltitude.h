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
    /// That leg has been flown: the next one keeps its altitude.
    void keep(const IProcedure& flown) { begin_ = flown.getNextBegin(begin_); }
    /// That leg can't be flown from here. Beside a runway nobody stays as low as he was told.
    void keepSafe(const IProcedure& missed);

    /// For the current leg; each has one for the next.
    const Begin& getBegin() const { return begin_; }
    /// The leg has a new course, which starts at this altitude. It leads on from a higher one if `begin` says
    /// so. Returns the least that he is told on the way.
    static double lead(IProcedure& leg, double altitude, const Begin& begin);
    /// With that of the current leg.
    void restart(double least);

    // Once a frame, with the current leg

    /// After its guidance, which tells this altitude from now on.
    void tell(IProcedure& leg);
    /// True when he is told another altitude for what he has flown: the guidance is out of date.
    bool follow(IProcedure& leg, const Track& track);
    /// Whether the course climbs with him.
    bool isFollowing() const { return isFollowing_; }

private:
    static constexpr double leastClimb = 100 * metresPerFoot, wellAbove = 200 * metresPerFoot;

    bool stayAhead(const IProcedure& leg);
    bool leadOn(IProcedure& leg, double metres);
    std::optional<double> findTaken();
    void watchClimb(double seconds);
    void watchLevelFlight(double seconds);
    bool isHere(double metres) const { return std::abs(metres - altitude_) < leastClimb; }

    Begin begin_;                                // as he is told, if the course were laid anew now
    double least_ = IProcedure::lowestAltitude;  // he isn't told less before the course sinks
    bool hasClimbedAway_ = false;                // from a descent, which goes on without him

    // What he has flown
    double altitude_ = 0;
    bool isRising_ = false;  // for 100 ft or more
    bool isFollowing_ = false;
    double secondsSinceRise_ = 0;                       // of flight
    double turn_ = std::numeric_limits<double>::max();  // where he was then, or the lowest since a climb
    double level_ = 0;                                  // about where he flies
    double secondsLevel_ = 0;                           // of flight there
    double reached_ = IProcedure::lowestAltitude;       // of what he was told, the last
    std::vector<double> kept_;                          // as he was told, from the lowest
};
