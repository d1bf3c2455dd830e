#include <algorithm>
#include <cmath>
#include <numbers>
#include <utility>

#include "foundation/geo/units.h"
#include "procedures/Guidance.h"
#include "procedures/course/courseLists.h"
#include "procedures/course/flatMap.h"
#include "procedures/course/turns.h"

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
    hasJoined = isHolding();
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

/// On the way to a runway the end of the long straight piece that he has yet to reach: he turns onto it in
/// his own way. A holding's entry is flown as it is drawn.
std::optional<std::size_t> Guidance::findEndOfStraight(std::size_t segment) const {
    const auto& pattern = courseOrder.pattern;
    if (!pattern || segment >= pattern->begin || isHolding()) return {};
    const auto measure = [this](std::size_t i) { return metresTo[i + 1] - metresTo[i]; };
    std::size_t longest = segment;
    for (std::size_t i = segment + 1; i < pattern->begin; ++i)
        if (measure(i) > measure(longest)) longest = i;
    const double halfTurnMetres = std::numbers::pi * calcTurnRadius(targetGroundSpeed, targetTurnRate);
    return longest > segment && measure(longest) > halfTurnMetres ? std::optional(longest + 1) : std::nullopt;
}

/// On a direct leg the target, however he turns there. Elsewhere the next point on another course that is
/// farther off than half a turn, or the last one. In a pattern that would cut its turns off: there the
/// point only has to be seconds away, and farther than the course, which leaves room to turn. Nobody is led
/// past a pattern's goal, or past the beginning of a final.
std::size_t Guidance::findSteeringPoint(const ClosestPoint& closest, const ChartPosition& position) const {
    if (!courseOrder.pattern && !courseOrder.line) return courseList.size() - 1;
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
    if (const std::optional<std::size_t> end = findEndOfStraight(closest.segment)) return *end;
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

void Guidance::updatePosRelated(ChartPosition position, double altitudeMetres, double groundSpeedKnots,
                                double headingDegrees) {
    wayBack.reset();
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
    if (isPastThreshold())
        wayBack = {calcBearing2(position, getTarget()),
                   calcDistance2(position, getTarget()) / metresPerNauticalMile};

    const bool isBeside = place && isBesideRunway(*place, position, altitudeMetres, headingDegrees);
    constexpr double onLineMetres = 200;
    const bool isOver = legEnd.update(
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
    if (!isStanding) switchPending = isOver;
}

void Guidance::OnPositionLost() {
    bearing = length = ete = -1;
    wayBack.reset();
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
    if (isPastThreshold() && !legEnd.hasReachedTarget()) return metres > nearMetres;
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
bool Guidance::isBesideRunway(const ClosestPoint& place, const ChartPosition& position, double altitudeMetres,
                              double heading) const {
    if (!isOnFinal()) return false;
    const CourseElement& end = courseList[courseOrder.pattern->goal];
    constexpr double overThresholdMetres = 100, widestDeg = 45, widestBaseDeg = 135;
    constexpr double closeMetres = 1300, usualSlope = 0.08;
    const double aside = Angle180(calcBearing2(position, end.position) - end.course);
    const double towards = std::copysign(1, aside) * Angle180(heading - end.course);
    const bool isOnBase = towards > std::abs(aside) && towards < widestBaseDeg &&
                          place.distance < closeMetres &&
                          !isTooHighToLand(place, altitudeMetres - usualSlope * place.distance);
    return calcDistance2(position, end.position) > overThresholdMetres && std::abs(aside) > widestDeg &&
           !isOnBase;
}

bool Guidance::shallSwitchToNextProc() { return std::exchange(switchPending, false); }
