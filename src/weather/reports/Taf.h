#pragma once

#include "weather/reports/AMetarTafBase.h"

/// The forecast for an aerodrome.
class Taf final : public AMetarTafBase {
public:
    using AMetarTafBase::AMetarTafBase;

    Type getType() const override { return TAF; }
    std::unique_ptr<IChartElementReport> newCopy() const override { return std::make_unique<Taf>(*this); }
};
