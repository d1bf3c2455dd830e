/*
 * Collects received bytes in a buffer, cuts out each stretch from preamble to postamble and
 * appends it to the public list if its checksum is right.
 */
#include "ahrs/box/FusionProtocolParser.h"

#include <cstdio>

#include "ahrs/box/sfPackets.h"

constexpr std::size_t maxBufferedBytes = 2 << 20;

void FusionProtocolParser::parse(std::string_view received) {
    if (buffer_.size() + received.size() > maxBufferedBytes) buffer_.clear();
    buffer_ += received;
    processData();
}

void FusionProtocolParser::processData() {
    std::size_t start = buffer_.find(sfPreamble);
    while (start != std::string::npos) {
        const std::size_t postamble = buffer_.find(sfPostamble, start + sfPreamble.size());
        if (postamble == std::string::npos) break;
        const std::size_t end = postamble + sfPostamble.size();
        addIfIntact(std::string_view(buffer_).substr(start, end - start));
        start = buffer_.find(sfPreamble, end);
    }
    // After the break, start is the beginning of an unfinished packet, which stays for the next
    // call. Otherwise it is npos, and the whole buffer goes.
    buffer_.erase(0, start);
}

void FusionProtocolParser::addIfIntact(std::string_view packet) {
    const int calculated = calcSFChecksum(packet);
    // Without the cast, a checksum byte of 240 could be read as -16 where char is signed, and
    // would never match.
    const int received = static_cast<std::uint8_t>(packet[packet.size() - sfTrailerSize]);
    if (calculated == received) {
        packets.emplace_back(packet);
        return;
    }
    std::printf("Wrong checksum: calculated: %i received: %i\n", calculated, received);
    for (const char byte : packet) std::printf("%02X ", static_cast<std::uint8_t>(byte));
    std::printf("\n");
}
