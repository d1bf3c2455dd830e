#pragma once

#include "procedures/FixProcedure.h"
#include "procedures/intercept/InterceptLine.h"

/// Joins a line through its target at an angle, and ends on that line.
class InterceptProcedure final : public FixProcedure {
public:
    InterceptProcedure(IChart* chart, int chartIndex, const InterceptLine& line, IProcedureFactory* factory);
    InterceptProcedure(IChart* chart, const IniFile* file, const std::string& section, unsigned index,
                       IProcedureFactory* factory);

    Type getType() const override { return TYPE_INTERCEPT; }
    void calculateCourseList(ChartPosition start, double startAltitude, double startCourse) override;
    void insertInIni(IChart* chart, IniFile* file, const std::string& section, unsigned index) const override;

private:
    std::string makeName(const std::optional<std::string>& label) const override;

    InterceptLine line_;
};
