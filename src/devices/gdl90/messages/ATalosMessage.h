#pragma once

#include <span>

#include "foundation/files/ByteReader.h"

/// What all messages of a Talos have in common. Those that aren't `valid` are of no use.
struct ATalosMessage {
    bool valid = false;
    double timeStamp = 0;  // by the device's clock

protected:
    /// Takes what stands before the values and returns the seven bytes whose meaning depends on the message.
    std::span<const std::uint8_t> readHeader(ByteReader& message);
};
