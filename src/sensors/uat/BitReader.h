#pragma once

#include <cstddef>
#include <cstdint>
#include <span>

/// Takes numbers of any width from a buffer, each with its highest bit first. Behind the end all bits are 0.
class BitReader {
public:
    explicit BitReader(std::span<const std::uint8_t> buffer) : buffer_(buffer) {}

    unsigned take(int bits) {
        unsigned value = 0;
        for (; bits > 0; --bits, ++position_) {
            const std::size_t byte = position_ / 8;
            const unsigned bit = byte < buffer_.size() ? buffer_[byte] >> (7 - position_ % 8) & 1U : 0;
            value = value << 1 | bit;
        }
        return value;
    }

private:
    std::span<const std::uint8_t> buffer_;
    std::size_t position_ = 0;  // in bits
};
