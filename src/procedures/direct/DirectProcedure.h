/*
 * Declares a leg to a fixed place, which FixProcedure holds. The start of the course is not stored
 * but given to calculateCourseList(), so a different start needs only another call, not a new
 * object.
 */
#pragma once

#include "procedures/FixProcedure.h"

/// Turns towards the target and flies straight there.
class DirectProcedure final : public FixProcedure {
public:
    DirectProcedure(IChart* chart, int chartIndex, IProcedureFactory* factory);
    DirectProcedure(ChartPosition position, IProcedureFactory* factory);
    DirectProcedure(IChart* chart, const IniFile* file, const std::string& section, unsigned index,
                    IProcedureFactory* factory);

    Type getType() const override { return TYPE_DIRECT; }
    void calculateCourseList(ChartPosition start, double startAltitude, double startCourse) override;

private:
    std::string makeName(const std::optional<std::string>& label) const override;
};
