#pragma once

#include <cstdint>

#include "foundation/files/ByteReader.h"

/// A Stratux lives.
struct StratuxHeartbeatMessage {
    void readFromRaw(ByteReader& message);
    void print() const;

    bool isAHRSValid = false;
    bool isGPSValid = false;
    std::uint8_t protocolVersion = 0;
};
