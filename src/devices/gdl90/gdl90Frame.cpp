#include "devices/gdl90/gdl90Frame.h"

#include <array>

namespace {

/// The checksum of each single byte, followed by two zero bytes.
constexpr auto checksums = [] {
    constexpr int polynomial = 0x1021;
    std::array<std::uint16_t, 256> table = {};
    for (int byte = 0; byte < 256; ++byte) {
        int rest = byte << 8;
        for (int bit = 0; bit < 8; ++bit) rest = rest << 1 ^ (rest & 0x8000 ? polynomial : 0);
        table[byte] = static_cast<std::uint16_t>(rest);
    }
    return table;
}();

}  // namespace

std::uint16_t calcGDL90Checksum(std::span<const std::uint8_t> message) {
    std::uint16_t checksum = 0;
    for (const std::uint8_t byte : message)
        checksum = static_cast<std::uint16_t>(checksums[checksum >> 8] ^ checksum << 8 ^ byte);
    return checksum;
}

std::string makeGDL90Frame(std::string_view message) {
    std::string content(message);
    const auto checksum =
        calcGDL90Checksum({reinterpret_cast<const std::uint8_t*>(message.data()), message.size()});
    content += static_cast<char>(checksum);
    content += static_cast<char>(checksum >> 8);

    std::string frame(1, gdl90Flag);
    for (const char byte : content) {
        const bool isReserved = byte == gdl90Flag || byte == gdl90Escape;
        if (isReserved) frame += gdl90Escape;
        frame += static_cast<char>(isReserved ? byte ^ gdl90EscapeMask : byte);
    }
    frame += gdl90Flag;
    return frame;
}
