#pragma once

#include <cstdint>
#include <span>
#include <string>
#include <string_view>

// A frame is a message with its checksum, lowest byte first, between two flags. Inside it, flags and escapes
// are escaped.

inline constexpr std::uint8_t gdl90Flag = 0x7E;
inline constexpr std::uint8_t gdl90Escape = 0x7D;
inline constexpr std::uint8_t gdl90EscapeMask = 0x20;  // an escaped byte differs by it

std::uint16_t calcGDL90Checksum(std::span<const std::uint8_t> message);

/// For programs that play a receiver.
std::string makeGDL90Frame(std::string_view message);
