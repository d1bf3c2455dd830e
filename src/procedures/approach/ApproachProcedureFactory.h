#pragma once

#include <optional>

#include "procedures/GeneralProcedureFactory.h"
#include "procedures/approach/ApproachDialog.h"
#include "procedures/approach/ApproachPreview.h"

/// Offers an approach for each end of each runway of an airport.
class ApproachProcedureFactory final : public GeneralProcedureFactory {
public:
    explicit ApproachProcedureFactory(Context& context);

    std::string getName() const override { return "Approach"; }
    IProcedure::Type getType() const override { return IProcedure::TYPE_APPROACH; }

    bool areProceduresPossible(IChartElement* element) const override;
    std::vector<IndicatedProcedure> getPossibleProcedures(IChartElement* element, int chartIndex) override;
    void renderPreview(const IndicatedProcedure* offer, irr::core::recti rectangle) override;
    SetupResult setup(IndicatedProcedure& offer, IChartElement* element) override;
    std::unique_ptr<IProcedure> Create() override;
    /// Null for an unknown kind of approach. The chart is always the context's.
    std::unique_ptr<IProcedure> CreateFromIni(IChart* chart, const IniFile* file, const std::string& section,
                                              unsigned index) override;
    void OnScreenChanged() override;

private:
    const ApproachProfiles profiles_;
    const ApproachPreview preview_;
    std::optional<ApproachDialog> dialog_;  // another one for each screen
    AppRunway runway_;                      // of the next approach
};
