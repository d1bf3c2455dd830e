#include "procedures/LegEnd.h"

#include <algorithm>
#include <cmath>

#include "foundation/geo/aviation.h"
#include "foundation/geo/geodesy.h"
#include "foundation/geo/units.h"
#include "foundation/math/angles.h"
#include "procedures/course/flatMap.h"

constexpr double taxiingKnots = 10, towardsDeg = 45;
constexpr double inFlightMetres = 50;  // above a place on which he may stand
constexpr double sameFieldMetres = 2500;
constexpr double nearTargetMetres = 2 * metresPerNauticalMile;

static bool isAhead(const ChartPosition& target, const LegEnd::Aircraft& aircraft, double withinDeg) {
    return std::abs(Angle180(calcBearing2(aircraft.position, target) - aircraft.headingDegrees)) < withinDeg;
}

void LegEnd::restart(const LegEnd* flown) {
    const std::optional<ChartPosition> next = next_;
    const bool isComingDown = flown && flown->isComingDown_, hasFlownOn = flown && flown->hasFlownOn_;
    *this = {};
    next_ = next;
    isComingDown_ = isComingDown;
    hasFlownOn_ = hasFlownOn;
}

/// Nobody is sent on before he has come down to his runway.
bool LegEnd::update(const Place& place, const Aircraft& aircraft) {
    if (!begunAt_) begunAt_ = aircraft.position;
    place.threshold ? watchLanding(place, aircraft) : watchTarget(place, aircraft);
    const bool isAtEnd =
        place.threshold ? place.isAtEnd && hasReachedTarget() : hasPassedTarget(place, aircraft);
    return isAtEnd || hasLeftRunway(place, aircraft) || hasGoneOn(place, aircraft);
}

/// Of a leg without a threshold. Whether he circles down to a field or only flies over it shows when he
/// leaves it. Then he isn't led back to the next waypoints, if he has passed them meanwhile.
bool LegEnd::hasPassedTarget(const Place& place, const Aircraft& aircraft) {
    if (place.isAtEnd) visited_ = place.target;
    const double metres = calcDistance2(aircraft.position, place.target);
    const bool isNear = metres < nearTargetMetres;
    // The target may have been dragged to a better field.
    if (visited_ == place.target && isToLand(aircraft)) return hasFlownOn_ = metres > findCircuitMetres();

    const bool isBehind = !isAhead(place.target, aircraft, 90);
    hasFlownOn_ = hasFlownOn_ && isNear && isBehind;
    return place.isAtEnd || hasFlownOn_ || (hasCutCorner(place.target, metres, aircraft) && isBehind);
}

/// He has turned beside the target, and is at the next one. Who circles round a target isn't, and who comes
/// down to a field lands there first.
bool LegEnd::hasCutCorner(const ChartPosition& target, double metres, const Aircraft& aircraft) {
    constexpr double cornerMetres = 1000, nextShare = 0.5;
    if (hasReachedTarget() && metres < cornerMetres) corner_ = target;
    return corner_ == target && next_ && !(airports_[0] && isComingDown_) &&
           calcDistance2(aircraft.position, *next_) <
               std::min(cornerMetres, nextShare * calcDistance2(target, *next_));
}

/// After the landing he taxies, or flies the next circuit, or home, in his own way.
bool LegEnd::hasLeftRunway(const Place& place, const Aircraft& aircraft) const {
    constexpr double elsewhereMetres = 1000, aboutAgainstDeg = 150;
    if (stage_ == Stage::Landed) return aircraft.groundSpeedKnots <= taxiingKnots;
    return stage_ == Stage::UpAgain &&
           (place.besideMetres > elsewhereMetres ||
            std::abs(Angle180(aircraft.headingDegrees - place.threshold->course)) > aboutAgainstDeg);
}

/// By his height above the threshold or the airport. Fields slope, and satellites err.
bool LegEnd::mayStand(double heightMetres, double mostMetres) const {
    constexpr double farBelowMetres = 120;
    return heightMetres <= mostMetres && heightMetres >= -farBelowMetres && !isHighAboveGround_;
}

bool LegEnd::isAtAirport(const Aircraft& aircraft) const {
    constexpr double mostMetres = 100;  // nobody else is that low and slow there; altitudes may be wrong
    return std::ranges::any_of(airports_, [&](const std::optional<Airport>& airport) {
        return airport && calcDistance2(aircraft.position, airport->position) < sameFieldMetres &&
               mayStand(aircraft.altitudeMetres - airport->elevationMetres.value_or(aircraft.altitudeMetres),
                        mostMetres);
    });
}

/// He has chosen this airport in flight, and was near it then or has come down on his way there. Who follows
/// a route passes over it, and who has planned an approach behind it begins that.
bool LegEnd::isToLand(const Aircraft& aircraft) const {
    constexpr double descentMetres = 150;
    const auto& [airport, next] = airports_;
    const bool isApproachNext =
        airport && next && calcDistance2(airport->position, next->position) < sameFieldMetres;
    return isChosenNow_ && airport && !isApproachNext &&
           (highestMetres_ - aircraft.altitudeMetres > descentMetres ||
            calcDistance2(*begunAt_, airport->position) < nearTargetMetres);
}

/// How far from the airport's middle a circuit may lead: farther where a runway is long, but not where he may
/// have turned at the next target by then.
double LegEnd::findCircuitMetres() const {
    constexpr double usualRunwayMetres = 1000, turnMetres = 1500;
    const Airport& airport = *airports_[0];
    const double metres =
        nearTargetMetres + std::max(0., airport.longestRunwayMetres - usualRunwayMetres) / 2;
    const bool isNextClose = next_ && calcDistance2(airport.position, *next_) < metres + turnMetres;
    return isNextClose ? nearTargetMetres : metres;
}

/// The target may be an airport, or lie beside that of the next leg: then he lands before he is there. Who
/// taxies to his take-off passes the same places, but hasn't been up before. Who has flown on from a field
/// may have been here while he was led back there.
void LegEnd::watchTarget(const Place& place, const Aircraft& aircraft) {
    const double distance = calcDistance2(aircraft.position, place.target);
    if (hasFlownOn_ || (distance < nearTargetMetres && isAhead(place.target, aircraft, towardsDeg)))
        stage_ = Stage::AtTarget;

    const bool isSlow = aircraft.groundSpeedKnots <= slowestFlightKnots;
    if (aircraft.groundSpeedKnots <= taxiingKnots)
        isChosenNow_ = false;  // it is a route, before the take-off
    if (!isSlow) highestMetres_ = std::max(highestMetres_, aircraft.altitudeMetres);
    isComingDown_ = highestMetres_ - aircraft.altitudeMetres > inFlightMetres;
    if (isComingDown_ && aircraft.groundSpeedKnots <= taxiingKnots && distance < sameFieldMetres &&
        isAtAirport(aircraft))
        stage_ = Stage::Landed;
}

/// He comes down the final, or turns onto the runway later. Who then passes beside the runway, or higher than
/// satellites err when one lands, still has to land. Who takes off passes the same places, but hasn't been up
/// before. On the ground he gets slower than on any final; who only passes low over the runway doesn't. Where
/// the leg before has led him down to it, nobody knows his speed on the final: then only taxiing tells.
void LegEnd::watchLanding(const Place& place, const Aircraft& aircraft) {
    constexpr double nearMetres = 200, aboutAlongDeg = 45, tooHighMetres = 120;
    const double height = aircraft.altitudeMetres - place.threshold->altitude;
    const double distance = calcDistance2(aircraft.position, place.threshold->position);
    const bool isUp = height > inFlightMetres, isSlow = aircraft.groundSpeedKnots <= slowestFlightKnots;
    const bool isFlying = isUp && !isSlow && !place.isPastThreshold;
    const bool isDown = mayStand(height, inFlightMetres),
               isTaxiing = isDown && aircraft.groundSpeedKnots <= taxiingKnots;
    const bool isAlong =
        std::abs(Angle180(aircraft.headingDegrees - place.threshold->course)) < aboutAlongDeg;
    const bool isAtThreshold = distance < nearMetres;

    constexpr double landedMetres = 2000, longestRunwayMetres = 4000, asideMetres = 1000;
    const double aside = toFlat(place.threshold->position, aircraft.position)
                             .dotProduct(directionOf(place.threshold->course + 90));
    const bool isOnField =
        distance < (isTaxiing ? longestRunwayMetres : landedMetres) && std::abs(aside) < asideMetres;

    if (stage_ == Stage::Begun && isComingDown_ && isOnField && isDown) stage_ = Stage::Low;
    const bool isBack = stage_ == Stage::Low && (place.isPastThreshold || (isFlying && place.isOnFinal));
    if (isBack || (stage_ == Stage::Begun && isFlying)) stage_ = Stage::Flying;
    if (stage_ == Stage::Flying &&
        (place.isPastThreshold || (isAlong && ((isAtThreshold && !isUp) || place.isOnFinal))))
        stage_ = Stage::AtTarget;
    if (stage_ == Stage::AtTarget && isFlying &&
        (place.isBesideRunway || (isAtThreshold && height > tooHighMetres)))
        stage_ = Stage::Flying;

    constexpr double lowMetres = 30, rollingShare = 0.8;
    if (isUp) flyingKnots_ = aircraft.groundSpeedKnots;
    const bool isRolling =
        isDown && height < lowMetres && aircraft.groundSpeedKnots < rollingShare * flyingKnots_;
    if (stage_ != Stage::Begun && isOnField && (isRolling || isTaxiing))
        stage_ = Stage::Landed;
    else if (stage_ == Stage::Landed && isFlying)
        stage_ = Stage::UpAgain;
    if (stage_ != Stage::Begun) isComingDown_ = false;
    hasFlownOn_ = false;  // nobody has landed by flying past
}

/// He has landed, or maybe touched down, or has been at another target or turned before it, and heads for the
/// next one: for longer than in a race-track. A final may be broken off, and flown once more.
bool LegEnd::hasGoneOn(const Place& place, const Aircraft& aircraft) {
    constexpr double raceTrackSeconds = 120;
    constexpr double stepMetres = 200;  // in shorter ones a trembling position would count as way
    const bool hasBeenThere =
        stage_ == Stage::Low || stage_ >= (place.threshold ? Stage::Landed : Stage::AtTarget);
    const bool isOnWay = hasBeenThere && next_ && !isAhead(place.target, aircraft, 90) &&
                         isAhead(*next_, aircraft, towardsDeg);
    if (!isOnWay) {
        onWayFrom_.reset();
        onWaySecs_ = 0;
        return false;
    }
    if (!onWayFrom_) onWayFrom_ = aircraft.position;
    const double metres = calcDistance2(*onWayFrom_, aircraft.position);
    if (metres < stepMetres) return onWaySecs_ > raceTrackSeconds;
    onWayFrom_ = aircraft.position;
    if (!std::isnan(aircraft.groundSpeedKnots))
        onWaySecs_ +=
            metres / (std::max(aircraft.groundSpeedKnots, slowestFlightKnots) * metresPerSecondPerKnot);
    return onWaySecs_ > raceTrackSeconds;
}
