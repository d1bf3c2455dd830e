#include "procedures/approach/TrafficCircuit.h"

#include <algorithm>
#include <cmath>
#include <numbers>

#include "foundation/geo/units.h"
#include "procedures/course/courseLists.h"
#include "procedures/course/flatMap.h"
#include "procedures/course/lines.h"
#include "procedures/course/turns.h"

/// A final that is about level, or climbs, would make the base leg endless or turn it round.
static double chooseGradient(double heightMetres, double distanceMetres) {
    constexpr double footPerMile = metresPerFoot / metresPerNauticalMile;
    constexpr double flattest = 100 * footPerMile, usual = 500 * footPerMile;
    const double gradient = distanceMetres < samePlaceMetres ? 0 : heightMetres / distanceMetres;
    return gradient >= flattest ? gradient : usual;
}

static CourseList calcCircuitLeg(const ChartPosition& from, double course, double metres, double fromAltitude,
                                 double toAltitude, bool isEntry) {
    return calcLine(from, course, metres / metresPerNauticalMile, fromAltitude, toAltitude, 1, isEntry);
}

TrafficCircuit::TrafficCircuit(const Shape& shape)
    : shape_(shape),
      crosswindCourse_(Angle0to360(shape.runwayDirection + (shape.isLeftTraffic ? -90 : 90))),
      fafDistanceMetres_(calcDistance2(shape.threshold, shape.fafPos)),
      gradient_(chooseGradient(shape.fafAlt - shape.thresholdElevation, fafDistanceMetres_)),
      quarterTurnMetres_(calcTurnRadius(shape.groundSpeedKnots, standardTurnRate) * std::numbers::pi / 2),
      turnAltitude_(std::min(shape.tpAltitude, shape.fafAlt + quarterTurnMetres_ * gradient_)) {}

CourseList TrafficCircuit::turn(const ChartPosition& from, double fromCourse, double toCourse,
                                double fromAltitude, double toAltitude, bool isEntry) const {
    return calcTurn(from, fromCourse, toCourse, standardTurnRate, shape_.groundSpeedKnots, fromAltitude,
                    toAltitude, isEntry, turnStepDegrees, true);
}

void TrafficCircuit::appendSlope(CourseList& list, bool isEntry) const {
    constexpr double levelMetres = 10;
    const double height = shape_.tpAltitude - turnAltitude_;
    if (height > levelMetres)
        appendCourseList(list, calcCircuitLeg(list.back().position, crosswindCourse_, height / gradient_,
                                              turnAltitude_, shape_.tpAltitude, isEntry));
}

CourseList TrafficCircuit::calcUpwind() const {
    return calcCircuitLeg(shape_.farThreshold, shape_.runwayDirection, fafDistanceMetres_,
                          shape_.thresholdElevation + shape_.upwindHeight, shape_.fafAlt, true);
}

CourseList TrafficCircuit::calcCrosswind() const {
    CourseList list = turn(calcUpwind().back().position, shape_.runwayDirection, crosswindCourse_,
                           shape_.fafAlt, turnAltitude_, true);
    appendSlope(list, true);
    return list;
}

/// From the FAF to the threshold, as far as a base leg can turn onto it.
double TrafficCircuit::calcFinalCourse() const {
    if (fafDistanceMetres_ < samePlaceMetres) return shape_.runwayDirection;
    constexpr double widestDeg = 65;
    const double bearing = calcBearing2(shape_.fafPos, shape_.threshold);
    const double offset = Angle180(bearing - shape_.runwayDirection);
    if (std::abs(offset) <= widestDeg) return bearing;
    return std::round(Angle0to360(shape_.runwayDirection + std::copysign(widestDeg, offset)));
}

/// What keeps the downwind on its side when the FAF lies on the other one. Else 0.
double TrafficCircuit::calcBaseExtensionMetres() const {
    constexpr double onCentrelineDeg = 0.5;
    const double offset = Angle180(calcFinalCourse() - shape_.runwayDirection);
    const double beyondCentreline = shape_.isLeftTraffic ? -offset : offset;
    if (beyondCentreline <= onCentrelineDeg) return 0;
    return fafDistanceMetres_ * std::sin(beyondCentreline / degreesPerRadian) + quarterTurnMetres_;
}

/// Built backwards from the FAF, which makes the base a crosswind and the downwind an upwind.
CourseList TrafficCircuit::calcDownwindAndBase() const {
    const double upwindCourse = shape_.runwayDirection, altitude = shape_.tpAltitude;
    CourseList list =
        turn(shape_.fafPos, calcFinalCourse() + 180, crosswindCourse_, shape_.fafAlt, turnAltitude_, false);
    appendSlope(list, false);
    if (const double extension = calcBaseExtensionMetres(); extension > 0) {
        const CourseElement from = list.back();
        appendCourseList(list, calcCircuitLeg(from.position, crosswindCourse_, extension, from.altitude,
                                              from.altitude, false));
    }
    appendCourseList(list,
                     turn(list.back().position, crosswindCourse_, upwindCourse, altitude, altitude, false));

    const ChartPosition downwindEnd = list.back().position, upwindEnd = calcUpwind().back().position;
    const double offAxis = calcBearing2(downwindEnd, upwindEnd) - upwindCourse;
    const double untilAbeam = std::cos(offAxis / degreesPerRadian) * calcDistance2(downwindEnd, upwindEnd);
    appendCourseList(list, calcCircuitLeg(downwindEnd, upwindCourse, untilAbeam, altitude, altitude, false));
    appendCourseList(
        list, turn(list.back().position, upwindCourse, crosswindCourse_ + 180, altitude, altitude, false));
    return reverseCourseList(list);
}
