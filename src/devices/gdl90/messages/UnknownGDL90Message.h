#pragma once

#include <cstdint>

#include "foundation/files/ByteReader.h"

/// A message whose id isn't supported.
struct UnknownGDL90Message {
    void readFromRaw(ByteReader&) {}
    void print() const;

    std::uint8_t messageId = 255;
};
