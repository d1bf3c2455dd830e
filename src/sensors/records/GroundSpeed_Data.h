#pragma once

#include <cstdint>

#include "sensors/records/SensorRecord.h"

class GroundSpeed_Data final : public SensorRecord<GroundSpeed_Data> {
public:
    GroundSpeed_Data() = default;
    GroundSpeed_Data(double groundSpeed, std::uint32_t timeStamp)
        : groundSpeed(groundSpeed), timeStamp(timeStamp) {}

    Type getType() const override { return GROUND_SPEED; }
    void print() const override;
    auto fields() { return std::tie(groundSpeed, timeStamp); }

    double groundSpeed = 0;       // knots
    std::uint32_t timeStamp = 0;  // getMilliSecs()
};
