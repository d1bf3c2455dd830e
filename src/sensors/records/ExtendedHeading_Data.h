#pragma once

#include <cstdint>
#include <limits>

#include "sensors/records/SensorRecord.h"

/// Headings in degrees, not a number where the source has none.
class ExtendedHeading_Data final : public SensorRecord<ExtendedHeading_Data> {
public:
    ExtendedHeading_Data() = default;
    ExtendedHeading_Data(float trueHeading, float magneticHeading, std::uint32_t timeStamp)
        : trueHeading(trueHeading), magneticHeading(magneticHeading), timeStamp(timeStamp) {}

    Type getType() const override { return EXTENDED_HEADING; }
    void print() const override;
    auto fields() { return std::tie(trueHeading, magneticHeading, timeStamp); }
    bool canBeMeasured() const { return true; }  // whoever reads one of them expects it to be missing

    float trueHeading = std::numeric_limits<float>::quiet_NaN();
    float magneticHeading = std::numeric_limits<float>::quiet_NaN();
    std::uint32_t timeStamp = 0;  // getMilliSecs()
};
