#pragma once

#include <cstdint>

#include "sensors/records/SensorRecord.h"

class AngleOfAttack_Data final : public SensorRecord<AngleOfAttack_Data> {
public:
    enum Unit : std::uint8_t { DEGREES, PARTS };  // whatever isn't degrees is parts

    AngleOfAttack_Data() = default;
    AngleOfAttack_Data(float angle, float maxAngle, Unit unit, std::uint32_t timeStamp)
        : angle(angle), maxAngle(maxAngle), timeStamp(timeStamp), unit(unit) {}

    Type getType() const override { return ANGLE_OF_ATTACK; }
    void print() const override;
    auto fields() { return std::tie(angle, maxAngle, timeStamp, unit); }

    /// False before the first measurement.
    bool hasAngle() const { return timeStamp != 0 && maxAngle != 0; }

    float angle = 0;
    float maxAngle = 1;
    std::uint32_t timeStamp = 0;  // getMilliSecs()
    Unit unit = PARTS;
};
