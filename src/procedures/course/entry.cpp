/*
 * Finds the shortest way from one position and course to another that consists of a turn, a
 * straight tangent and a second turn. findShortestPath() compares the possible circles in a flat
 * frame with the start as origin; listPoints() makes points of the winner, and
 * setAltitudesAndCourses() slopes them. calcPerfectEntry() first flies direct to a nearer point
 * when the target is far off, while calcEntryLength() needs just the length of the path.
 */
#include "procedures/course/entry.h"

#include <cmath>
#include <iostream>
#include <optional>

#include "foundation/geo/units.h"
#include "procedures/course/courseLists.h"
#include "procedures/course/flatMap.h"
#include "procedures/course/turns.h"

namespace {

constexpr double farTargetMetres = 50 * metresPerNauticalMile;
constexpr double joinMetres = 25 * metresPerNauticalMile;
constexpr double arcStepDeg = 9;
/// Rounding must not make a full circle of an arc that is none.
constexpr double noArcDeg = 0.01;

struct Circle {
    FlatVector centre;
    double side;  // 1 clockwise, -1 the other way
    double radius;

    static Circle through(FlatVector point, double course, double side, double radius) {
        return {point + toTurnCentre(course, side, radius), side, radius};
    }
    /// Where it is flown on the course.
    FlatVector at(double course) const { return centre - toTurnCentre(course, side, radius); }
    // Clockwise from 350 to 10 degrees is 20, the other way 340. A result such as 359.995 is
    // rounding and counts as 0.
    double degreesBetween(double fromCourse, double toCourse) const {
        const double degrees = Angle0to360(side * (toCourse - fromCourse));
        return degrees < noArcDeg || degrees > 360 - noArcDeg ? 0 : degrees;
    }
};

/// Round one circle, along the tangent, round the other.
struct Path {
    Circle first;
    double tangentCourse;
    Circle second;
    double length;
};

// Both circles must have the same radius. If they turn the same way, the tangent is parallel to
// the line between the centres, which has no direction when these coincide. If they turn opposite
// ways, it crosses that line, and exists when the circles lie apart: with radii of 1000 m and
// centres 4000 m apart it is off by asin(0.5), or 30 degrees.
std::optional<double> findTangentCourse(const Circle& from, const Circle& to) {
    constexpr double tolerance = 1e-8;
    const FlatVector between = to.centre - from.centre;
    const double distance = between.getLength();
    if (from.side == to.side) return distance > tolerance ? std::optional(courseOf(between)) : std::nullopt;
    if (!(from.radius < distance / 2 - tolerance)) return std::nullopt;
    return courseOf(between) + from.side * std::asin(2 * from.radius / distance) * degreesPerRadian;
}

/// From the origin.
std::optional<Path> findShortestPath(double startCourse, FlatVector target, double targetCourse,
                                     double radius) {
    std::optional<Path> best;
    // Tries the four pairs of turn directions. When the target is the start on the same course,
    // none has a tangent and the result is empty.
    for (const double firstSide : {1, -1}) {
        for (const double secondSide : {1, -1}) {
            const Circle first = Circle::through({0, 0}, startCourse, firstSide, radius);
            const Circle second = Circle::through(target, targetCourse, secondSide, radius);
            const std::optional<double> course = findTangentCourse(first, second);
            if (!course) continue;
            const double turned =
                first.degreesBetween(startCourse, *course) + second.degreesBetween(*course, targetCourse);
            const double length =
                radius * turned / degreesPerRadian + first.at(*course).getDistanceFrom(second.at(*course));
            constexpr double roundTheEarth = 360 * metresPerDegree;
            if (length < (best ? best->length : roundTheEarth)) best = Path{first, *course, second, length};
        }
    }
    return best;
}

/// The points between start and target.
std::vector<FlatVector> listPoints(const Path& path, double startCourse, double targetCourse) {
    std::vector<FlatVector> points;
    const auto addInsideOfArc = [&](const Circle& circle, double fromCourse, double toCourse) {
        const double total = circle.degreesBetween(fromCourse, toCourse);
        // Leaves out both ends, which are added separately: an arc of 30 degrees gets points at 9,
        // 18 and 27, one of 27 degrees at 9 and 18.
        for (double turned = arcStepDeg; turned < total - noArcDeg; turned += arcStepDeg)
            points.push_back(circle.at(fromCourse + circle.side * turned));
    };
    addInsideOfArc(path.first, startCourse, path.tangentCourse);
    points.push_back(path.first.at(path.tangentCourse));
    points.push_back(path.second.at(path.tangentCourse));
    addInsideOfArc(path.second, path.tangentCourse, targetCourse);
    return points;
}

/// For all points but the last, which is complete.
void setAltitudesAndCourses(CourseList& list, double startAltitude) {
    const double total = calcCourseLength(list);
    double remaining = 0;
    // Goes backwards, so that a point in the same place as the next, as after an arc of no length,
    // can take over a course that is already set. The list must not be empty.
    for (std::size_t i = list.size() - 1; i-- > 0;) {
        const CourseElement& next = list[i + 1];
        const double metres = calcDistance2(list[i].position, next.position);
        remaining += metres;
        // With 2500 m of 10000 m left on the way from 2000 m down to 1000 m, the point gets 1250
        // m.
        list[i].altitude = std::lerp(list.back().altitude, startAltitude, total > 0 ? remaining / total : 1);
        list[i].course =
            metres < samePlaceMetres ? next.course : calcBearing2(list[i].position, next.position);
    }
    list.front().altitude = startAltitude;
}

}  // namespace

CourseList calcPerfectEntry(ChartPosition start, double startAltitude, double startCourse,
                            ChartPosition target, double targetAltitude, double targetCourse,
                            double groundSpeed, double turnRate) {
    CourseList list;
    if (calcDistance2(start, target) > farTargetMetres) {
        const double outbound = calcBearing2(target, start);
        const ChartPosition join = moveAlong(target, outbound, joinMetres);
        const double toJoin = calcDistance2(start, join);
        // From 80 NM out the join is about 55 NM away, so 55/80 of a descent from 3000 m to 1000 m
        // is done there, at 1625 m.
        const double joinAltitude = std::lerp(startAltitude, targetAltitude, toJoin / (toJoin + joinMetres));
        list = calcDirectWithStartingTurn(start, startCourse, join, turnStepDegrees, groundSpeed, turnRate,
                                          startAltitude, joinAltitude, true);
        std::cout << "D-> to faf\n";
        // From here on the join, on course for the target, takes the place of the start.
        start = join;
        startAltitude = joinAltitude;
        startCourse = Angle0to360(outbound + 180);
    }

    CourseList entry{{.position = start, .isEntry = true}};
    const double radius = calcTurnRadius(groundSpeed, turnRate);
    if (const std::optional<Path> path =
            findShortestPath(startCourse, toFlat(start, target), targetCourse, radius))
        for (const FlatVector& point : listPoints(*path, startCourse, targetCourse))
            entry.push_back({.position = fromFlat(start, point), .isEntry = true});
    entry.push_back({target, targetAltitude, targetCourse, true});
    setAltitudesAndCourses(entry, startAltitude);
    appendCourseList(list, entry);
    return list;
}

// The figure covers turn, tangent and turn for a far target too, without the direct leg of
// calcPerfectEntry(). When there is no path it is the straight distance.
double calcEntryLength(const ChartPosition& start, double startCourse, const ChartPosition& target,
                       double targetCourse, double groundSpeed, double turnRate) {
    const double radius = calcTurnRadius(groundSpeed, turnRate);
    const auto path = findShortestPath(startCourse, toFlat(start, target), targetCourse, radius);
    return path ? path->length : calcDistance2(start, target);
}
