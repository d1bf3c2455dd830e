#include "procedures/approach/FinalApproach.h"

#include <utility>

#include "foundation/geo/geodesy.h"
#include "procedures/course/courseLists.h"
#include "procedures/course/entry.h"

void FinalApproach::calculateCourseList(ChartPosition start, double startAltitude, double startCourse) {
    if (!runway) return;
    CourseList list = calcPerfectEntry(start, startAltitude, startCourse, fafPos, fafAlt,
                                       calcBearing2(fafPos, threshold), targetGroundSpeed, targetTurnRate);
    appendCourseList(list, calcFinalSegment());
    setCourse(std::move(list), {.line = CourseOrder::Line{.through = fafPos, .isRunway = true}});
}
