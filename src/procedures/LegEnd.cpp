#include "procedures/LegEnd.h"

#include <algorithm>
#include <cmath>

#include "foundation/geo/aviation.h"
#include "foundation/geo/geodesy.h"
#include "foundation/geo/units.h"
#include "foundation/math/angles.h"

constexpr double taxiingKnots = 10;

void LegEnd::restart() {
    stage_ = Stage::Begun;
    turnedAt_.reset();
}

/// Nobody is sent on before he has come down to his runway. Who has landed may leave the circuit as he likes.
void LegEnd::update(const Place& place, const Aircraft& aircraft) {
    if (place.threshold) watchLanding(place, aircraft);
    const auto isAgainstLanding = [&] {
        constexpr double aboutAgainstDeg = 150;
        return std::abs(Angle180(aircraft.headingDegrees - place.threshold->course)) > aboutAgainstDeg;
    };
    constexpr double elsewhereMetres = 1000;
    isOver_ = (place.isAtEnd && (hasComeDown() || !place.threshold)) ||
              (stage_ == Stage::Landed && aircraft.groundSpeedKnots <= taxiingKnots) ||
              (stage_ == Stage::UpAgain && (place.besideMetres > elsewhereMetres || isAgainstLanding())) ||
              hasGoneOn(place, aircraft);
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

    constexpr double fieldMetres = 2000, lowMetres = 30, rollingShare = 0.8;
    if (isUp) flyingKnots_ = aircraft.groundSpeedKnots;
    const bool isRolling = height < lowMetres && aircraft.groundSpeedKnots < rollingShare * flyingKnots_;
    const bool isTaxiing = !isUp && aircraft.groundSpeedKnots <= taxiingKnots;
    if (stage_ != Stage::Begun && distance < fieldMetres && (isRolling || isTaxiing))
        stage_ = Stage::Landed;
    else if (stage_ == Stage::Landed && isFlying)
        stage_ = Stage::UpAgain;
}

/// He has been at the target, or has turned before it, and heads for the next one: for longer than in a
/// race-track.
bool LegEnd::hasGoneOn(const Place& place, const Aircraft& aircraft) {
    constexpr double nearMetres = 2 * metresPerNauticalMile, aheadDeg = 45, longerThanRaceTrack = 100;
    const auto turnTo = [&aircraft](const ChartPosition& target) {
        return std::abs(Angle180(calcBearing2(aircraft.position, target) - aircraft.headingDegrees));
    };
    if (!place.threshold && turnTo(place.target) < aheadDeg &&
        calcDistance2(aircraft.position, place.target) < nearMetres)
        stage_ = Stage::AtTarget;

    if (stage_ < Stage::AtTarget || turnTo(place.target) < 90 || !next_ || turnTo(*next_) > aheadDeg)
        turnedAt_.reset();
    else if (!turnedAt_)
        turnedAt_ = aircraft.position;
    const double metresPerSecond =
        std::max(aircraft.groundSpeedKnots, slowestFlightKnots) * metresPerSecondPerKnot;
    return turnedAt_ && calcDistance2(*turnedAt_, aircraft.position) > longerThanRaceTrack * metresPerSecond;
}
