#pragma once

#include "procedures/IProcedureFactory.h"

/// Stands in for the current procedure of an empty plan. It leads nowhere and never ends.
class NullProcedure final : public IProcedure {
public:
    explicit NullProcedure(IProcedureFactory* factory) : IProcedure(factory) {}

    std::string getName() const override { return "Unspecified"; }
    Type getType() const override { return TYPE_NULL; }
    void calculateCourseList(ChartPosition, double, double) override {}
    bool shallSwitchToNextProc() override { return false; }
};

class NullProcedureFactory final : public IProcedureFactory {
public:
    std::string getName() const override { return "Unspecified"; }
    IProcedure::Type getType() const override { return IProcedure::TYPE_NULL; }
    void renderPreview(const IndicatedProcedure*, irr::core::recti) override {}
    std::unique_ptr<IProcedure> Create() override { return std::make_unique<NullProcedure>(this); }
    std::unique_ptr<IProcedure> CreateFromIni(IChart*, const IniFile*, const std::string&,
                                              unsigned) override {
        return Create();
    }
    void writeGeneralValues(IProcedure*) const override {}
};
