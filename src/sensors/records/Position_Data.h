#pragma once

#include <cstdint>

#include "sensors/records/SensorRecord.h"

/// In degrees, east and north positive.
class Position_Data final : public SensorRecord<Position_Data> {
public:
    Position_Data() = default;
    Position_Data(double longitude, double latitude, std::uint32_t timeStamp)
        : longitude(longitude), latitude(latitude), timeStamp(timeStamp) {}

    Type getType() const override { return POSITION; }
    void print() const override;
    auto fields() { return std::tie(longitude, latitude, timeStamp); }
    bool canBeMeasured() const { return isPosition(longitude, latitude); }

    double longitude = -10;
    double latitude = -10;
    std::uint32_t timeStamp = 0;  // getMilliSecs()
};
