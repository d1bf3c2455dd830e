// The guidance of IProcedure: where the aircraft is against the course list.

#include <algorithm>
#include <cmath>
#include <numbers>
#include <utility>

#include "foundation/geo/units.h"
#include "procedures/IProcedure.h"
#include "procedures/course/courseLists.h"
#include "procedures/course/flatMap.h"
#include "procedures/course/turns.h"

using Vector = irr::core::vector3d<double>;

std::optional<IProcedure::ClosestPoint> IProcedure::findClosest(const ChartPosition& position,
                                                                double altitudeMetres) const {
    if (courseList.size() < 2) return std::nullopt;
    const auto locate = [&](const CourseElement& element) {
        return ChartPosition2Vector3df64(position, element.position, element.altitude);
    };
    const Vector aircraft(0, altitudeMetres, 0);
    std::optional<ClosestPoint> closest;
    double smallestSquare = 0;
    Vector to = locate(courseList.front());
    for (std::size_t segment = 0; segment + 1 < courseList.size(); ++segment) {
        const Vector from = std::exchange(to, locate(courseList[segment + 1]));
        const Vector along = to - from;
        const double ahead = (aircraft - from).dotProduct(along), whole = along.getLengthSQ();
        const Vector point = ahead <= 0 ? from : ahead >= whole ? to : from + along * (ahead / whole);
        const double square = point.getDistanceFromSQ(aircraft);
        if (closest && !(square < smallestSquare)) continue;

        smallestSquare = square;
        constexpr double noLengthMetres = 0.1;
        const FlatVector overGround(along.X, along.Z);
        const bool hasLength = overGround.getLength() > noLengthMetres;
        closest = {
            .position = Vector3df642ChartPosition(position, point),
            // Where two pieces are joined the same point comes twice, and has no direction but its own.
            .course = hasLength ? courseOf(overGround) : Angle180(courseList[segment + 1].course),
            .altitude = point.Y,
            .gradient = hasLength ? along.Y / overGround.getLength() : 0,
            .distance = FlatVector(point.X, point.Z).getLength(),
            .segment = segment};
    }
    return closest;
}

/// Whether the course ends in a loop that lies within `metres` of one of its own points.
static bool endsInLoopWithin(double metres, const CourseList& course) {
    const auto isNear = [](const CourseElement& point, double limit) {
        return [&point, limit](const CourseElement& other) {
            return toFlat(point.position, other.position).getLengthSQ() <= limit * limit;
        };
    };
    const auto isAtEnd = isNear(course.back(), samePlaceMetres);
    const std::span loop(std::ranges::find_if(course, isAtEnd), course.end());
    return !std::ranges::all_of(loop, isAtEnd) && std::ranges::any_of(loop, [&](const CourseElement& point) {
        return std::ranges::all_of(loop, isNear(point, metres));
    });
}

/// The first point that lies on another course and farther off than half a turn takes, else the last one.
/// In a loop with no room for that it would lie behind. There, and where no turn may be cut, the next one
/// leads on, unless it is reached within seconds.
std::size_t IProcedure::findSteeringPoint(const ClosestPoint& closest) const {
    constexpr double realTurnDeg = 5, nextTurnShare = 0.05;
    const double halfTurnMetres = std::numbers::pi * calcTurnRadius(targetGroundSpeed, targetTurnRate);
    const bool isCut = mayCutTurns() && !endsInLoopWithin(halfTurnMetres, courseList);
    const double passedMetres = isCut ? halfTurnMetres : nextTurnShare * halfTurnMetres;
    for (std::size_t i = closest.segment + 2; i < courseList.size(); ++i) {
        const double turned =
            std::abs(Angle180(courseList[i].course - courseList[closest.segment + 1].course));
        if (turned >= realTurnDeg && calcDistance2(courseList[i].position, closest.position) > passedMetres)
            return i;
    }
    return courseList.size() - 1;
}

void IProcedure::updatePosRelated(ChartPosition position, double altitudeMetres, double groundSpeedKnots,
                                  double headingDegrees) {
    if (courseList.empty()) {
        bearing = -1;
        return;
    }
    const std::optional<ClosestPoint> closest = findClosest(position, altitudeMetres);
    if (closest) {
        closestPosition = closest->position;
        closestCourse = closest->course;
        closestAltitude = closest->altitude;
        closestGradient = closest->gradient;
        closestSegment = closest->segment;
        calculateSteeringErrors(position, headingDegrees, altitudeMetres);
    }
    const std::span<const CourseElement> rest =
        std::span(courseList).subspan(closest ? findSteeringPoint(*closest) : 0);
    steeringPosition = rest.front().position;
    bearing = calcBearing2(position, steeringPosition);
    length = (calcDistance2(position, steeringPosition) + calcCourseLength(rest)) / metresPerNauticalMile;

    altitudeWarning =
        checkAltitude && (closest ? std::abs(closestAltitude - altitudeMetres) : 0) > altitudeTolerance;
    courseWarning = checkCourse && (closest ? closest->distance : 0) > positionTolerance;
    groundSpeedWarning = checkGroundSpeed &&
                         std::abs(std::abs(targetGroundSpeed) - std::abs(groundSpeedKnots)) > speedTolerance;

    constexpr double standingKnots = 0.1;
    ete = -1;
    if (groundSpeedKnots < standingKnots) return;
    constexpr double longestSecs = std::numeric_limits<int>::max();
    if (!std::isnan(groundSpeedKnots))
        ete = static_cast<int>(std::min(longestSecs, length / groundSpeedKnots * 3600 + 0.5));
    switchPending = isFinished(position, headingDegrees);
}

void IProcedure::OnPositionLost() {
    bearing = length = ete = -1;
    altitudeWarning = courseWarning = groundSpeedWarning = false;
}

void IProcedure::calculateSteeringErrors(const ChartPosition& position, double heading, double altitude) {
    const FlatVector aircraft = toFlat(closestPosition, position);
    const FlatVector direction = directionOf(closestCourse);
    const double along = aircraft.dotProduct(direction);
    const FlatVector toLine = direction * along - aircraft;
    constexpr double roundingMetres = 1e-6;
    steerRight = toLine.dotProduct(directionOf(heading + 90)) >= -roundingMetres;
    crossTrackDistance = toLine.getLength() / metresPerNauticalMile;
    // The slope ends with its segment: extended beyond the course it would lead into the ground.
    const auto [low, high] =
        std::minmax(courseList[closestSegment].altitude, courseList[closestSegment + 1].altitude);
    const double commandedMetres = std::clamp(closestAltitude + closestGradient * along, low, high);
    commandedAltitude = commandedMetres / metresPerFoot;
    altitudeDeviation = (altitude - commandedMetres) / metresPerFoot;
}

/// The aircraft is at the end, or passes it on about the final course.
bool IProcedure::isFinished(const ChartPosition& position, double heading) const {
    constexpr double nearMetres = 200;
    const CourseElement& last = courseList.back();
    if (calcDistance2(position, closestPosition) < nearMetres &&
        calcDistance2(position, last.position) < nearMetres)
        return true;
    const double beyondEnd = toFlat(last.position, position).dotProduct(directionOf(last.course));
    return beyondEnd > -nearMetres && std::abs(Angle180(heading - last.course)) < 90 &&
           calcDistance2(closestPosition, last.position) < nearMetres;
}

bool IProcedure::shallSwitchToNextProc() { return std::exchange(switchPending, false); }
