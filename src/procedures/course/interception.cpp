#include "procedures/course/interception.h"

#include <cmath>

#include "foundation/geo/aviation.h"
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

/// The shortest level way onto the line through `onLine`: to that very point, or else to one that lies far
/// enough ahead of the start for a gentle join from any heading.
static CourseList calcCloseJoin(const CourseElement& start, const CourseElement& onLine, bool toThatPoint,
                                double groundSpeed, double turnRate) {
    constexpr double radiiAhead = 4;
    const double abeam = toFlat(onLine.position, start.position).dotProduct(directionOf(onLine.course));
    const double ahead = toThatPoint ? 0 : abeam + radiiAhead * calcTurnRadius(groundSpeed, turnRate);
    CourseList list = calcPerfectEntry(start.position, start.altitude, start.course,
                                       moveAlong(onLine.position, onLine.course, ahead), start.altitude,
                                       onLine.course, groundSpeed, turnRate);
    for (CourseElement& element : list) element.isEntry = start.isEntry;
    return list;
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

    const CourseList towardsFix = list;
    appendCourseList(list, startTurn);
    appendCourseList(list, reverseCourseList(fixTurn));
    const CourseElement first = list.front(), last = list.back();
    courseListCleansing(list, 1.5 * stepDegrees);
    if (list.size() < 2) {
        list = {first, last};
    } else if (list.front().position != first.position || list.back().position != last.position) {
        // So close to the line the two turns overlap, and cleansing has taken the start or the end.
        list = towardsFix;
        appendCourseList(list, calcCloseJoin({start, startAltitude, startCourse, isEntry}, last,
                                             continueToFix, groundSpeed, turnRate));
    }
    applyAltitudeChange(list, targetAltitude - startAltitude, levelThresholdMetres);
    return list;
}
