#pragma once

#include <cstdint>

#include "sensors/records/SensorRecord.h"

class Pressure_Data final : public SensorRecord<Pressure_Data> {
public:
    static constexpr double missing = -300;

    Pressure_Data() = default;
    Pressure_Data(double pressure, bool inside, std::uint32_t timeStamp)
        : pressure(pressure), timeStamp(timeStamp), inside(inside) {}

    Type getType() const override { return inside ? INSIDE_PRESSURE : OUTSIDE_PRESSURE; }
    void print() const override;
    auto fields() { return std::tie(pressure, timeStamp); }

    /// Some sources give it none.
    std::optional<std::uint32_t> getTimeStamp() const override {
        return timeStamp == 0 && hasPressure() ? std::nullopt : std::optional(timeStamp);
    }

    /// Some sources write 0 for a missing value, and no aircraft gets to where there is so little.
    bool hasPressure() const { return pressure >= 100; }

    double pressure = missing;    // static, hPa
    std::uint32_t timeStamp = 0;  // getMilliSecs()
    bool inside = true;           // of the cabin; not part of the image
};
