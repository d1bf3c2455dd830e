#pragma once

#include "procedures/IProcedure.h"

/// Turns towards the target and flies straight there. The chart may be null.
class DirectProcedure final : public IProcedure {
public:
    DirectProcedure(IChart* chart, int chartIndex, IProcedureFactory* factory);
    DirectProcedure(ChartPosition position, IProcedureFactory* factory);
    DirectProcedure(IChart* chart, const IniFile* file, const std::string& section, unsigned index,
                    IProcedureFactory* factory);

    std::string getName() const override { return name_; }
    Type getType() const override { return TYPE_DIRECT; }
    bool isLocationAltitudeMutable() const override { return true; }
    void calculateCourseList(ChartPosition start, double startAltitude, double startCourse) override;

private:
    void recalculateName(IChart* chart) override;

    std::string name_;
};
