#pragma once

#include <cstdint>

#include "sensors/records/SensorRecord.h"

class VerticalSpeed_Data final : public SensorRecord<VerticalSpeed_Data> {
public:
    VerticalSpeed_Data() = default;
    VerticalSpeed_Data(double verticalSpeed, std::uint32_t timeStamp)
        : verticalSpeed(verticalSpeed), timeStamp(timeStamp) {}

    Type getType() const override { return VERTICAL_SPEED; }
    void print() const override;
    auto fields() { return std::tie(verticalSpeed, timeStamp); }

    double verticalSpeed = 0;     // metres per second
    std::uint32_t timeStamp = 0;  // getMilliSecs()
};
