#pragma once

#include "procedures/course/CourseElement.h"

/// The shortest turn, line and turn that reach a fix on a given course; from more than 50 NM away a direct-to
/// comes first. All points are entry points. Units as in turns.h.
CourseList calcPerfectEntry(ChartPosition start, double startAltitude, double startCourse,
                            ChartPosition target, double targetAltitude, double targetCourse,
                            double groundSpeed, double turnRate);

/// The metres of those turns and that line. The straight way where there are none.
double calcEntryLength(const ChartPosition& start, double startCourse, const ChartPosition& target,
                       double targetCourse, double groundSpeed, double turnRate);
