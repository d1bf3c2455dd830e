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

/// How the turn onto the line has to move along the line so that it begins on the leg, which begins at the
/// origin. Where the two are about parallel it begins at once.
static FlatVector calcShift(FlatVector turnBegin, FlatVector line, FlatVector leg) {
    constexpr double parallel = 0.01;
    const double sine = cross(leg, line);
    return std::abs(sine) > parallel ? line * (cross(turnBegin, leg) / sine) : -turnBegin;
}

/// On the great circle from one position to another, at this distance before the end.
static ChartPosition findPointBefore(const ChartPosition& end, double metres, const ChartPosition& start) {
    const double whole = calcDistance2(start, end);
    const auto weigh = [](double arcMetres) {
        return std::sin(arcMetres / metresPerDegree / degreesPerRadian);
    };
    ChartPosition point;
    calcChartPositionFromVector(
        calcVectorFromChartPositionf64(start.longitude, start.latitude) * weigh(metres) +
            calcVectorFromChartPositionf64(end.longitude, end.latitude) * weigh(whole - metres),
        point.longitude, point.latitude);
    return point;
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
    appendCourseList(list, calcLine(turnEnd, findPointBefore(fix, farFixMetres, turnEnd), start.altitude,
                                    start.altitude, false));
    return list;
}

/// A turn onto the intercept heading, a straight leg, and a turn that ends on the line. Empty so close to the
/// line that the two turns overlap, and where `continueToFix` finds the fix already passed.
static CourseList calcJoin(const CourseElement& start, const ChartPosition& fix, double backAlongLine,
                           double interceptAngle, double turnRate, double groundSpeed, double stepDegrees,
                           bool continueToFix) {
    const auto turn = [&](const ChartPosition& from, double fromCourse, double toCourse) {
        return calcTurn(from, fromCourse, toCourse, turnRate, groundSpeed, start.altitude, start.altitude,
                        start.isEntry, stepDegrees, true);
    };
    const double backHeading = chooseBackHeading(backAlongLine, interceptAngle, -toFlat(start.position, fix));
    const FlatVector back = directionOf(backHeading), line = directionOf(backAlongLine);
    CourseList join = turn(start.position, start.course, backHeading + 180);

    // The turn onto the line is built backwards, at first from the fix, and moves along the line until the
    // leg meets it. The flat map is right nearby only: a long leg goes on in pieces, and aims anew from each.
    constexpr double pieceMetres = 10 * metresPerNauticalMile, tenthOfDegree = 0.002;
    constexpr int mostSteps = 100;
    FlatVector fromFix(0, 0);
    CourseList lineTurn = turn(fix, backAlongLine, backHeading);
    double legMetres = 0;
    for (int i = 0; i < mostSteps; ++i) {
        const ChartPosition from = join.back().position;
        const FlatVector shift = calcShift(toFlat(from, lineTurn.back().position), line, back);
        if (i == 0 || shift.getLength() > tenthOfDegree * std::abs(legMetres)) {
            fromFix += shift;
            lineTurn = turn(fromFlat(fix, fromFix), backAlongLine, backHeading);
            legMetres = -toFlat(from, lineTurn.back().position).dotProduct(back);
        } else if (legMetres > pieceMetres) {
            join.push_back(join.back());
            join.back().position = fromFlat(from, back * -pieceMetres);
            legMetres -= pieceMetres;
        } else {
            break;
        }
    }
    if (legMetres < -samePlaceMetres || (continueToFix && fromFix.dotProduct(line) < 0)) return {};

    appendCourseList(join, reverseCourseList(lineTurn));
    constexpr double besideFixMetres = 30;
    if (continueToFix && fromFix.getLength() > besideFixMetres) {
        join.push_back(join.back());
        join.back().position = fix;
    }
    return join;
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
    const double backAlongLine = Angle0to360(reciprocal ? lineCourse : lineCourse + 180);
    CourseList join = calcJoin(begin, fix, backAlongLine, interceptAngle, turnRate, groundSpeed, stepDegrees,
                               continueToFix);
    if (join.empty())
        join = calcCloseJoin(begin, fix, backAlongLine + 180, continueToFix, groundSpeed, turnRate);
    appendCourseList(list, join);
    applyAltitudeChange(list, targetAltitude - startAltitude, levelThresholdMetres);
    return list;
}
