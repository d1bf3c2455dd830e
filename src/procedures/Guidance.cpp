#include <algorithm>
#include <cmath>
#include <numbers>
#include <utility>

#include "foundation/geo/aviation.h"
#include "foundation/geo/units.h"
#include "procedures/Guidance.h"
#include "procedures/course/courseLists.h"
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

// The course list

void Guidance::setCourse(CourseList list, const CourseOrder& order, bool isAuto) {
    courseList = std::move(list);
    courseOrder = order;
    measureCourse();
    reachMetres = 0;
    for (const CourseElement& point : courseList)
        reachMetres = std::max(reachMetres, calcDistance2(point.position, getTarget()));
    findPlannedAltitude(isAuto);
    closestSegment = 0;
    closestPosition = getStartPosition();
    skippedTo.reset();
}

void Guidance::measureCourse() {
    metresTo.assign(courseList.size(), 0);
    for (std::size_t i = 1; i < courseList.size(); ++i)
        metresTo[i] = metresTo[i - 1] + calcDistance2(courseList[i - 1].position, courseList[i].position);
}

double Guidance::calcTotalLength() const { return calcCourseLength(courseList) / metresPerNauticalMile; }

ChartPosition Guidance::getStartPosition() const {
    return courseList.empty() ? ChartPosition{} : courseList.front().position;
}

ChartPosition Guidance::getFinalPosition() const {
    return courseList.empty() ? ChartPosition{} : courseList.back().position;
}

// Where the aircraft is against it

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
    const std::size_t begin = courseOrder.pattern->begin,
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
    for (std::size_t i = last < begin ? 0 : begin; i + 1 < courseList.size(); ++i) {
        if (isWithinReach(i)) near.consider(i, i + 1);
        if (std::abs(Angle180(courseList[i + 1].course - heading)) < 90) elsewhere.consider(i, i + 1);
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

/// Who joins a circuit otherwise than drawn, or flies it narrower, is on the part along which he flies.
std::optional<Guidance::ClosestPoint> Guidance::findFlown(const ClosestPoint& held,
                                                          const ChartPosition& position,
                                                          double altitudeMetres, double heading) const {
    constexpr double offMetres = 400, farthestMetres = 4000, sameHeightMetres = 200;
    constexpr double towardsDeg = 45, acrossDeg = 60, alongDeg = 30;
    const auto turnTo = [heading](double course) { return std::abs(Angle180(course - heading)); };
    const bool isOnEntry = held.segment < courseOrder.pattern->begin;
    if (held.distance < offMetres || turnTo(calcBearing2(position, held.position)) < towardsDeg ||
        !(isOnEntry || turnTo(held.course) > acrossDeg))
        return std::nullopt;
    ClosestSegment along(courseList, position, altitudeMetres);
    for (std::size_t i = courseOrder.pattern->begin; i + 1 < courseList.size(); ++i)
        if (turnTo(courseList[i + 1].course) < alongDeg &&
            courseList[i + 1].altitude >= courseList[i].altitude)
            along.consider(i, i + 1);
    const std::optional<ClosestPoint> found = along.get();
    const bool isThere = found && found->distance < farthestMetres &&
                         std::abs(found->altitude - altitudeMetres) < sameHeightMetres;
    return isThere ? found : std::nullopt;
}

/// An aircraft that cuts a corner of the loop is led to the next segment that needs no turn outwards, and not
/// back to an earlier one.
Guidance::ClosestPoint Guidance::skipCutCorner(const ClosestPoint& closest, const ChartPosition& position,
                                               double altitudeMetres, double heading) {
    const double aside = std::abs(Angle180(heading - closest.course));
    const auto skippedBefore =
        aside < widestTurnOutDeg ? std::nullopt : std::exchange(skippedTo, std::nullopt);
    skippedTo.reset();
    const double againstDeg = skippedBefore ? 150 : 120;
    const std::size_t loopBegin = courseOrder.pattern->begin;
    const bool isOnCourse = closest.distance < calcTurnRadius(targetGroundSpeed, targetTurnRate) / 4;
    if (isOnCourse || closest.segment + 1 < loopBegin || aside > againstDeg) return closest;

    double lapTurn = 0;  // to the right
    for (std::size_t i = loopBegin + 1; i < courseList.size(); ++i)
        lapTurn += Angle180(courseList[i].course - courseList[i - 1].course);
    const bool isLeft = lapTurn < 0;
    if (turnInwards(closest.course, calcBearing2(closest.position, position), isLeft) < 0) return closest;
    const auto isOutside = [&](std::size_t point) {
        const double bearing = calcBearing2(position, courseList[point].position);
        return turnInwards(heading, bearing, isLeft) < -widestTurnOutDeg;
    };
    const double lapMetres = metresTo.back() - metresTo[loopBegin];
    const auto isSkipped = [&](std::size_t segment) {
        return skippedBefore && segment != *skippedBefore &&
               measureAhead(segment, *skippedBefore) < lapMetres / 2;
    };
    std::size_t segment = closest.segment;
    for (std::size_t skipped = 0; isSkipped(segment) || isOutside(segment + 1); ++skipped) {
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

/// The next point on another course that is farther off than half a turn, else the last one. In a pattern
/// that would cut its turns off: there the point only has to be seconds away, and farther than the course,
/// which leaves room to turn. Nobody is led past a pattern's goal, or past the beginning of a final.
std::size_t Guidance::findSteeringPoint(const ClosestPoint& closest, const ChartPosition& position) const {
    constexpr double realTurnDeg = 5, nextTurnShare = 0.05;
    const double radius = calcTurnRadius(targetGroundSpeed, targetTurnRate);
    const double halfTurnMetres = std::numbers::pi * radius;
    const auto& pattern = courseOrder.pattern;
    const double passedMetres = pattern ? nextTurnShare * halfTurnMetres : halfTurnMetres;
    const double roomMetres = pattern ? std::clamp(closest.distance, passedMetres, 2 * radius) : passedMetres;
    // High above a steep entry the closest point lies behind the aircraft.
    const auto isAhead = [&](std::size_t point) {
        return toFlat(position, courseList[point].position).dotProduct(directionOf(closest.course)) > 0;
    };
    const std::size_t reference = getNext(closest.segment);
    std::size_t point = reference;
    for (std::size_t i = 0; i < courseList.size(); ++i, point = getNext(point)) {
        const bool isBegin = pattern && !isLoop() && point == pattern->begin && isAhead(point);
        const bool isFixed = isBegin || (pattern && point == pattern->goal);
        const double turned = std::abs(Angle180(courseList[point].course - courseList[reference].course));
        if ((isFixed || turned >= realTurnDeg) &&
            calcDistance2(courseList[point].position, closest.position) >
                (isFixed ? passedMetres : roomMetres))
            return point;
    }
    return courseList.size() - 1;
}

/// Metres along the loop from one of its points to the next time that another is passed.
double Guidance::measureAhead(std::size_t from, std::size_t to) const {
    const double metres = metresTo[to] - metresTo[from];
    return from > to ? metres + metresTo.back() - metresTo[courseOrder.pattern->begin] : metres;
}

/// Through the steering point to the end; in a loop to its goal, which may come before that point.
double Guidance::calcRestMetres(const ChartPosition& position, std::size_t segment,
                                std::size_t steeringPoint) const {
    const double toSteeringPoint = calcDistance2(position, courseList[steeringPoint].position);
    if (!isLoop()) return toSteeringPoint + metresTo.back() - metresTo[steeringPoint];
    const std::size_t goal = courseOrder.pattern->goal;
    const double fromSteeringPoint = measureAhead(steeringPoint, goal);
    return measureAhead(segment + 1, goal) < fromSteeringPoint
               ? calcDistance2(position, courseList[goal].position)
               : toSteeringPoint + fromSteeringPoint;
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

void Guidance::updatePosRelated(ChartPosition position, double altitudeMetres, double groundSpeedKnots,
                                double headingDegrees) {
    if (courseList.empty()) {
        bearing = -1;
        return;
    }
    const std::optional<ClosestPoint> onList = courseOrder.pattern
                                                   ? findInOrder(position, altitudeMetres, headingDegrees)
                                                   : findClosest(position, altitudeMetres);
    const std::optional<PlaceOnLine> onLine =
        onList ? findOnLine(*onList, position, altitudeMetres, headingDegrees) : std::nullopt;
    const std::optional<ClosestPoint> place = onLine ? onLine->closest : onList;
    // Cutting a corner changes where he steers, but not his altitude before he is there.
    const std::optional<ClosestPoint> closest =
        isLoop() ? skipCutCorner(*place, position, altitudeMetres, headingDegrees) : place;
    if (closest) {
        closestPosition = closest->position;
        closestCourse = closest->course;
        closestAltitude = place->altitude;
        closestGradient = place->gradient;
        closestSegment = place->segment;
        calculateCrossTrack(*closest, position, headingDegrees);
        calculateAltitudes(*place, position, altitudeMetres, headingDegrees);
    }
    if (onLine) {
        steeringPosition = onLine->ahead;
        length = onLine->rest / metresPerNauticalMile;
    } else {
        const std::size_t steeringPoint = closest ? findSteeringPoint(*closest, position) : 0;
        steeringPosition = courseList[steeringPoint].position;
        length =
            calcRestMetres(position, closest ? closest->segment : 0, steeringPoint) / metresPerNauticalMile;
    }
    bearing = calcBearing2(position, steeringPosition);

    const bool isBeside = isBesideRunway(position, headingDegrees);
    constexpr double onLineMetres = 200;
    legEnd.update(
        {.target = getTarget(),
         .threshold = courseOrder.pattern ? &courseList[courseOrder.pattern->goal] : nullptr,
         .isOnFinal = isOnFinal() && !fliesAway && crossTrackDistance * metresPerNauticalMile < onLineMetres,
         .isPastThreshold = isPastEnd(),
         .isBesideRunway = isBeside,
         .isAtEnd = onList && isAtEnd(*onList, position, headingDegrees),
         .besideMetres = place ? place->distance : 0},
        {position, altitudeMetres, groundSpeedKnots, headingDegrees});
    leftCourse = isBeside || isFarOff(position);

    courseWarning = checkCourse && (closest ? closest->distance : 0) > positionTolerance;
    groundSpeedWarning = checkGroundSpeed &&
                         std::abs(std::abs(targetGroundSpeed) - std::abs(groundSpeedKnots)) > speedTolerance;

    constexpr double standingKnots = 0.1, longestSecs = std::numeric_limits<int>::max();
    const bool isStanding = groundSpeedKnots < standingKnots, isPastTarget = onLine && onLine->rest == 0;
    ete = isStanding || isPastTarget || std::isnan(groundSpeedKnots)
              ? -1
              : static_cast<int>(std::min(longestSecs, length / groundSpeedKnots * 3600 + 0.5));
    if (!isStanding) switchPending = legEnd.isOver();
}

void Guidance::OnPositionLost() {
    bearing = length = ete = -1;
    altitudeDeviation = 0;
    courseWarning = groundSpeedWarning = leftCourse = false;
}

void Guidance::calculateCrossTrack(const ClosestPoint& closest, const ChartPosition& position,
                                   double heading) {
    const FlatVector way = toFlat(closest.position, position), along = directionOf(closest.course);
    const FlatVector toLine = along * way.dotProduct(along) - way;
    constexpr double roundingMetres = 1e-6;
    steerRight = toLine.dotProduct(directionOf(heading + 90)) >= -roundingMetres;
    crossTrackDistance = toLine.getLength() / metresPerNauticalMile;
}

bool Guidance::isOnFinal() const {
    const auto& pattern = courseOrder.pattern;
    if (!pattern || closestSegment < pattern->begin || isPastEnd()) return false;
    constexpr double sameCourseDeg = 1;
    const double course = courseList[closestSegment].course, landing = courseList[pattern->goal].course;
    return !isLoop() || (closestGradient < 0 && std::abs(Angle180(course - landing)) < sameCourseDeg);
}

/// Well farther from the target than the course ever leads. A pattern leads back from anywhere, and a line
/// goes on; but a final that was planned on its runway only leads away from there, and who has taken off over
/// it has to come back.
bool Guidance::isFarOff(const ChartPosition& position) const {
    constexpr double nearMetres = 1000, farther = 1.2;
    const auto& [pattern, line] = courseOrder;
    const double metres = calcDistance2(position, getTarget());
    if (isPastThreshold() && !legEnd.hasComeDown()) return metres > nearMetres;
    const bool leadsOn = pattern ? closestSegment >= pattern->begin : line.has_value();
    const bool isPlannedOnRunway = pattern && !isLoop() && reachMetres < nearMetres;
    return (!leadsOn || isPlannedOnRunway) && metres > farther * reachMetres + nearMetres;
}

/// The aircraft is at the end, or passes it on about the last course. A final ends past its threshold.
bool Guidance::isAtEnd(const ClosestPoint& closest, const ChartPosition& position, double heading) const {
    constexpr double nearMetres = 200, landedMetres = 100;
    const std::size_t end = isLoop() ? courseOrder.pattern->end : courseList.size() - 1;
    const CourseElement& last = courseList[end];
    const double beyondEnd = toFlat(last.position, position).dotProduct(directionOf(last.course));
    if (courseOrder.line && courseOrder.line->goAround) return isPastEnd() && beyondEnd > landedMetres;
    // A loop passes its end on the way to its goal as well.
    if (isLoop() && measureAhead(closest.segment + 1, end) > nearMetres) return false;
    if (calcDistance2(position, closest.position) < nearMetres &&
        calcDistance2(position, last.position) < nearMetres)
        return true;
    return beyondEnd > -nearMetres && std::abs(Angle180(heading - last.course)) < 90 &&
           calcDistance2(closest.position, last.position) < nearMetres;
}

/// On a final, but no usual turn leads to the threshold from there. On a close base leg he is about to cross
/// its line before that.
bool Guidance::isBesideRunway(const ChartPosition& position, double heading) const {
    if (!isOnFinal()) return false;
    const CourseElement& end = courseList[courseOrder.pattern->goal];
    constexpr double overThresholdMetres = 100, widestDeg = 45;
    const double toThreshold = calcBearing2(position, end.position);
    const double aside = Angle180(toThreshold - end.course), ahead = Angle180(heading - end.course);
    const bool isOnBase = aside * ahead > 0 && std::abs(ahead) > std::abs(aside) && std::abs(aside) < 90;
    return calcDistance2(position, end.position) > overThresholdMetres && std::abs(aside) > widestDeg &&
           !isOnBase;
}

bool Guidance::shallSwitchToNextProc() { return std::exchange(switchPending, false); }
