/*
 * Checks that packets built by makeSFPacket are found again by FusionProtocolParser, which carries
 * unfinished input from one parse call to the next and collects what it finds in packets.
 */
#include <gtest/gtest.h>

#include "ahrs/box/FusionProtocolParser.h"
#include "ahrs/box/sfPackets.h"

namespace {

using namespace std::string_literals;

// The byte before POST is the sum of type and payload: 0x01 + 0x5E + 0x40 = 0x9F.
const std::string speedPacket = "PREA\x01\0\0\0\0\0\0\x5E\x40\x9FPOST"s;

TEST(FusionProtocol, FramesAPayload) {
    EXPECT_EQ(makeSFPacket(PacketToBox::FallbackSpeed, "\0\0\0\0\0\0\x5E\x40"s), speedPacket);
    EXPECT_EQ(makeSFPacket(PacketToBox::KeepAlive), "PREA\x04\x04POST");
}

TEST(FusionProtocol, FindsAPacketCutAnywhereButInItsPreamble) {
    // Cuts of 1 to 3 split PREA itself, and the packet is then lost.
    for (std::size_t cut = 0; cut <= speedPacket.size(); ++cut) {
        FusionProtocolParser parser;
        parser.parse(speedPacket.substr(0, cut));
        parser.parse(speedPacket.substr(cut));
        EXPECT_EQ(parser.packets, std::vector(cut == 0 || cut >= 4 ? 1 : 0, speedPacket)) << cut;
    }
}

TEST(FusionProtocol, GoesOnBehindWhatIsNoPacket) {
    const std::string rubbish[] = {std::string(100, 'x'), "PREA\x04\x05POST", "PREAPOST", "PREA\x01POST",
                                   makeSFPacket(PacketToBox::KeepAlive, "aPOSTb")};
    for (const std::string& before : rubbish) {
        FusionProtocolParser parser;
        parser.parse(before + speedPacket + speedPacket);
        EXPECT_EQ(parser.packets, std::vector(2, speedPacket)) << before;
    }
}

TEST(FusionProtocol, GivesUpAPacketThatNeverEnds) {
    FusionProtocolParser parser;
    // These 2097146 bytes stay 6 short of 2 MiB, so the 18 bytes of the next call pass it.
    parser.parse("PREA" + std::string((2 << 20) - 10, 'x'));
    parser.parse(speedPacket);
    EXPECT_EQ(parser.packets, std::vector(1, speedPacket));
}

}  // namespace
