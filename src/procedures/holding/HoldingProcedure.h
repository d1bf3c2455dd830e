#pragma once

#include "procedures/FixProcedure.h"
#include "procedures/holding/HoldingPattern.h"

/// An entry that reaches a fix on the inbound course, and one level lap of a racetrack there. It is flown
/// until the pilot goes on to another leg.
class HoldingProcedure final : public FixProcedure {
public:
    HoldingProcedure(IChart* chart, int chartIndex, const HoldingPattern& pattern,
                     IProcedureFactory* factory);
    HoldingProcedure(ChartPosition position, const HoldingPattern& pattern, IProcedureFactory* factory);
    HoldingProcedure(IChart* chart, const IniFile* file, const std::string& section, unsigned index,
                     IProcedureFactory* factory);

    /// For a holding right where the aircraft is. It can't be dragged afterwards.
    void dropEntry() { locationType = LOCATION_NONE; }

    Type getType() const override { return TYPE_HOLDING; }
    void calculateCourseList(ChartPosition start, double startAltitude, double startCourse) override;
    bool shallSwitchToNextProc() override { return false; }
    void insertInIni(IChart* chart, IniFile* file, const std::string& section, unsigned index) const override;

private:
    std::string makeName(const std::optional<std::string>& label) const override;
    CourseList calcLap(double altitude) const;

    HoldingPattern pattern_;
};
