#pragma once

#include <cstdint>

#include "foundation/files/ByteReader.h"

/// The periodic sign of life of a Stratux.
struct StratuxHeartbeatMessage {
    void readFromRaw(ByteReader& message);
    void print() const;

    bool isAHRSValid = false;
    bool isGPSValid = false;
    std::uint8_t protocolVersion = 0;
};
