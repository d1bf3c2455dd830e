#pragma once

#include "procedures/IProcedure.h"
#include "procedures/intercept/InterceptLine.h"

/// Joins a line through its target at an angle, and ends on that line. The chart may be null.
class InterceptProcedure final : public IProcedure {
public:
    InterceptProcedure(IChart* chart, int chartIndex, const InterceptLine& line, IProcedureFactory* factory);
    InterceptProcedure(IChart* chart, const IniFile* file, const std::string& section, unsigned index,
                       IProcedureFactory* factory);

    std::string getName() const override { return name_; }
    Type getType() const override { return TYPE_INTERCEPT; }
    bool isLocationAltitudeMutable() const override { return true; }
    void calculateCourseList(ChartPosition start, double startAltitude, double startCourse) override;
    void insertInIni(IChart* chart, IniFile* file, const std::string& section, unsigned index) const override;

private:
    void recalculateName(IChart* chart) override;

    InterceptLine line_;
    std::string name_;
};
