#pragma once

#include <cstdint>

#include "sensors/records/SensorRecord.h"

/// In m/s². At rest Y is -9.81.
class Acceleration_Data final : public SensorRecord<Acceleration_Data> {
public:
    Acceleration_Data() = default;
    Acceleration_Data(double x, double y, double z) : X(x), Y(y), Z(z) {}

    Type getType() const override { return ACCELERATION; }
    void print() const override;
    auto fields() { return std::tie(X, Y, Z, timeStamp); }

    double X = 0;
    double Y = 0;
    double Z = 0;
    std::uint32_t timeStamp = 0;  // getMilliSecs()
};
