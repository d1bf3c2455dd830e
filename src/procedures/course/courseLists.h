#pragma once

#include <span>

#include "procedures/course/CourseElement.h"

/// Smaller changes of altitude aren't worth a climb or descent.
inline constexpr double levelThresholdMetres = 5;

/// Metres from the first point to the last.
double calcCourseLength(std::span<const CourseElement> list);

void appendCourseList(CourseList& list, const CourseList& more);

/// Spreads a change of altitude over the list at a constant gradient, unless it is within the threshold.
void applyAltitudeChange(CourseList& list, double deltaMetres, double thresholdMetres);

/// Cuts out, in pairs, neighbours whose courses fit neither each other nor the way between them: the zigzags
/// where two pieces overlap. May leave nothing.
void courseListCleansing(CourseList& list, double maxDeviationDegrees);

/// The same way flown from its end.
CourseList reverseCourseList(const CourseList& list);
