/*
 * Builds straight pieces of a course as points along great circles, and finds where an aircraft is
 * in relation to such pieces. The calcLine overloads hand over to one another until one of them
 * makes the two end points, which subdivideCourseList then halves repeatedly. Halving and
 * following a circle work on direction vectors, while the search for the nearest segment uses a
 * flat map around the aircraft. Nothing is kept between calls.
 */
#include "procedures/course/lines.h"

#include <algorithm>
#include <cmath>
#include <limits>

#include "foundation/geo/units.h"
#include "procedures/course/flatMap.h"

static irr::core::vector3d<double> toDirection(const ChartPosition& position) {
    return calcVectorFromChartPositionf64(position.longitude, position.latitude);
}

// One degree of arc gives log2(1) + 2 = 2 levels, so 8 segments. A length of 0 gives minus
// infinity, which fails the test below and ends as 0 levels, so 2 segments. The cap of 9 keeps a
// line to 1024 segments.
static int calcLevels(double metres) {
    constexpr double halfWayRound = 9;
    const double levels = std::log2(metres / metresPerDegree) + 2;
    return levels > 0 ? static_cast<int>(std::min(levels, halfWayRound) + 0.5) : 0;
}

CourseList calcLine(const ChartPosition& from, const ChartPosition& to, double altitudeFrom,
                    double altitudeTo, int levels, bool isEntry) {
    const CourseElement first{from, altitudeFrom, calcBearing2(from, to), isEntry};
    // The course along a great circle changes on the way, so the course on arrival is the bearing
    // back to the start, turned round.
    const CourseElement last{to, altitudeTo, Angle0to360(calcBearing2(to, from) + 180), isEntry};
    return subdivideCourseList({first, last}, levels + 1);
}

CourseList calcLine(const ChartPosition& from, const ChartPosition& to, double altitudeFrom,
                    double altitudeTo, bool isEntry) {
    return calcLine(from, to, altitudeFrom, altitudeTo, calcLevels(calcDistance2(from, to)), isEntry);
}

CourseList calcLine(const ChartPosition& from, double course, double distanceNm, double altitudeFrom,
                    double altitudeTo, int levels, bool isEntry) {
    const ChartPosition to = moveAlong(from, course, distanceNm * metresPerNauticalMile);
    return calcLine(from, to, altitudeFrom, altitudeTo, levels, isEntry);
}

CourseList calcLine(const ChartPosition& from, double course, double distanceNm, double altitudeFrom,
                    double altitudeTo, bool isEntry) {
    const int levels = calcLevels(distanceNm * metresPerNauticalMile);
    return calcLine(from, course, distanceNm, altitudeFrom, altitudeTo, levels, isEntry);
}

static CourseElement calcMidpoint(const CourseElement& from, const CourseElement& to) {
    const irr::core::vector3d<double> end = toDirection(to.position);
    // The sum of two directions of equal length points to the middle of the arc between them.
    // Opposite places would cancel out and leave no direction.
    const irr::core::vector3d<double> middle = toDirection(from.position) + end;
    CourseElement point{{}, (from.altitude + to.altitude) / 2, calcBearing(middle, end), to.isEntry};
    calcChartPositionFromVector(middle, point.position.longitude, point.position.latitude);
    return point;
}

// Each pass makes 2n - 1 points out of n and keeps the old ones unchanged: 2 points become 3, 5,
// then 9. An empty list stays empty.
CourseList subdivideCourseList(CourseList list, int levels) {
    do {
        CourseList finer;
        finer.reserve(2 * list.size());
        for (const CourseElement& element : list) {
            if (!finer.empty()) finer.push_back(calcMidpoint(finer.back(), element));
            finer.push_back(element);
        }
        list = std::move(finer);
    } while (--levels > 0);
    return list;
}

GreatCirclePlace followGreatCircle(const ChartPosition& from, const ChartPosition& to,
                                   const ChartPosition& position, double metresAhead) {
    // The normal of the circle's plane. It would be zero for two places that are the same or
    // opposite.
    const irr::core::vector3d<double> axis = toDirection(from).crossProduct(toDirection(to)).normalize();
    const irr::core::vector3d<double> aircraft = toDirection(position);
    // Without its part along the axis, the position falls onto the plane of the circle.
    const irr::core::vector3d<double> abeam = (aircraft - axis * axis.dotProduct(aircraft)).normalize();
    const double angle = metresAhead / metresPerDegree / degreesPerRadian;
    // Turns the abeam direction about the axis. Axis cross abeam points the way from the first
    // place to the second, so negative metres lead backwards.
    const irr::core::vector3d<double> ahead =
        abeam * std::cos(angle) + axis.crossProduct(abeam) * std::sin(angle);
    GreatCirclePlace place;
    calcChartPositionFromVector(abeam, place.abeam.longitude, place.abeam.latitude);
    calcChartPositionFromVector(ahead, place.ahead.longitude, place.ahead.latitude);
    return place;
}

std::size_t findClosestSegment(const CourseList& course, const ChartPosition& aircraft) {
    std::size_t closest = 0;
    double smallest = std::numeric_limits<double>::max();
    // Written as i + 1 so that an empty list does not wrap round. With fewer than two points the
    // result is 0, though there is no segment.
    for (std::size_t i = 0; i + 1 < course.size(); ++i) {
        const double distance = calcDistanceToSegment({0, 0}, toFlat(aircraft, course[i].position),
                                                      toFlat(aircraft, course[i + 1].position));
        // Of equally near segments the first one stays, and a distance that is not a number is
        // passed over.
        if (!(distance < smallest)) continue;
        smallest = distance;
        closest = i;
    }
    return closest;
}
