/*
 * Plans a turn from the present course and a straight flight to a fixed place. The place comes
 * from a chart element, a bare position or a saved record; FixProcedure takes it in, and the name
 * is worked out afterwards.
 */
#include "procedures/direct/DirectProcedure.h"

#include "procedures/course/turns.h"

DirectProcedure::DirectProcedure(IChart* chart, int chartIndex, IProcedureFactory* factory)
    : FixProcedure(chart, chartIndex, factory) {
    recalculateName(chart);
}

DirectProcedure::DirectProcedure(ChartPosition position, IProcedureFactory* factory)
    : FixProcedure(position, factory) {
    recalculateName(nullptr);
}

DirectProcedure::DirectProcedure(IChart* chart, const IniFile* file, const std::string& section,
                                 unsigned index, IProcedureFactory* factory)
    : FixProcedure(chart, file, section, index, factory) {
    recalculateName(chart);
}

// A place without a label gives "Direct: User Position".
std::string DirectProcedure::makeName(const std::optional<std::string>& label) const {
    return "Direct: " + label.value_or("User Position");
}

// The altitude runs from the start altitude to what resolveAltitude() makes of it.
void DirectProcedure::calculateCourseList(ChartPosition start, double startAltitude, double startCourse) {
    setCourse(calcDirectWithStartingTurn(start, startCourse, locationPosition, turnStepDegrees,
                                         targetGroundSpeed, targetTurnRate, startAltitude,
                                         resolveAltitude(startAltitude), false));
}
