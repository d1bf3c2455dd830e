#include "procedures/approach/FinalApproach.h"

#include "foundation/geo/geodesy.h"
#include "procedures/course/courseLists.h"
#include "procedures/course/entry.h"

void FinalApproach::calculateCourseList(ChartPosition start, double startAltitude, double startCourse) {
    if (!runway) return;
    courseList = calcPerfectEntry(start, startAltitude, startCourse, fafPos, fafAlt,
                                  calcBearing2(fafPos, threshold), targetGroundSpeed, targetTurnRate);
    appendCourseList(courseList, calcFinalSegment());
}
