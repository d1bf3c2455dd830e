#pragma once

#include <cstdint>

#include "foundation/files/ByteReader.h"

/// The receiver's periodic sign of life.
struct HeartbeatGDL90Message {
    void readFromRaw(ByteReader& message);
    void print() const;

    /// False until the receiver knows the time.
    bool hasTime() const {
        constexpr int utcValid = 1;
        return (statusByte2 & utcValid) != 0 && secondsSinceMidnight < 24 * 60 * 60;
    }

    std::uint32_t secondsSinceMidnight = 0;  // UTC
    std::uint16_t messageCount = 0;
    std::uint8_t statusByte1 = 0;
    std::uint8_t statusByte2 = 0;
};
