#pragma once

#include <cstdint>
#include <optional>
#include <string_view>

#include "sensors/core/ISensor.h"

/// The image of a sensor's record on its way to another instance of the program. A datagram holds several,
/// back to back: "SDat", type and image length as little-endian 32-bit numbers, a byte each for checksum,
/// warning level and sequence number, then the image.
struct SDatRecord {
    static constexpr std::string_view magic = "SDat";
    static constexpr std::size_t headSize = 15;

    /// Takes the record that the bytes begin with off them. Nothing when its head makes no sense: then only
    /// the magic is taken off, or all the bytes when they end before the record does.
    static std::optional<SDatRecord> read(std::string_view& bytes);

    /// Always with the right checksum.
    void write(ByteWriter& datagram) const;

    std::size_t size() const { return headSize + image.size(); }

    ISensorData::Type type;
    ISensor::WarningLevel warning;
    std::uint8_t sequenceNumber;  // counts the sender's forward periods, not records
    std::string_view image;
    bool isChecksumRight = true;
};

/// The sum of the bytes modulo 256, without the one at `skipIndex`.
std::uint8_t calcCheckSum(std::string_view bytes, std::size_t skipIndex = std::string_view::npos);

/// What the pilot is told by both ends.
inline constexpr wchar_t networkHint[] =
    L"A network connection (e.g. via a wifi hotspot) is required for UDP.";
inline constexpr int networkHintMs = 40000;
