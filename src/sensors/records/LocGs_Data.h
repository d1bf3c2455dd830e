#pragma once

#include <cmath>

#include "sensors/records/SensorRecord.h"

/// What a receiver hears of an instrument landing system.
class LocGs_Data final : public SensorRecord<LocGs_Data> {
public:
    explicit LocGs_Data(bool localizer) : localizer_(localizer) {}

    Type getType() const override { return localizer_ ? LOCALIZER : GLIDESLOPE; }
    void print() const override;
    auto fields() { return std::tie(amplitude90Hz, amplitude150Hz); }

    /// They have no unit: only their ratio counts.
    bool canBeMeasured() const { return std::isfinite(amplitude90Hz) && std::isfinite(amplitude150Hz); }
    bool hasSignal() const { return amplitude90Hz + amplitude150Hz >= 1e-5; }

    float amplitude90Hz = 0;
    float amplitude150Hz = 0;

private:
    bool localizer_;
};
