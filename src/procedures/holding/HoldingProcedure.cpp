/*
 * Builds the course of a holding: an entry from the start to the fix, then one lap that begins and
 * ends there. calculateCourseList() joins the two and marks where the lap begins. The shape comes
 * from the caller or from a saved record, and insertInIni() writes the same three keys that the
 * reading constructor expects.
 */
#include "procedures/holding/HoldingProcedure.h"

#include <utility>

#include "foundation/math/angles.h"
#include "procedures/course/courseLists.h"
#include "procedures/course/entry.h"
#include "procedures/course/lines.h"
#include "procedures/course/turns.h"
#include "procedures/procedureRecord.h"

HoldingProcedure::HoldingProcedure(IChart* chart, int chartIndex, const HoldingPattern& pattern,
                                   IProcedureFactory* factory)
    : FixProcedure(chart, chartIndex, factory), pattern_(pattern) {
    recalculateName(chart);
}

HoldingProcedure::HoldingProcedure(ChartPosition position, const HoldingPattern& pattern,
                                   IProcedureFactory* factory)
    : FixProcedure(position, factory), pattern_(pattern) {
    recalculateName(nullptr);
}

HoldingProcedure::HoldingProcedure(IChart* chart, const IniFile* file, const std::string& section,
                                   unsigned index, IProcedureFactory* factory)
    : FixProcedure(chart, file, section, index, factory) {
    const ProcedureReader record(*file, section, index);
    // In the order of the members of HoldingPattern. The keys have to match those in
    // insertInIni(), or a saved holding would lose its shape.
    pattern_ = {record.getNumber("course"), record.getNumber("dmedistance"), record.getFlag("rightturns")};
    recalculateName(chart);
}

void HoldingProcedure::insertInIni(IChart* chart, IniFile* file, const std::string& section,
                                   unsigned index) const {
    // The base class writes its share to the same section and index first.
    IProcedure::insertInIni(chart, file, section, index);
    ProcedureWriter record(*file, section, index);
    record.setNumber("course", pattern_.holdingCourse);
    record.setNumber("dmedistance", pattern_.legLength);
    record.setFlag("rightturns", pattern_.rightTurns);
}

std::string HoldingProcedure::makeName(const std::optional<std::string>& label) const {
    return label ? "Holding: " + *label : "Holding at: User Position";
}

void HoldingProcedure::calculateCourseList(ChartPosition start, double startAltitude, double startCourse) {
    const double altitude = resolveAltitude(startAltitude);
    CourseList list;
    // After dropEntry() there is no entry, and the list begins with the lap.
    if (locationType != LOCATION_NONE)
        list = calcPerfectEntry(start, startAltitude, startCourse, locationPosition, altitude,
                                pattern_.holdingCourse, targetGroundSpeed, targetTurnRate);
    // The index of the lap's first point, at the fix. After an entry of 12 points it is 12,
    // without an entry 0. It has to be taken before the lap is appended.
    const std::size_t fix = list.size();
    appendCourseList(list, calcLap(altitude));
    setCourse(std::move(list), {.pattern = CourseOrder::Pattern{.begin = fix, .goal = fix}});
}

CourseList HoldingProcedure::calcLap(double altitude) const {
    // Starts with the fix alone, so that the first piece has a point to continue from.
    CourseList lap{{.position = locationPosition}};
    const auto continueWith = [&lap](const CourseList& piece) {
        lap.pop_back();  // the piece begins with it
        appendCourseList(lap, piece);
    };
    // In two quarters, so that the side is never in doubt.
    const auto turnAbout = [&](double course) {
        // For a course of 90, right turns go from 90 to 180 to 270, left turns from 90 to 0 to
        // -90. The angles aren't brought back into a circle here, so that the sign of each step
        // keeps telling the side.
        const double quarter = pattern_.rightTurns ? 90 : -90;
        for (const double from : {course, course + quarter})
            continueWith(calcTurn(lap.back().position, from, from + quarter, targetTurnRate,
                                  targetGroundSpeed, altitude, altitude, false, turnStepDegrees, true));
    };

    // A course of 300 gives 480, which becomes 120.
    const double outbound = Angle0to360(pattern_.holdingCourse + 180);
    // The lap in the order it is flown: turn at the fix, outbound leg, turn back, inbound leg.
    // Each piece starts from the last point of the one before, so the order can't be changed.
    turnAbout(pattern_.holdingCourse);
    continueWith(calcLine(lap.back().position, outbound, pattern_.legLength, altitude, altitude, 1, false));
    turnAbout(outbound);
    // Aims at the fix itself instead of flying a course and a length, so the lap closes there
    // without adding up the errors of the other pieces.
    continueWith(calcLine(lap.back().position, locationPosition, altitude, altitude, 1, false));
    // The next leg starts from here, and an inbound leg without length has no course to give it.
    if (pattern_.legLength == 0) lap.back().course = Angle0to360(pattern_.holdingCourse);
    return lap;
}
