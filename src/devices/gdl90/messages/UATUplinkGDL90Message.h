#pragma once

#include <array>
#include <cstdint>

#include "foundation/files/ByteReader.h"

/// What a ground station sent, weather for instance.
struct UATUplinkGDL90Message {
    void readFromRaw(ByteReader& message);
    void print() const;

    std::uint32_t tor = 0;  // time of reception in units of 80 ns
    bool torvalid = false;
    std::array<std::uint8_t, 432> payload = {};
};
