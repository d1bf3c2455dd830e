#pragma once

#include <cstdint>

#include "sensors/records/SensorRecord.h"

class AirSpeed_Data final : public SensorRecord<AirSpeed_Data> {
public:
    AirSpeed_Data() = default;
    AirSpeed_Data(double airSpeed, std::uint32_t timeStamp) : airSpeed(airSpeed), timeStamp(timeStamp) {}

    Type getType() const override { return AIR_SPEED; }
    void print() const override;
    auto fields() { return std::tie(airSpeed, timeStamp); }

    /// False before the first measurement.
    bool hasAirSpeed() const { return airSpeed != 0 || timeStamp != 0; }

    double airSpeed = 0;          // knots
    std::uint32_t timeStamp = 0;  // getMilliSecs()
};
