#include "procedures/direct/DirectProcedure.h"

#include "procedures/course/turns.h"

DirectProcedure::DirectProcedure(IChart* chart, int chartIndex, IProcedureFactory* factory)
    : IProcedure(factory) {
    setTarget(chart, chartIndex);
    recalculateName(chart);
}

DirectProcedure::DirectProcedure(ChartPosition position, IProcedureFactory* factory) : IProcedure(factory) {
    locationType = LOCATION_POSITION;
    locationPosition = position;
    recalculateName(nullptr);
}

DirectProcedure::DirectProcedure(IChart* chart, const IniFile* file, const std::string& section,
                                 unsigned index, IProcedureFactory* factory)
    : IProcedure(chart, factory, file, section, index) {
    recalculateName(chart);
}

void DirectProcedure::recalculateName(IChart* chart) {
    if (!chart || locationType != LOCATION_CHART_ELEMENT)
        name_ = "Direct: User Position";
    else if (const std::optional<std::string> label = findTargetLabel(chart))
        name_ = "Direct: " + *label;
}

void DirectProcedure::calculateCourseList(ChartPosition start, double startAltitude, double startCourse) {
    courseList =
        calcDirectWithStartingTurn(start, startCourse, locationPosition, turnStepDegrees, targetGroundSpeed,
                                   targetTurnRate, startAltitude, resolveAltitude(startAltitude), false);
}
