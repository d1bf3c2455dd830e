#pragma once

#include "procedures/course/CourseElement.h"

/// Joins the line through a fix at an angle: a turn onto the intercept heading, a straight leg, and a turn
/// that ends on the line, flying `lineCourse` or its reciprocal. A fix well beyond 35 NM is first approached
/// directly. With `continueToFix` the way goes on along the line, and never joins it behind the fix. At least
/// two points. Units as in turns.h.
CourseList calculateInterception(ChartPosition start, double startCourse, double startAltitude,
                                 ChartPosition fix, double lineCourse, double targetAltitude, double turnRate,
                                 double groundSpeed, bool reciprocal, double interceptAngle,
                                 double stepDegrees, bool continueToFix, bool isEntry);
