#pragma once

#include <cstdint>

#include "foundation/geo/units.h"
#include "sensors/records/SensorRecord.h"

class Temperature_Data final : public SensorRecord<Temperature_Data> {
public:
    static constexpr double missing = -300;

    Temperature_Data() = default;
    Temperature_Data(double temperature, bool inside, std::uint32_t timeStamp)
        : temperature(temperature), timeStamp(timeStamp), inside(inside) {}

    Type getType() const override { return inside ? INSIDE_TEMPERATURE : OUTSIDE_TEMPERATURE; }
    void print() const override;
    auto fields() { return std::tie(temperature, timeStamp); }

    bool hasTemperature() const { return temperature >= absoluteZeroCelsius; }

    double temperature = missing;  // °C
    std::uint32_t timeStamp = 0;   // getMilliSecs()
    bool inside = true;            // of the cabin; not part of the image
};
