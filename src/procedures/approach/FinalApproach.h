#pragma once

#include "procedures/approach/IApproach.h"

/// The shortest way onto the final, and down that.
class FinalApproach final : public IApproach {
public:
    static constexpr const char* appId = "FinalApproach";

    FinalApproach(Context& context, const AppRunway& runway, const FinalApproachFix& fix,
                  IProcedureFactory* factory)
        : IApproach(context, runway, fix, factory) {}
    FinalApproach(Context& context, const IniFile* file, const std::string& section, unsigned index,
                  IProcedureFactory* factory)
        : IApproach(context, file, section, index, factory) {}

    std::string getAppId() const override { return appId; }
    void calculateCourseList(ChartPosition start, double startAltitude, double startCourse) override;
};
