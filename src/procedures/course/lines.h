#pragma once

#include "procedures/course/CourseElement.h"

// Straight pieces of a course list. Altitudes in metres, courses in degrees. A line of `levels` has
// 2^(levels + 1) segments; where none are given they follow from the length, for segments of about 7.5 NM.

CourseList calcLine(const ChartPosition& from, const ChartPosition& to, double altitudeFrom,
                    double altitudeTo, int levels, bool isEntry);
CourseList calcLine(const ChartPosition& from, const ChartPosition& to, double altitudeFrom,
                    double altitudeTo, bool isEntry);

CourseList calcLine(const ChartPosition& from, double course, double distanceNm, double altitudeFrom,
                    double altitudeTo, int levels, bool isEntry);
CourseList calcLine(const ChartPosition& from, double course, double distanceNm, double altitudeFrom,
                    double altitudeTo, bool isEntry);

/// Halves every segment on its great circle, `levels` times but at least once.
CourseList subdivideCourseList(CourseList list, int levels);

struct GreatCirclePlace {
    ChartPosition abeam, ahead;
};
/// Where the great circle that leads from one place to another passes a position, and a place so far ahead of
/// that. The two places are neither the same nor opposite.
GreatCirclePlace followGreatCircle(const ChartPosition& from, const ChartPosition& to,
                                   const ChartPosition& position, double metresAhead);

/// The segment nearest over the ground. It lies between the point of this index and the next.
std::size_t findClosestSegment(const CourseList& course, const ChartPosition& aircraft);
