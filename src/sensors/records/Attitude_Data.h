#pragma once

#include <cstdint>

#include "foundation/math/Matrix3x3.h"
#include "sensors/records/SensorRecord.h"

class Attitude_Data final : public SensorRecord<Attitude_Data> {
public:
    Attitude_Data() = default;
    explicit Attitude_Data(const Matrix3x3& orientation) : orientation(orientation) {}

    Type getType() const override { return ATTITUDE; }
    void print() const override;
    auto fields() { return std::tie(orientation.elements, resetMode, timeStamp); }

    Matrix3x3 orientation;
    std::int32_t resetMode = 0;   // asks to reset: 0 nothing, 1 all, 2 the installation, 3 the orientation
    std::uint32_t timeStamp = 0;  // getMilliSecs()
};
