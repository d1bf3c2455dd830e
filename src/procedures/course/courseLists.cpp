/*
 * Measures, joins, slopes, cleans and reverses lists of course points. Lengths are sums over
 * neighbouring points, so a list of fewer than two has length 0. reverseCourseList() returns a new
 * list, while the other editing functions change the one they are given.
 */
#include "procedures/course/courseLists.h"

#include <cmath>

#include "foundation/geo/geodesy.h"
#include "foundation/math/angles.h"

double calcCourseLength(std::span<const CourseElement> list) {
    double metres = 0;
    for (std::size_t i = 1; i < list.size(); ++i)
        metres += calcDistance2(list[i - 1].position, list[i].position);
    return metres;
}

void appendCourseList(CourseList& list, const CourseList& more) {
    list.insert(list.end(), more.begin(), more.end());
}

void applyAltitudeChange(CourseList& list, double deltaMetres, double thresholdMetres) {
    if (!(std::abs(deltaMetres) > thresholdMetres)) return;
    const double total = calcCourseLength(list);
    if (total < samePlaceMetres) return;
    double flown = 0;
    // With legs of 1000 m and 3000 m and a change of 400 m, the second point gains 100 m and the
    // third 400 m; the first keeps its altitude.
    for (std::size_t i = 1; i < list.size(); ++i) {
        flown += calcDistance2(list[i - 1].position, list[i].position);
        list[i].altitude += flown / total * deltaMetres;
    }
}

static bool fitTogether(const CourseElement& from, const CourseElement& to, double maxDeviationDegrees) {
    const auto agree = [=](double a, double b) { return std::abs(Angle180(a - b)) <= maxDeviationDegrees; };
    if (!agree(from.course, to.course)) return false;
    // So close together, the bearing between them says nothing.
    if (calcDistance2(from.position, to.position) < samePlaceMetres) return true;
    const double bearing = calcBearing2(from.position, to.position);
    return agree(from.course, bearing) && agree(to.course, bearing);
}

void courseListCleansing(CourseList& list, double maxDeviationDegrees) {
    CourseList kept;
    for (const CourseElement& element : list) {
        // On a misfit both points go, and the next one is compared with the point before them.
        if (kept.empty() || fitTogether(kept.back(), element, maxDeviationDegrees))
            kept.push_back(element);
        else
            kept.pop_back();
    }
    list = std::move(kept);
}

CourseList reverseCourseList(const CourseList& list) {
    CourseList reversed(list.rbegin(), list.rend());
    for (CourseElement& element : reversed) element.course = Angle0to360(element.course + 180);
    return reversed;
}
