/*
 * Checks which messages a GDL90Parser finds in a stream of bytes. The bytes go in one at a time,
 * and whenever parse() returns true the finished message is fetched and noted as text, so that a
 * whole stream shrinks to one string to compare. Faults are printed on stderr, which most of the
 * tests capture as well.
 */
#include "devices/gdl90/GDL90Parser.h"

#include <gtest/gtest.h>

#include "devices/gdl90/receiver.h"
#include "sensors/core/images.h"

namespace {

/// The ids of the messages that the parser finds, two digits each. 20 stands for a kind nobody knows.
std::string parse(GDL90Parser& parser, std::string_view bytes) {
    std::string ids;
    for (const char byte : bytes) {
        if (!parser.parse(static_cast<unsigned char>(byte))) continue;
        const GDL90Message message = parser.createParsedMessage();
        if (const auto* const unknown = std::get_if<UnknownGDL90Message>(&message)) {
            ids += "?" + toHex(std::string(1, static_cast<char>(unknown->messageId)));
        } else {
            ids += std::holds_alternative<HeartbeatGDL90Message>(message) ? "heartbeat" : "other";
        }
    }
    return ids;
}

TEST(GDL90Parser, FindsMessagesBetweenFlags) {
    constexpr char heartbeat[] = "7E 00 81 41 DB D0 08 02 B3 8B 7E";
    struct Case {
        const char* what;
        std::string bytes;
        const char* messages;
    };
    const std::string frame = fromHex(heartbeat);
    // 7E is the flag and 7D escapes the byte after it, which is XORed with 20: 7D 5E is 7E. The
    // escape goes before the flag, so 7D 7E is the data byte 5E and ends nothing. A checksum of 00
    // 00 passes unchecked.
    const Case cases[] = {
        {"one", frame, "heartbeat"},
        {"an attitude", fromHex("7E 65 01 00 32 FF EC 83 84 00 64 00 6E 80 32 7E"), "other"},
        {"a flag too many", frame.substr(0, 1) + frame, "heartbeat"},
        {"noise before it", "noise" + frame, "heartbeat"},
        {"two", frame + frame, "heartbeatheartbeat"},
        {"two that share a flag", frame + frame.substr(1), "heartbeat"},
        {"too short for a frame, then one", fromHex("7E 01 02") + frame, "heartbeat"},
        {"no checksum", fromHex("7E 99 12 34 00 00 7E"), "?99"},
        {"wrong checksum, then a good frame", fromHex("7E 99 12 34 00 01 7E") + frame, "heartbeat"},
        {"escaped flag and escape", fromHex("7E 7D 5E 7D 5D 00 00 7E"), "?7e"},
        {"an escaped byte that needn't be", fromHex("7E 7D 7E 00 00 7E"), "?5e"},
        {"flag and escape as checksum", fromHex("7E 88 6D FE 7D 5E 7D 5D 7E"), "?88"},
    };
    awaitFaultReports();
    testing::internal::CaptureStderr();
    for (const Case& c : cases) {
        GDL90Parser parser;
        EXPECT_EQ(parse(parser, c.bytes), c.messages) << c.what;
    }
    // Only one case may complain. The low byte of the checksum comes first, so 00 01 is 256.
    EXPECT_EQ(testing::internal::GetCapturedStderr(), "Bad Checksum received: 256 calculated: 164\n");
}

TEST(GDL90Parser, KnowsNothingBeforeTheFirstMessage) {
    const GDL90Message message = GDL90Parser().createParsedMessage();
    ASSERT_TRUE(std::holds_alternative<UnknownGDL90Message>(message));
    EXPECT_EQ(std::get<UnknownGDL90Message>(message).messageId, 255);
}

TEST(GDL90Parser, DropsAFrameThatNeverEnds) {
    const std::string heartbeat = fromHex("7E 00 81 41 DB D0 08 02 B3 8B 7E");
    GDL90Parser parser;
    awaitFaultReports();
    testing::internal::CaptureStderr();
    // Flag and filling make 65535 bytes, which are still held without a word. The overflow is
    // reported once more bytes follow, and the parser then has to find the next flag again.
    EXPECT_EQ(parse(parser, "\x7E" + std::string(65534, 'a')), "");
    EXPECT_EQ(testing::internal::GetCapturedStderr(), "");
    testing::internal::CaptureStderr();
    EXPECT_EQ(parse(parser, "aaaa" + heartbeat), "heartbeat");
    EXPECT_EQ(testing::internal::GetCapturedStderr(), "GDL90 buffer overflow detected\n");
}

TEST(GDL90Parser, DoesNotFloodTheConsole) {
    GDL90Parser parser;
    testing::internal::CaptureStderr();
    for (int i = 0; i < 20000; ++i) parse(parser, fromHex("7E 99 12 34 00 01 7E"));
    const std::string reports = testing::internal::GetCapturedStderr();
    // All 20000 frames are damaged, yet fewer than 200 lines may come of them.
    EXPECT_LT(std::ranges::count(reports, '\n'), 200);
}

}  // namespace
