#pragma once

#include <cstdint>

#include "foundation/files/ByteReader.h"

/// A message that nobody understands.
struct UnknownGDL90Message {
    void readFromRaw(ByteReader&) {}
    void print() const;

    std::uint8_t messageId = 255;
};
