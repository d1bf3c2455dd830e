// The altitude that the pilot is told, from top to bottom: what the plan sets, what the course draws from the
// aircraft to there, what becomes of that when he flies otherwise (ClimbWatch.h tells when he does), and what
// he is told in the end. FlightPlan hands the altitude on from leg to leg.

#include <algorithm>
#include <cmath>
#include <span>

#include "foundation/geo/geodesy.h"
#include "foundation/geo/units.h"
#include "foundation/math/angles.h"
#include "procedures/IProcedure.h"
#include "procedures/course/courseLists.h"
#include "procedures/course/flatMap.h"

/// Where a pattern is joined in its climb the plan sets the altitude of the top: everybody climbs as he can.
void IProcedure::findPlannedAltitude() {
    plannedPoint = courseList.size();
    plannedAltitude = autoAltitude;
    if (courseList.empty() || (isLocationAltitudeMutable() && locationAltitude == autoAltitude)) return;
    plannedPoint = courseOrder.pattern ? courseOrder.pattern->begin : courseList.size() - 1;
    auto top = courseList.cbegin() + static_cast<std::ptrdiff_t>(plannedPoint);
    while (top + 1 != courseList.cend() && top[1].altitude >= top->altitude) ++top;
    plannedAltitude = top->altitude;
}

/// Makes the aircraft's place a point of the list, before the pattern, unless there is one nearby.
void IProcedure::splitAtAircraft() {
    constexpr double nearMetres = 500;
    if (calcDistance2(courseList[closestSegment].position, closestPosition) < nearMetres) return;
    CourseElement here = courseList[closestSegment];
    here.position = closestPosition;
    here.course = closestCourse;
    courseList.insert(courseList.begin() + static_cast<std::ptrdiff_t>(++closestSegment), here);
    measureCourse();
    ++plannedPoint;
    skippedTo.reset();
    if (!courseOrder.pattern) return;
    auto& [begin, goal, end, isLoop] = *courseOrder.pattern;
    for (std::size_t* point : {&begin, &goal, &end})
        if (*point > 0) ++*point;
}

/// From the aircraft on evenly to the altitude that the plan sets, if any. Who turns back keeps this one.
void IProcedure::leadFrom(double metres) {
    const bool isLevel = plannedAltitude == autoAltitude;
    if (!isLevel) splitAtAircraft();
    const std::size_t last = std::min(plannedPoint, courseList.size() - 1);
    const double lastMetres =
        isLevel ? metres : std::clamp(metres, courseList[last].altitude, plannedAltitude);
    const double here =
        metresTo[closestSegment] + calcDistance2(courseList[closestSegment].position, closestPosition);
    const double way = std::max(metresTo[last] - here, samePlaceMetres);
    for (std::size_t i = 0; i < plannedPoint; ++i)
        courseList[i].altitude =
            i < closestSegment ? metres
                               : std::lerp(metres, lastMetres, std::min((metresTo[i] - here) / way, 1.0));
    leastTold = joinsClimb() ? std::min(metres, plannedAltitude) : lowestAltitude;
}

void IProcedure::beginAt(double metres, bool isPlanned) {
    isBeginPlanned = isPlanned;
    if (plannedPoint > 0 && courseList.front().altitude != metres) leadFrom(metres);
}

/// Whether the aircraft is on its way into the climb of a pattern: nobody sinks to begin that.
bool IProcedure::joinsClimb() const {
    return closestSegment < plannedPoint && plannedPoint < courseList.size() &&
           courseList[plannedPoint].altitude < plannedAltitude;
}

/// Whether the aircraft is between two altitudes that the plan sets.
bool IProcedure::isCommanded() const {
    return isBeginPlanned && closestSegment < plannedPoint && plannedAltitude != autoAltitude;
}

/// The highest altitude that the plan sets from there on.
double IProcedure::getPlannedTop() const {
    return std::ranges::max(std::span(courseList).subspan(plannedPoint), {}, &CourseElement::altitude)
        .altitude;
}

bool IProcedure::stayAhead(double metres) {
    if (closestGradient <= 0 || plannedPoint >= courseList.size()) return false;
    const double reached = std::min(metres, getPlannedTop());
    if (reached <= commandedAltitude * metresPerFoot) return false;
    leastTold = reached;
    return true;
}

bool IProcedure::climbTo(double metres) {
    if (courseList.empty() || isCommanded()) return false;
    if (closestSegment < plannedPoint) {
        constexpr double nearMetres = metresPerNauticalMile;
        if (plannedPoint < courseList.size() &&
            calcDistance2(closestPosition, courseList[plannedPoint].position) < nearMetres)
            return false;
        leadFrom(metres);
        return true;
    }
    const bool isBehindRunway =
        closestSegment + 1 == courseList.size() && courseOrder.line && courseOrder.line->goAround;
    leastTold = isBehindRunway ? metres : std::min(metres, getPlannedTop());
    hasClimbedAway = closestGradient < 0;
    return true;
}

/// In the descent of an approach: more than twice as high above the runway as the course.
bool IProcedure::isTooHighToLand(const ClosestPoint& place, double altitudeMetres) const {
    if (!courseOrder.pattern || place.gradient >= 0) return false;
    const double runway = courseList[courseOrder.pattern->goal].altitude;
    constexpr double somewhatMetres = 200 * metresPerFoot;
    return altitudeMetres - place.altitude > std::max(place.altitude - runway, somewhatMetres);
}

/// The slope ends with its segment: extended beyond the course it would lead into the ground.
void IProcedure::calculateAltitudes(const ClosestPoint& closest, const ChartPosition& position,
                                    double altitude, double heading) {
    const bool fliesAway = std::abs(Angle180(heading - closest.course)) > 90;
    hasClimbedAway = hasClimbedAway && (fliesAway || isTooHighToLand(closest, altitude));
    if (closest.gradient < 0 && !hasClimbedAway && !joinsClimb()) leastTold = lowestAltitude;

    double commandedMetres = closest.altitude;
    if (closest.segment + 1 < courseList.size()) {
        const auto [low, high] =
            std::minmax(courseList[closest.segment].altitude, courseList[closest.segment + 1].altitude);
        commandedMetres +=
            closest.gradient * toFlat(closest.position, position).dotProduct(directionOf(closest.course));
        commandedMetres = std::clamp(commandedMetres, low, high);
    }
    commandedMetres = std::max(commandedMetres, leastTold);
    commandedAltitude = commandedMetres / metresPerFoot;
    altitudeDeviation = (altitude - commandedMetres) / metresPerFoot;
}
