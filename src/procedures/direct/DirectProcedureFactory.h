/*
 * Declares a factory that works in steps: it offers a procedure, notes in setup() which element is
 * meant, and builds it in Create(). The chart index is all that passes between the last two.
 */
#pragma once

#include "procedures/GeneralProcedureFactory.h"

/// Offers a direct-to for waypoints, beacons and airports, and asks nothing about it.
class DirectProcedureFactory final : public GeneralProcedureFactory {
public:
    using GeneralProcedureFactory::GeneralProcedureFactory;

    std::string getName() const override { return "Direct"; }
    IProcedure::Type getType() const override { return IProcedure::TYPE_DIRECT; }

    bool areProceduresPossible(IChartElement* element) const override;
    std::vector<IndicatedProcedure> getPossibleProcedures(IChartElement* element, int chartIndex) override;
    SetupResult setup(IndicatedProcedure& offer, IChartElement* element) override;
    std::unique_ptr<IProcedure> Create() override;
    std::unique_ptr<IProcedure> CreateFromIni(IChart* chart, const IniFile* file, const std::string& section,
                                              unsigned index) override;

private:
    // Each setup() overwrites it, so Create() has to follow before the next one.
    int chartIndex_ = 0;  // of the next direct-to
};
