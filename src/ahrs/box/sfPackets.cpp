/*
 * Frames payloads into packets and takes packets apart again, with sizes that all follow from the
 * preamble and the postamble.
 */
#include "ahrs/box/sfPackets.h"

#include "foundation/files/Logger.h"

constexpr std::size_t shortestPacketSize = sfHeaderSize + sfTrailerSize;

std::uint8_t calcSFChecksum(std::string_view packet) {
    if (packet.size() < shortestPacketSize) {
        Logger::logStringConsole("Error: No valid SF packet.");
        return 0;
    }
    packet.remove_prefix(sfPreamble.size());
    packet.remove_suffix(sfTrailerSize);
    // Wraps at 256 by its type, so bytes of 200 and 100 give 44.
    std::uint8_t sum = 0;
    for (const char byte : packet) sum += static_cast<std::uint8_t>(byte);
    return sum;
}

std::string makeSFPacket(PacketToBox type, std::string_view payload) {
    std::string packet(sfPreamble);
    // The zero holds the place of the checksum, which calcSFChecksum() leaves out together with
    // the postamble. A KeepAlive without payload has 10 bytes and the checksum 4.
    packet.append(1, static_cast<char>(type)).append(payload).append(1, '\0').append(sfPostamble);
    packet[packet.size() - sfTrailerSize] = static_cast<char>(calcSFChecksum(packet));
    return packet;
}

PacketFromBox getSFType(std::string_view packet) {
    return static_cast<PacketFromBox>(packet[sfPreamble.size()]);
}

std::string_view getSFPayload(std::string_view packet) {
    if (packet.size() < shortestPacketSize) return {};
    return packet.substr(sfHeaderSize, packet.size() - shortestPacketSize);
}
