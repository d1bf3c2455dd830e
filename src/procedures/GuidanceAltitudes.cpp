// The altitudes of a course list: what the plan sets, what leads there from the aircraft, and the one that it
// has where he is. plan/ToldAltitude.cpp makes of it what the pilot is told.

#include <algorithm>
#include <cmath>
#include <span>

#include "foundation/geo/geodesy.h"
#include "foundation/geo/units.h"
#include "foundation/math/angles.h"
#include "procedures/Guidance.h"
#include "procedures/course/courseLists.h"
#include "procedures/course/flatMap.h"

/// Where a pattern is joined in its climb the plan sets the altitude of the top: everybody climbs as he can.
void Guidance::findPlannedAltitude(bool isAuto) {
    plannedPoint = courseList.size();
    plannedAltitude = autoAltitude;
    if (courseList.empty() || isAuto) return;
    plannedPoint = courseOrder.pattern ? courseOrder.pattern->begin : courseList.size() - 1;
    auto top = courseList.cbegin() + static_cast<std::ptrdiff_t>(plannedPoint);
    while (top + 1 != courseList.cend() && top[1].altitude >= top->altitude) ++top;
    plannedAltitude = top->altitude;
}

bool Guidance::isPastThreshold() const {
    return isPastEnd() && courseOrder.line && courseOrder.line->goAround;
}

double Guidance::getPlannedTop() const {
    if (isPastThreshold() || plannedPoint == courseList.size()) return autoAltitude;
    return std::ranges::max(std::span(courseList).subspan(plannedPoint), {}, &CourseElement::altitude)
        .altitude;
}

bool Guidance::isNearPlanned() const {
    return plannedPoint < courseList.size() &&
           calcDistance2(closestPosition, courseList[plannedPoint].position) < metresPerNauticalMile;
}

bool Guidance::joinsClimb() const {
    return isBeforePlanned() && plannedPoint < courseList.size() &&
           courseList[plannedPoint].altitude < plannedAltitude;
}

/// Makes the aircraft's place a point of the list, before the pattern, unless there is one nearby.
void Guidance::splitAtAircraft() {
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

/// The points that have been passed get the altitude at the aircraft: who turns back isn't led down.
void Guidance::leadFrom(double metres) {
    const bool isLevel = plannedAltitude == autoAltitude;
    if (!isLevel) splitAtAircraft();
    const std::size_t last = std::min(plannedPoint, courseList.size() - 1);
    const double lastMetres =
        isLevel ? metres : std::clamp(metres, courseList[last].altitude, plannedAltitude);
    const double here =
        metresTo[closestSegment] + calcDistance2(courseList[closestSegment].position, closestPosition);
    const double way = std::max(metresTo[last] - here, samePlaceMetres);
    for (std::size_t i = 0; i < plannedPoint; ++i) {
        const double ahead = metresTo[std::max(i, closestSegment)] - here;
        courseList[i].altitude = std::lerp(metres, lastMetres, std::min(ahead / way, 1.0));
    }
}

/// In the descent of an approach: more than twice as high above the runway as the course.
bool Guidance::isTooHighToLand(const ClosestPoint& place, double altitudeMetres) const {
    if (!courseOrder.pattern || place.gradient >= 0) return false;
    const double runway = courseList[courseOrder.pattern->goal].altitude;
    constexpr double somewhatMetres = 200 * metresPerFoot;
    return altitudeMetres - place.altitude > std::max(place.altitude - runway, somewhatMetres);
}

/// On a slope the point that is closest in space isn't abeam, so the altitude is taken abeam, though within
/// the segment's: extended beyond the course its slope would lead into the ground.
void Guidance::calculateAltitudes(const ClosestPoint& closest, const ChartPosition& position, double altitude,
                                  double heading) {
    fliesAway = std::abs(Angle180(heading - closest.course)) > 90 || isTooHighToLand(closest, altitude);
    double commandedMetres = closest.altitude;
    if (closest.segment + 1 < courseList.size()) {
        const auto [low, high] =
            std::minmax(courseList[closest.segment].altitude, courseList[closest.segment + 1].altitude);
        commandedMetres +=
            closest.gradient * toFlat(closest.position, position).dotProduct(directionOf(closest.course));
        commandedMetres = std::clamp(commandedMetres, low, high);
    }
    commandedAltitude = commandedMetres / metresPerFoot;
    altitudeDeviation = (altitude - commandedMetres) / metresPerFoot;
}
