#include "procedures/course/interception.h"

#include <cmath>

#include "foundation/geo/aviation.h"
#include "procedures/course/courseLists.h"
#include "procedures/course/flatMap.h"
#include "procedures/course/lines.h"
#include "procedures/course/turns.h"

static double cross(FlatVector a, FlatVector b) { return a.X * b.Y - a.Y * b.X; }

/// Of the two ways back from the line, the one that leads more towards the aircraft.
static double chooseBackHeading(double backAlongLine, double interceptAngle, FlatVector towardsAircraft) {
    const double left = backAlongLine - interceptAngle, right = backAlongLine + interceptAngle;
    return directionOf(left).dotProduct(towardsAircraft) > directionOf(right).dotProduct(towardsAircraft)
               ? left
               : right;
}

/// How the turn onto the line has to move along the line so that it begins on the intercept leg. Where the
/// two never meet, it moves to the origin.
static FlatVector calcShift(FlatVector turnBegin, double backAlongLine, FlatVector legBegin,
                            double backHeading) {
    constexpr double reachMetres = 10000, tolerance = 1e-6;
    const FlatVector line = directionOf(backAlongLine) * reachMetres;
    const FlatVector leg = directionOf(backHeading) * reachMetres;
    const FlatVector apart = turnBegin - legBegin;
    if (std::abs(cross(leg, line)) > tolerance) return line * (cross(apart, leg) / cross(leg, line));
    if (std::abs(cross(apart, leg)) > tolerance || std::abs(cross(line, apart)) > tolerance)
        return -turnBegin;

    // Both lie on one line.
    const auto endsLeg = [&](FlatVector point) {
        return point.getDistanceFrom(legBegin) <= tolerance ||
               point.getDistanceFrom(legBegin + leg) <= tolerance;
    };
    if (endsLeg(turnBegin)) return {0, 0};
    if (endsLeg(turnBegin + line)) return line;
    const FlatVector lineMiddle = turnBegin + line / 2, legMiddle = legBegin + leg / 2;
    if (lineMiddle.getDistanceFrom(legMiddle) > reachMetres) return -turnBegin;
    return (lineMiddle + legMiddle) / 2 - turnBegin;
}

CourseList calculateInterception(ChartPosition start, double startCourse, double startAltitude,
                                 ChartPosition fix, double lineCourse, double targetAltitude, double turnRate,
                                 double groundSpeed, bool reciprocal, double interceptAngle,
                                 double stepDegrees, bool continueToFix, bool isEntry) {
    const auto turn = [&](const ChartPosition& from, double fromCourse, double toCourse, bool entry) {
        return calcTurn(from, fromCourse, toCourse, turnRate, groundSpeed, startAltitude, startAltitude,
                        entry, stepDegrees, true);
    };

    CourseList list;
    constexpr double farFixMetres = 35 * metresPerNauticalMile;
    if (calcDistance2(start, fix) > farFixMetres) {
        list = turn(start, startCourse, calcBearing2(start, fix), true);
        const ChartPosition turnEnd = list.back().position;
        const double outbound = calcBearing2(fix, turnEnd);
        start = moveAlong(fix, outbound, farFixMetres);
        startCourse = Angle0to360(outbound + 180);
        appendCourseList(list, calcLine(turnEnd, start, startAltitude, startAltitude, false));
    }

    // The turn onto the line is built backwards from the fix, and then moved along the line.
    const double backAlongLine = Angle0to360(reciprocal ? lineCourse : lineCourse + 180);
    const double backHeading = chooseBackHeading(backAlongLine, interceptAngle, -toFlat(start, fix));
    const CourseList startTurn = turn(start, startCourse, backHeading + 180, isEntry);
    CourseList fixTurn = turn(fix, backAlongLine, backHeading, isEntry);
    FlatVector shift = calcShift(toFlat(start, fixTurn.back().position), backAlongLine,
                                 toFlat(start, startTurn.back().position), backHeading);
    if (continueToFix && shift.dotProduct(directionOf(backAlongLine)) < 0) shift = FlatVector(0, 0);
    const CourseElement atFix = fixTurn.front();
    for (CourseElement& element : fixTurn) element.position = fromFlat(element.position, shift);
    constexpr double besideFixMetres = 30;
    if (continueToFix && shift.getLength() > besideFixMetres) fixTurn.insert(fixTurn.begin(), atFix);

    appendCourseList(list, startTurn);
    appendCourseList(list, reverseCourseList(fixTurn));
    const CourseList ends{list.front(), list.back()};
    courseListCleansing(list, 1.5 * stepDegrees);
    if (list.size() < 2) list = ends;
    applyAltitudeChange(list, targetAltitude - startAltitude, levelThresholdMetres);
    return list;
}
