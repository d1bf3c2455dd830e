#pragma once

#include <cstdint>

#include "sensors/records/SensorRecord.h"

class TurnRate_Data final : public SensorRecord<TurnRate_Data> {
public:
    TurnRate_Data() = default;
    TurnRate_Data(double turnRate, std::uint32_t timeStamp) : turnRate(turnRate), timeStamp(timeStamp) {}

    Type getType() const override { return TURN_RATE; }
    void print() const override;
    auto fields() { return std::tie(turnRate, timeStamp); }

    double turnRate = 0;          // degrees per second
    std::uint32_t timeStamp = 0;  // getMilliSecs()
};
