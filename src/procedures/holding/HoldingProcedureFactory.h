#pragma once

#include <optional>

#include "procedures/GeneralProcedureFactory.h"
#include "procedures/holding/HoldingDialog.h"

/// Offers a holding at waypoints and beacons, and at the aircraft's own position.
class HoldingProcedureFactory final : public GeneralProcedureFactory {
public:
    explicit HoldingProcedureFactory(Context& context);

    std::string getName() const override { return "Holding"; }
    IProcedure::Type getType() const override { return IProcedure::TYPE_HOLDING; }

    bool areProceduresPossible(IChartElement* element) const override { return !element || isFix(*element); }
    std::vector<IndicatedProcedure> getPossibleProcedures(IChartElement* element, int chartIndex) override;
    SetupResult setup(IndicatedProcedure& offer, IChartElement* element) override;
    std::unique_ptr<IProcedure> Create() override;
    std::unique_ptr<IProcedure> CreateFromIni(IChart* chart, const IniFile* file, const std::string& section,
                                              unsigned index) override;
    void OnScreenChanged() override;

private:
    double proposeCourse(const IChartElement* fix) const;

    std::optional<HoldingDialog> dialog_;  // another one for each screen

    // Of the next holding
    HoldingPattern pattern_;
    bool atPresentPosition_ = false;
    int chartIndex_ = 0;
    ChartPosition presentPosition_;  // (0, 0) until the aircraft has had one
};
