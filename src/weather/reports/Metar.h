#pragma once

#include <optional>

#include "weather/reports/AMetarTafBase.h"
#include "weather/reports/SkyCondition.h"

/// The weather observed at an aerodrome.
class Metar final : public AMetarTafBase {
public:
    using AMetarTafBase::AMetarTafBase;

    Type getType() const override { return METAR; }
    std::unique_ptr<IChartElementReport> newCopy() const override { return std::make_unique<Metar>(*this); }

    /// Computed once, so the first caller's longitude (degrees east) decides between day and night.
    const SkyCondition& getSkyCondition(double longitude) const;

private:
    mutable std::optional<SkyCondition> skyCondition_;
};
