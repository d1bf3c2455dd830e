// Where the aircraft is along the course: the segment that it flies, or the line on which the course goes on.

#include <algorithm>
#include <cmath>
#include <numbers>
#include <utility>

#include "procedures/Guidance.h"
#include "procedures/course/flatMap.h"
#include "procedures/course/lines.h"
#include "procedures/course/turns.h"

using Vector = irr::core::vector3d<double>;

namespace {

/// Finds the segment that is closest in space. Of equal ones the first that it is shown.
class ClosestSegment {
public:
    ClosestSegment(const CourseList& course, const ChartPosition& position, double altitudeMetres)
        : course_(course), position_(position), aircraft_(0, altitudeMetres, 0) {}

    /// From one point of the course to another.
    void consider(std::size_t begin, std::size_t end) {
        const Vector from = locate(begin), to = locate(end), along = to - from;
        const double ahead = (aircraft_ - from).dotProduct(along), whole = along.getLengthSQ();
        const Vector point = ahead <= 0 ? from : ahead >= whole ? to : from + along * (ahead / whole);
        const double square = point.getDistanceFromSQ(aircraft_);
        if (best_ && !(square < best_->square)) return;
        best_ = {begin, end, along, point, square};
    }

    std::optional<Guidance::ClosestPoint> get() const {
        if (!best_) return std::nullopt;
        const auto& [begin, end, along, point, square] = *best_;
        constexpr double noLengthMetres = 0.1;
        const FlatVector overGround(along.X, along.Z);
        const bool hasLength = overGround.getLength() > noLengthMetres;
        return Guidance::ClosestPoint{
            .position = Vector3df642ChartPosition(position_, point),
            // Where two pieces are joined the same point comes twice, and has no direction but its own.
            .course = hasLength ? courseOf(overGround) : Angle180(course_[end].course),
            .altitude = point.Y,
            .gradient = hasLength ? along.Y / overGround.getLength() : 0,
            .distance = FlatVector(point.X, point.Z).getLength(),
            .segment = begin};
    }

private:
    struct Segment {
        std::size_t begin, end;
        Vector along, point;
        double square;  // of the distance
    };

    Vector locate(std::size_t point) const {
        return ChartPosition2Vector3df64(position_, course_[point].position, course_[point].altitude);
    }

    const CourseList& course_;
    const ChartPosition position_;
    const Vector aircraft_;
    std::optional<Segment> best_;
};

}  // namespace

std::optional<Guidance::ClosestPoint> Guidance::findClosest(const ChartPosition& position,
                                                            double altitudeMetres) const {
    ClosestSegment closest(courseList, position, altitudeMetres);
    for (std::size_t i = 0; i + 1 < courseList.size(); ++i) closest.consider(i, i + 1);
    return closest.get();
}

std::optional<Guidance::ClosestPoint> Guidance::findAhead(const ChartPosition& position,
                                                          double altitudeMetres) const {
    const bool isInLoop = isLoop() && closestSegment >= courseOrder.pattern->begin;
    ClosestSegment ahead(courseList, position, altitudeMetres);
    for (std::size_t i = isInLoop ? courseOrder.pattern->begin : closestSegment; i + 1 < courseList.size();
         ++i)
        ahead.consider(i, i + 1);
    const std::optional<ClosestPoint> found = ahead.get();
    if (isInLoop || !found || found->segment != closestSegment) return found;
    const FlatVector way = toFlat(closestPosition, found->position);
    return way.dotProduct(directionOf(found->course)) < 0 ? std::nullopt : found;
}

/// The point that is flown after this one. Where the course ends it is the last one itself.
std::size_t Guidance::getNext(std::size_t point) const {
    if (point + 1 < courseList.size()) return point + 1;
    return isLoop() ? courseOrder.pattern->begin : point;
}

/// A pattern and its entry may pass the same places, and each lap does. So the aircraft is looked for within
/// half a turn of where it was last. Farther off it may rejoin the course anywhere, but not an entry that it
/// has flown.
Guidance::ClosestPoint Guidance::findInOrder(const ChartPosition& position, double altitudeMetres,
                                             double heading) const {
    const std::size_t begin = courseOrder.pattern->begin, goal = courseOrder.pattern->goal,
                      last = std::min(closestSegment, courseList.size() - 2);
    const double radius = calcTurnRadius(targetGroundSpeed, targetTurnRate);
    const auto isWithinReach = [&](std::size_t i) {
        const auto [first, second] = std::minmax(i, last);
        const double between = metresTo[second] - metresTo[first + 1];
        const bool isRound = isLoop() && last >= begin;
        return std::min(between, isRound ? measureAhead(second + 1, first) : between) <
               std::numbers::pi * radius;
    };
    ClosestSegment near(courseList, position, altitudeMetres);
    ClosestSegment elsewhere(courseList, position, altitudeMetres);
    const std::optional<std::size_t> endOfStraight = findEndOfStraight(last);  // he may turn the other way
    constexpr double alongDeg = 90, widestBaseDeg = 135, acrossDeg = 60, sameDeg = 5;
    const auto isUpwind = [&](std::size_t i) {
        return i >= goal && std::abs(Angle180(courseList[i + 1].course - courseList[goal].course)) < sameDeg;
    };
    // On the way to a final he passes pieces against their course, and isn't on them. Nor is he on the upwind
    // when he crosses it to join the circuit.
    const auto mayFly = [&](std::size_t i, double turn) {
        if (i == last) return true;
        if (isLoop()) return hasJoined || !isUpwind(i) || turn < acrossDeg;
        return last >= begin || turn < (i < begin ? alongDeg : widestBaseDeg);
    };
    for (std::size_t i = last < begin ? 0 : begin; i + 1 < courseList.size(); ++i) {
        const double turn = std::abs(Angle180(courseList[i + 1].course - heading));
        const bool isAlong = turn < alongDeg;
        if ((isWithinReach(i) && mayFly(i, turn)) || (isAlong && endOfStraight == i + 1))
            near.consider(i, i + 1);
        if (isAlong) elsewhere.consider(i, i + 1);
    }
    const std::optional<ClosestPoint> other = elsewhere.get();
    const bool isBack = near.get()->distance > radius && other && other->distance < radius / 2 &&
                        !isTooHighToLand(*other, altitudeMetres);
    if (isBack) return *other;
    const ClosestPoint held = *near.get();
    if (isLoop())
        if (const auto flown = findFlown(held, position, altitudeMetres, heading)) return *flown;
    return held;
}

/// Who joins a loop otherwise than drawn, or flies it narrower, is on the part along which he flies. He
/// hasn't left the entry as long as he heads for its end.
std::optional<Guidance::ClosestPoint> Guidance::findFlown(const ClosestPoint& held,
                                                          const ChartPosition& position,
                                                          double altitudeMetres, double heading) const {
    constexpr double offMetres = 400, farthestMetres = 3000, sameHeightMetres = 200;
    constexpr double towardsDeg = 45, acrossDeg = 60, alongDeg = 30;
    const auto turnTo = [heading](double course) { return std::abs(Angle180(course - heading)); };
    const auto isAhead = [&](const ChartPosition& point) {
        return turnTo(calcBearing2(position, point)) < towardsDeg;
    };
    const std::size_t begin = courseOrder.pattern->begin;
    const bool isOnEntry = held.segment < begin;
    if (held.distance < offMetres || isAhead(held.position) ||
        (isOnEntry ? isAhead(courseList[begin].position) : turnTo(held.course) < acrossDeg))
        return std::nullopt;
    ClosestSegment along(courseList, position, altitudeMetres);
    for (std::size_t i = begin; i + 1 < courseList.size(); ++i)
        if (turnTo(courseList[i + 1].course) < alongDeg) along.consider(i, i + 1);
    const std::optional<ClosestPoint> found = along.get();
    const bool isThere = found && found->gradient >= 0 && found->distance < farthestMetres &&
                         std::abs(found->altitude - altitudeMetres) < sameHeightMetres;
    return isThere ? found : std::nullopt;
}

constexpr double aboutBackDeg = 150;

/// Who joins a circuit from outside crosses its downwind to turn onto it, and cuts no corner. The downwind's
/// end may lie beside him, but not far behind.
bool Guidance::isToJoin(std::size_t segment, const ChartPosition& position, double heading) const {
    const CourseElement& end = courseList[segment + 1];
    const double turn = std::abs(Angle180(calcBearing2(position, end.position) - heading));
    const double passedMetres = toFlat(end.position, position).dotProduct(directionOf(end.course));
    return !hasJoined &&
           std::abs(Angle180(end.course - courseList[courseOrder.pattern->goal].course)) > aboutBackDeg &&
           turn < 90 && passedMetres < 2 * calcTurnRadius(targetGroundSpeed, targetTurnRate);
}

/// An aircraft that cuts a corner of the loop is led to the next segment that needs no turn outwards, and not
/// back to an earlier one.
Guidance::ClosestPoint Guidance::skipCutCorner(const ClosestPoint& closest, const ChartPosition& position,
                                               double altitudeMetres, double heading) {
    const double aside = std::abs(Angle180(heading - closest.course));
    std::optional<std::size_t> skippedBefore = std::exchange(skippedTo, std::nullopt);
    if (aside < widestTurnOutDeg) skippedBefore.reset();  // he flies along the course again
    const double againstDeg = skippedBefore ? 150 : 120;
    const std::size_t loopBegin = courseOrder.pattern->begin;
    const double radius = calcTurnRadius(targetGroundSpeed, targetTurnRate);
    constexpr double alongDeg = 7.5;
    const double landing = courseList[courseOrder.pattern->goal].course;
    if (closest.distance < radius && std::abs(Angle180(heading - landing)) > 180 - alongDeg) hasJoined = true;
    double lapTurn = 0;  // to the right
    for (std::size_t i = loopBegin + 1; i < courseList.size(); ++i)
        lapTurn += Angle180(courseList[i].course - courseList[i - 1].course);
    const bool isLeft = lapTurn < 0;
    const bool isOnCourse = closest.distance < radius / 4;
    // From the runway's other side the way there leads round the field, and he may fly over it.
    const bool isOnLoopsSide = turnInwards(landing, calcBearing2(getTarget(), position), isLeft) > 0;
    const bool isOnWayThere = closest.segment < loopBegin && !hasJoined && isOnLoopsSide &&
                              calcDistance2(closest.position, courseList[loopBegin].position) > 2 * radius;
    if (isOnCourse || isOnWayThere || closest.segment + 1 < loopBegin || aside > againstDeg) return closest;

    if (turnInwards(closest.course, calcBearing2(closest.position, position), isLeft) < 0) return closest;
    const auto isOutside = [&](std::size_t point) {
        const double bearing = calcBearing2(position, courseList[point].position);
        const double inwards = turnInwards(heading, bearing, isLeft);
        return inwards < -widestTurnOutDeg || inwards > aboutBackDeg;  // there the side is chance
    };
    const double lapMetres = metresTo.back() - metresTo[loopBegin];
    const auto isSkipped = [&](std::size_t segment) {
        return skippedBefore && segment != *skippedBefore &&
               measureAhead(segment, *skippedBefore) < lapMetres / 2;
    };
    const auto isPassed = [&](std::size_t segment) {
        return (isSkipped(segment) || isOutside(segment + 1)) && !isToJoin(segment, position, heading);
    };
    std::size_t segment = closest.segment;
    for (std::size_t skipped = 0; isPassed(segment); ++skipped) {
        const bool isAtLimit = segment + 1 == courseOrder.pattern->goal || skipped == courseList.size();
        if (isAtLimit) return closest;
        segment = segment + 2 == courseList.size() ? loopBegin : segment + 1;
    }
    if (segment == closest.segment) return closest;
    skippedTo = segment;
    ClosestSegment ahead(courseList, position, altitudeMetres);
    ahead.consider(segment, segment + 1);
    return *ahead.get();
}

/// None until the aircraft has passed the end of a course that goes on as a line, and when it has come back
/// to the list since.
std::optional<Guidance::PlaceOnLine> Guidance::findOnLine(const ClosestPoint& onList,
                                                          const ChartPosition& position,
                                                          double altitudeMetres, double heading) const {
    const CourseElement& end = courseList.back();
    const double beyondMetres = toFlat(end.position, position).dotProduct(directionOf(end.course));
    if (!courseOrder.line || beyondMetres <= 0) return std::nullopt;

    const ChartPosition& target = courseOrder.line->through;
    const auto isAhead = [&target](const ChartPosition& from, double course) {
        return std::abs(Angle180(calcBearing2(from, target) - course)) < 90;
    };
    // On a flat map the line would miss a far target. One that is too close tells no course.
    constexpr double closeMetres = 1000;
    const bool isClose = calcDistance2(end.position, target) < closeMetres;
    const double halfTurnMetres = std::numbers::pi * calcTurnRadius(targetGroundSpeed, targetTurnRate);
    const auto follow = [&](const ChartPosition& from, const ChartPosition& to) {
        return followGreatCircle(from, to, position, halfTurnMetres);
    };
    const auto [abeam, ahead] = isClose
                                    ? follow(end.position, moveAlong(end.position, end.course, closeMetres))
                                : isAhead(end.position, end.course) ? follow(end.position, target)
                                                                    : follow(target, end.position);
    const double distance = calcDistance2(position, abeam);
    const bool wasOnLine = isPastEnd();
    const auto& goAround = courseOrder.line->goAround;
    // A receiver may have been silent when he passed the end.
    constexpr double justPassedMetres = 100, aboutAlongDeg = 30, overRunwayMetres = 50;
    constexpr double apronMetres = 500;  // farther out he is in the circuit
    const bool isOverRunway = goAround && beyondMetres < goAround->runwayMetres &&
                              distance < overRunwayMetres && altitudeMetres < goAround->altitude;
    const bool isAlong = (beyondMetres < justPassedMetres || isOverRunway) &&
                         std::abs(Angle180(heading - end.course)) < aboutAlongDeg;
    const bool isJoining =
        calcDistance2(onList.position, end.position) < samePlaceMetres && (isAlong || !goAround);
    if (wasOnLine ? distance > onList.distance : !isJoining) return std::nullopt;

    const double course = calcBearing2(abeam, ahead);
    return PlaceOnLine{
        {.position = abeam,
         .course = Angle180(course),
         .altitude = goAround && (beyondMetres > goAround->runwayMetres || distance > apronMetres)
                         ? goAround->altitude
                         : end.altitude,
         .distance = distance,
         .segment = courseList.size() - 1},
        ahead,
        isAhead(abeam, course) ? calcDistance2(position, target) : 0};
}
