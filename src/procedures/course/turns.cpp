/*
 * Builds turns as points on a circle, and direct routes that start with such a turn. Speed and
 * rate give the radius, and a TurnCircle gives position and course after any number of degrees,
 * for calcTurn as well as for the turn towards a target. calcTurn knows its end course beforehand,
 * whereas the direct route turns step by step until the target changes sides, and then adds a
 * line.
 */
#include "procedures/course/turns.h"

#include <algorithm>
#include <cmath>

#include "foundation/geo/units.h"
#include "procedures/course/courseLists.h"
#include "procedures/course/flatMap.h"
#include "procedures/course/lines.h"

/// Of a speed, rate or step: something that can be divided by and multiplied with.
static double usableAmount(double value) {
    // Amounts below the lower bound count as 1 and not as the bound, so 0.0005 becomes 1 while
    // 0.001 stays. A value that is not a number fails the comparison and becomes 1 too.
    constexpr double nearlyZero = 1e-3, beyondAnyAircraft = 1e4;
    return std::abs(value) >= nearlyZero ? std::min(std::abs(value), beyondAnyAircraft) : 1;
}

double calcTurnRadius(double groundSpeed, double turnRate) {
    // Speed in metres per second over the rate in radians per second: 120 knots at 3 °/s give 61.7
    // / 0.0524, about 1180 m.
    return usableAmount(groundSpeed) * metresPerSecondPerKnot / (usableAmount(turnRate) / degreesPerRadian);
}

namespace {

/// The circle that an aircraft flies from a position and course. `side` is 1 to the right, -1 to the left.
struct TurnCircle {
    ChartPosition start;
    double startCourse;
    double side;
    double radius;

    double courseAfter(double degrees) const { return startCourse + side * degrees; }
    ChartPosition positionAfter(double degrees) const {
        // From the start to the centre, then from the centre back out to the circle. A right turn
        // of 90° from north ends one radius east and one radius north. Each point is reckoned from
        // the start, so errors do not add up.
        return fromFlat(start, toTurnCentre(startCourse, side, radius) -
                                   toTurnCentre(courseAfter(degrees), side, radius));
    }
};

}  // namespace

CourseList calcTurn(const ChartPosition& start, double startCourse, double endCourse, double turnRate,
                    double groundSpeed, double altitudeStart, double altitudeEnd, bool isEntry,
                    double stepDegrees, bool leftOnReversal) {
    const double from = Angle0to360(startCourse), to = Angle0to360(endCourse);
    const double clockwise = Angle0to360(to - from);
    const bool isRight = std::abs(clockwise - 180) < 1 ? !leftOnReversal : clockwise < 180;
    // From 350 to 20 this is 30 to the right, from 20 to 350 it is 30 to the left.
    const double total = isRight ? clockwise : Angle0to360(from - to);
    const double radius = calcTurnRadius(groundSpeed, std::max(1.0, std::abs(turnRate)));
    const TurnCircle circle{start, from, isRight ? 1.0 : -1.0, radius};
    const double step = usableAmount(stepDegrees);

    CourseList list{{start, altitudeStart, from, isEntry}};
    // The end is left to the line after the loop, so a total of 30 in steps of 15 gives no double
    // point. With no turn at all the loop does not run, which also avoids dividing by a total of
    // 0, and the list holds the same place twice.
    for (int k = 1; k * step < total; ++k) {
        const double turned = k * step;
        list.push_back({circle.positionAfter(turned),
                        altitudeStart + turned / total * (altitudeEnd - altitudeStart),
                        Angle0to360(circle.courseAfter(turned)), isEntry});
    }
    list.push_back({circle.positionAfter(total), altitudeEnd, to, isEntry});
    return list;
}

static double findSide(const ChartPosition& from, double course, const ChartPosition& target) {
    // A target dead ahead counts as left.
    return Angle180(calcBearing2(from, target) - course) > 0 ? 1 : -1;
}

/// Turns until the target is about to pass the nose. False when it never does, as it lies inside the circle.
static bool appendTurnTowards(CourseList& list, double course, const ChartPosition& target, double step,
                              double radius) {
    // A copy, as the list grows below and may move its elements.
    const CourseElement start = list.back();
    const TurnCircle circle{start.position, course, findSide(start.position, course, target), radius};
    for (int k = 1; k * step <= 360; ++k) {
        const CourseElement point{circle.positionAfter(k * step), start.altitude,
                                  circle.courseAfter(k * step), start.isEntry};
        // The point that has turned too far is not added, so the list ends with the target less
        // than one step off the nose.
        if (findSide(point.position, point.course, target) != circle.side) return true;
        list.push_back(point);
    }
    return false;
}

CourseList calcDirectWithStartingTurn(const ChartPosition& from, double course, const ChartPosition& to,
                                      double stepDegrees, double groundSpeed, double turnRate,
                                      double altitudeFrom, double altitudeTo, bool isEntry) {
    const auto straight = [&] { return calcLine(from, to, altitudeFrom, altitudeTo, isEntry); };
    const double radius = calcTurnRadius(groundSpeed, turnRate);
    // A target inside the turning circle is at most one diameter away. The lead-in moves the
    // circle, so the turn itself can still fail further down.
    if (2 * radius > calcDistance2(from, to)) return straight();

    constexpr double leadInHours = 5.0 / 3600;
    // Five seconds of flight, about 0.17 NM at 120 knots, but no more than one radius, which is
    // the smaller of the two in very tight turns.
    const double leadInNm = std::min(radius / metresPerNauticalMile, usableAmount(groundSpeed) * leadInHours);
    CourseList list = calcLine(from, course, leadInNm, altitudeFrom, altitudeFrom, isEntry);
    if (!appendTurnTowards(list, course, to, usableAmount(stepDegrees), radius)) return straight();
    // All pieces are level at first. The altitude change is applied once the whole list is joined.
    appendCourseList(list, calcLine(list.back().position, to, altitudeFrom, altitudeFrom, isEntry));
    applyAltitudeChange(list, altitudeTo - altitudeFrom, levelThresholdMetres);
    return list;
}
