#include "procedures/course/interception.h"

#include <cmath>

#include "foundation/geo/units.h"
#include "procedures/course/courseLists.h"
#include "procedures/course/entry.h"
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

/// Towards a fix beyond 35 NM, as far as that distance. Empty when nearly nothing is left of the way there
/// after the first turn.
static CourseList approachFarFix(const CourseElement& start, const ChartPosition& fix, double turnRate,
                                 double groundSpeed, double stepDegrees) {
    constexpr double farFixMetres = 35 * metresPerNauticalMile, shortestMetres = 2 * metresPerNauticalMile;
    if (calcDistance2(start.position, fix) <= farFixMetres) return {};
    CourseList list = calcTurn(start.position, start.course, calcBearing2(start.position, fix), turnRate,
                               groundSpeed, start.altitude, start.altitude, true, stepDegrees, true);
    const ChartPosition turnEnd = list.back().position;
    if (calcDistance2(turnEnd, fix) < farFixMetres + shortestMetres) return {};
    appendCourseList(list, calcLine(turnEnd, moveAlong(fix, calcBearing2(fix, turnEnd), farFixMetres),
                                    start.altitude, start.altitude, false));
    return list;
}

/// The shortest level way onto the line through the fix: to the fix itself, or else to a point that lies far
/// enough ahead of the start for a gentle join from any heading.
static CourseList calcCloseJoin(const CourseElement& start, const ChartPosition& fix, double course,
                                bool toFix, double groundSpeed, double turnRate) {
    constexpr double radiiAhead = 4;
    const double abeam = toFlat(fix, start.position).dotProduct(directionOf(course));
    const double ahead = toFix ? 0 : abeam + radiiAhead * calcTurnRadius(groundSpeed, turnRate);
    CourseList list =
        calcPerfectEntry(start.position, start.altitude, start.course, moveAlong(fix, course, ahead),
                         start.altitude, course, groundSpeed, turnRate);
    for (CourseElement& element : list) element.isEntry = start.isEntry;
    return list;
}

CourseList calculateInterception(ChartPosition start, double startCourse, double startAltitude,
                                 ChartPosition fix, double lineCourse, double targetAltitude, double turnRate,
                                 double groundSpeed, bool reciprocal, double interceptAngle,
                                 double stepDegrees, bool continueToFix, bool isEntry) {
    CourseElement begin{start, startAltitude, startCourse, isEntry};
    CourseList list = approachFarFix(begin, fix, turnRate, groundSpeed, stepDegrees);
    if (!list.empty()) {
        begin.position = list.back().position;
        begin.course = list.back().course;
    }
    const auto turn = [&](const ChartPosition& from, double fromCourse, double toCourse) {
        return calcTurn(from, fromCourse, toCourse, turnRate, groundSpeed, startAltitude, startAltitude,
                        isEntry, stepDegrees, true);
    };

    // The turn onto the line is built backwards from the fix, and then moved along the line.
    const double backAlongLine = Angle0to360(reciprocal ? lineCourse : lineCourse + 180);
    const double backHeading = chooseBackHeading(backAlongLine, interceptAngle, -toFlat(begin.position, fix));
    CourseList join = turn(begin.position, begin.course, backHeading + 180);
    CourseList fixTurn = turn(fix, backAlongLine, backHeading);
    FlatVector shift = calcShift(toFlat(begin.position, fixTurn.back().position), backAlongLine,
                                 toFlat(begin.position, join.back().position), backHeading);
    if (continueToFix && shift.dotProduct(directionOf(backAlongLine)) < 0) shift = FlatVector(0, 0);
    const CourseElement atFix = fixTurn.front();
    for (CourseElement& element : fixTurn) element.position = fromFlat(element.position, shift);
    constexpr double besideFixMetres = 30;
    if (continueToFix && shift.getLength() > besideFixMetres) fixTurn.insert(fixTurn.begin(), atFix);
    appendCourseList(join, reverseCourseList(fixTurn));

    const ChartPosition first = join.front().position, last = join.back().position;
    courseListCleansing(join, 1.5 * stepDegrees);
    // So close to the line the two turns overlap, and cleansing has taken the start or the end.
    if (join.size() < 2 || join.front().position != first || join.back().position != last)
        join = calcCloseJoin(begin, fix, backAlongLine + 180, continueToFix, groundSpeed, turnRate);

    appendCourseList(list, join);
    applyAltitudeChange(list, targetAltitude - startAltitude, levelThresholdMetres);
    return list;
}
