#include "procedures/LegEnd.h"

#include <cmath>

#include "foundation/geo/aviation.h"
#include "foundation/geo/geodesy.h"
#include "foundation/math/angles.h"

void LegEnd::update(const Place& place, const Aircraft& aircraft) {
    if (place.threshold) watchLanding(place, aircraft);
    constexpr double elsewhereMetres = 1000, againstDeg = 150;
    const auto goesHisWay = [&] {
        return place.besideMetres > elsewhereMetres ||
               std::abs(Angle180(aircraft.headingDegrees - place.threshold->course)) > againstDeg;
    };
    isOver_ = (place.isAtEnd && (hasComeDown() || !place.threshold)) || landing_ == Landing::Taxiing ||
              (landing_ == Landing::UpAgain && goesHisWay());
}

/// He comes down the final, or turns onto the runway later. Who then passes beside the runway, or higher than
/// satellites err when one lands, still has to land. Who takes off passes the same places, but hasn't been up
/// before.
void LegEnd::watchLanding(const Place& place, const Aircraft& aircraft) {
    constexpr double nearMetres = 200, aboutAlongDeg = 45, inFlightMetres = 50, tooHighMetres = 120;
    const double height = aircraft.altitudeMetres - place.threshold->altitude;
    const bool isUp = height > inFlightMetres, isSlow = aircraft.groundSpeedKnots <= slowestFlightKnots;
    const bool isFlying = isUp && !isSlow && !place.isPastThreshold;
    const bool isAlong =
        std::abs(Angle180(aircraft.headingDegrees - place.threshold->course)) < aboutAlongDeg;
    const bool isAtThreshold = calcDistance2(aircraft.position, place.threshold->position) < nearMetres;

    if (landing_ == Landing::Ahead && isFlying) landing_ = Landing::HasFlown;
    if (landing_ == Landing::HasFlown &&
        (place.isPastThreshold || (isAlong && ((isAtThreshold && !isUp) || place.isOnFinal))))
        landing_ = Landing::Down;
    if (landing_ == Landing::Down && isFlying &&
        (place.isBesideRunway || (isAtThreshold && height > tooHighMetres)))
        landing_ = Landing::HasFlown;

    constexpr double lowMetres = 30, rollingShare = 0.8, taxiingKnots = 10, fieldMetres = 2000;
    if (isUp) flyingKnots_ = aircraft.groundSpeedKnots;
    if (landing_ == Landing::Down && height < lowMetres &&
        aircraft.groundSpeedKnots < rollingShare * flyingKnots_)
        landing_ = Landing::OnGround;
    if (landing_ > Landing::Ahead && !isUp && aircraft.groundSpeedKnots <= taxiingKnots &&
        calcDistance2(aircraft.position, place.threshold->position) < fieldMetres)
        landing_ = Landing::Taxiing;
    if (landing_ >= Landing::OnGround && isFlying) landing_ = Landing::UpAgain;
}
