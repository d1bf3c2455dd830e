#pragma once

#include <cstddef>
#include <cstdint>
#include <string>
#include <string_view>

// What the sensor box and the radio box speak: "PREA", a type byte, the payload, a checksum, "POST".
// There is no length field. Numbers are little-endian.

inline constexpr std::string_view sfPreamble = "PREA";
inline constexpr std::string_view sfPostamble = "POST";
inline constexpr std::size_t sfHeaderSize = sfPreamble.size() + 1;
inline constexpr std::size_t sfTrailerSize = 1 + sfPostamble.size();

/// Sent over the control link.
enum class PacketToBox : std::uint8_t {
    CalibrationEvent,
    FallbackSpeed,
    RegisterListener,
    UnregisterListener,
    KeepAlive
};

/// Arrives in datagrams.
enum class PacketFromBox : std::uint8_t { Status, SensorRecord, Details, Message };

/// The sum of type and payload of a framed packet. 0 and a line on the console when it is too short for one.
std::uint8_t calcSFChecksum(std::string_view packet);

std::string makeSFPacket(PacketToBox type, std::string_view payload = {});

// Of a packet that the parser has let through.
PacketFromBox getSFType(std::string_view packet);
std::string_view getSFPayload(std::string_view packet);
