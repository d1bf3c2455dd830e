#pragma once

#include <optional>

#include "procedures/GeneralProcedureFactory.h"
#include "procedures/intercept/InterceptDialog.h"

/// Offers to join an airway or a radial of a waypoint or beacon.
class InterceptProcedureFactory final : public GeneralProcedureFactory {
public:
    explicit InterceptProcedureFactory(Context& context);

    std::string getName() const override { return "Intercept Airway/Radial"; }
    IProcedure::Type getType() const override { return IProcedure::TYPE_INTERCEPT; }

    bool areProceduresPossible(IChartElement* element) const override { return element && isFix(*element); }
    std::vector<IndicatedProcedure> getPossibleProcedures(IChartElement* element, int chartIndex) override;
    SetupResult setup(IndicatedProcedure& offer, IChartElement* element) override;
    std::unique_ptr<IProcedure> Create() override;
    std::unique_ptr<IProcedure> CreateFromIni(IChart* chart, const IniFile* file, const std::string& section,
                                              unsigned index) override;
    void OnScreenChanged() override;

private:
    std::optional<InterceptDialog> dialog_;  // another one for each screen
    int chartIndex_ = 0;                     // of the next procedure's fix
};
