#pragma once

#include <cstdint>

#include "sensors/records/SensorRecord.h"

class Heading_Data final : public SensorRecord<Heading_Data> {
public:
    Heading_Data() = default;
    Heading_Data(double heading, std::uint32_t timeStamp) : heading(heading), timeStamp(timeStamp) {}

    Type getType() const override { return HEADING; }
    void print() const override;
    auto fields() { return std::tie(heading, timeStamp); }

    double heading = 0;           // degrees
    std::uint32_t timeStamp = 0;  // getMilliSecs()
};
