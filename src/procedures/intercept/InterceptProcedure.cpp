#include "procedures/intercept/InterceptProcedure.h"

#include <cmath>
#include <utility>

#include "procedures/course/courseLists.h"
#include "procedures/course/flatMap.h"
#include "procedures/course/interception.h"
#include "procedures/course/turns.h"
#include "procedures/procedureRecord.h"

InterceptProcedure::InterceptProcedure(IChart* chart, int chartIndex, const InterceptLine& line,
                                       IProcedureFactory* factory)
    : FixProcedure(chart, chartIndex, factory), line_(line) {
    recalculateName(chart);
}

InterceptProcedure::InterceptProcedure(IChart* chart, const IniFile* file, const std::string& section,
                                       unsigned index, IProcedureFactory* factory)
    : FixProcedure(chart, file, section, index, factory) {
    const ProcedureReader record(*file, section, index);
    line_ = {record.getNumber("courseToElement"), record.getNumber("interceptOffset"), record.getFlag("to")};
    recalculateName(chart);
}

void InterceptProcedure::insertInIni(IChart* chart, IniFile* file, const std::string& section,
                                     unsigned index) const {
    IProcedure::insertInIni(chart, file, section, index);
    ProcedureWriter record(*file, section, index);
    record.setNumber("courseToElement", line_.courseToElement);
    record.setNumber("interceptOffset", line_.interceptOffset);
    record.setFlag("to", line_.to);
}

std::string InterceptProcedure::makeName(const std::optional<std::string>& label) const {
    if (!label) return "Intercept Procedure";
    const long radial = std::lround(Angle0to360(line_.courseToElement + 180));
    return "Intercept: " + *label + " " + std::to_string(radial) + (line_.to ? " (to)" : " (from)");
}

void InterceptProcedure::calculateCourseList(ChartPosition start, double startAltitude, double startCourse) {
    CourseList list = calculateInterception(
        start, startCourse, startAltitude, locationPosition, line_.courseToElement, startAltitude,
        targetTurnRate, targetGroundSpeed, line_.to, line_.interceptOffset, turnStepDegrees, false, false);
    applyAltitudeChange(list, resolveAltitude(startAltitude) - startAltitude, levelThresholdMetres);

    constexpr double alongLineMetres = 100;
    CourseElement end = list.back();
    end.position = moveAlong(end.position, end.course, alongLineMetres);
    list.push_back(end);
    setCourse(std::move(list), {.line = CourseOrder::Line{.through = locationPosition}});
}
