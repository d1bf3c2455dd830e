#include "procedures/LegEnd.h"

#include <algorithm>
#include <cmath>

#include "foundation/geo/aviation.h"
#include "foundation/geo/geodesy.h"
#include "foundation/geo/units.h"
#include "foundation/math/angles.h"
#include "procedures/course/flatMap.h"

constexpr double taxiingKnots = 10, towardsDeg = 45;

static bool isAhead(const ChartPosition& target, const LegEnd::Aircraft& aircraft, double withinDeg) {
    return std::abs(Angle180(calcBearing2(aircraft.position, target) - aircraft.headingDegrees)) < withinDeg;
}

void LegEnd::restart() {
    stage_ = Stage::Begun;
    turnedAt_.reset();
}

/// Nobody is sent on before he has come down to his runway.
bool LegEnd::update(const Place& place, const Aircraft& aircraft) {
    place.threshold ? watchLanding(place, aircraft) : watchTarget(place, aircraft);
    const bool isAtEnd = place.isAtEnd && (hasReachedTarget() || !place.threshold);
    return isAtEnd || hasLeftRunway(place, aircraft) || hasGoneOn(place, aircraft);
}

/// After the landing he taxies, or flies the next circuit, or home, in his own way.
bool LegEnd::hasLeftRunway(const Place& place, const Aircraft& aircraft) const {
    constexpr double elsewhereMetres = 1000, aboutAgainstDeg = 150;
    if (stage_ == Stage::Landed) return aircraft.groundSpeedKnots <= taxiingKnots;
    return stage_ == Stage::UpAgain &&
           (place.besideMetres > elsewhereMetres ||
            std::abs(Angle180(aircraft.headingDegrees - place.threshold->course)) > aboutAgainstDeg);
}

void LegEnd::watchTarget(const Place& place, const Aircraft& aircraft) {
    constexpr double nearMetres = 2 * metresPerNauticalMile;
    if (isAhead(place.target, aircraft, towardsDeg) &&
        calcDistance2(aircraft.position, place.target) < nearMetres)
        stage_ = Stage::AtTarget;
}

/// He comes down the final, or turns onto the runway later. Who then passes beside the runway, or higher than
/// satellites err when one lands, still has to land. Who takes off passes the same places, but hasn't been up
/// before. On the ground he gets slower than on any final; who only passes low over the runway doesn't.
void LegEnd::watchLanding(const Place& place, const Aircraft& aircraft) {
    constexpr double nearMetres = 200, aboutAlongDeg = 45, inFlightMetres = 50, tooHighMetres = 120;
    const double height = aircraft.altitudeMetres - place.threshold->altitude;
    const double distance = calcDistance2(aircraft.position, place.threshold->position);
    const bool isUp = height > inFlightMetres, isSlow = aircraft.groundSpeedKnots <= slowestFlightKnots;
    const bool isFlying = isUp && !isSlow && !place.isPastThreshold;
    const bool isAlong =
        std::abs(Angle180(aircraft.headingDegrees - place.threshold->course)) < aboutAlongDeg;
    const bool isAtThreshold = distance < nearMetres;

    if (stage_ == Stage::Begun && isFlying) stage_ = Stage::Flying;
    if (stage_ == Stage::Flying &&
        (place.isPastThreshold || (isAlong && ((isAtThreshold && !isUp) || place.isOnFinal))))
        stage_ = Stage::AtTarget;
    if (stage_ == Stage::AtTarget && isFlying &&
        (place.isBesideRunway || (isAtThreshold && height > tooHighMetres)))
        stage_ = Stage::Flying;

    constexpr double alongMetres = 2000, asideMetres = 1000, lowMetres = 30, rollingShare = 0.8;
    if (isUp) flyingKnots_ = aircraft.groundSpeedKnots;
    const bool isRolling = height < lowMetres && aircraft.groundSpeedKnots < rollingShare * flyingKnots_;
    const bool isTaxiing = !isUp && aircraft.groundSpeedKnots <= taxiingKnots;
    const double aside = toFlat(place.threshold->position, aircraft.position)
                             .dotProduct(directionOf(place.threshold->course + 90));
    const bool isOnField = distance < alongMetres && std::abs(aside) < asideMetres;
    if (stage_ != Stage::Begun && isOnField && (isRolling || isTaxiing))
        stage_ = Stage::Landed;
    else if (stage_ == Stage::Landed && isFlying)
        stage_ = Stage::UpAgain;
}

/// He has landed, or has been at another target or turned before it, and heads for the next one: for longer
/// than in a race-track. A final may be broken off, and flown once more.
bool LegEnd::hasGoneOn(const Place& place, const Aircraft& aircraft) {
    constexpr double raceTrackSeconds = 120;
    const bool isOnWay = stage_ >= (place.threshold ? Stage::Landed : Stage::AtTarget) && next_ &&
                         !isAhead(place.target, aircraft, 90) && isAhead(*next_, aircraft, towardsDeg);
    if (!isOnWay)
        turnedAt_.reset();
    else if (!turnedAt_)
        turnedAt_ = aircraft.position;
    const double knots = std::max(aircraft.groundSpeedKnots, slowestFlightKnots);
    return turnedAt_ &&
           calcDistance2(*turnedAt_, aircraft.position) > raceTrackSeconds * knots * metresPerSecondPerKnot;
}
