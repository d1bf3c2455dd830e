#include "procedures/approach/FinalApproach.h"

#include <cmath>
#include <numbers>
#include <utility>

#include "foundation/geo/geodesy.h"
#include "foundation/math/angles.h"
#include "procedures/course/entry.h"
#include "procedures/course/turns.h"

void FinalApproach::calculateCourseList(ChartPosition start, double startAltitude, double startCourse) {
    if (!runway) return;
    const CourseList final = calcFinalSegment();
    const double finalCourse = calcBearing2(fafPos, threshold);
    const CourseElement aircraft{start, startAltitude, startCourse, true};
    CourseList list{aircraft};
    // Who is on the final already goes on from there when the plan is calculated anew. So does who flies
    // beside it, or is right before its beginning, where the shortest way would be a full circle, unless he
    // needs that to sink.
    constexpr double onFinalMetres = 1000, besideMetres = 2000, steeperOnFinal = 1.7, steeperBeside = 1.2;
    const bool isPastFaf = std::abs(Angle180(calcBearing2(start, fafPos) - finalCourse)) > 90;
    const double halfCircle = std::numbers::pi * calcTurnRadius(targetGroundSpeed, targetTurnRate);
    const double entry =
        calcEntryLength(start, startCourse, fafPos, finalCourse, targetGroundSpeed, targetTurnRate);
    auto join = isPastFaf ? findNext(final, aircraft, onFinalMetres, steeperOnFinal) : final.cend();
    if (join == final.cend() && (isPastFaf || entry > calcDistance2(start, fafPos) + halfCircle))
        join = findNext(final, aircraft, besideMetres, steeperBeside);
    if (join == final.cend()) {
        join = final.cbegin();
        list = calcPerfectEntry(start, startAltitude, startCourse, fafPos, fafAlt, finalCourse,
                                targetGroundSpeed, targetTurnRate);
    }
    const std::size_t begin = list.size() > 1 ? list.size() : 0;  // no entry leads to where he is already
    list.insert(list.end(), join, final.cend());
    const std::size_t landing = list.size() - 1;
    const CourseOrder::Line::GoAround goAround{calcDistance2(threshold, farThreshold), getGoAroundAltitude()};
    setCourse(std::move(list), {.pattern = CourseOrder::Pattern{begin, landing, landing, false},
                                .line = CourseOrder::Line{fafPos, goAround}});
}
