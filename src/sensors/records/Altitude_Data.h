#pragma once

#include <cstdint>

#include "sensors/records/SensorRecord.h"

class Altitude_Data final : public SensorRecord<Altitude_Data> {
public:
    Altitude_Data() = default;
    Altitude_Data(double altitude, std::uint32_t timeStamp) : altitude(altitude), timeStamp(timeStamp) {}

    Type getType() const override { return ALTITUDE; }
    void print() const override;
    auto fields() { return std::tie(altitude, timeStamp); }
    bool canBeMeasured() const { return isAltitude(altitude); }

    double altitude = 400;        // metres above mean sea level
    std::uint32_t timeStamp = 0;  // getMilliSecs()
};
