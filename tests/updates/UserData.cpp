/*
 * Checks that user data comes back unchanged from its file form and from the payload encoding, and
 * that shortened, damaged or oversized input gives no value instead of partial data.
 */
#include "updates/UserData.h"

#include <gtest/gtest.h>
#include <openssl/evp.h>
#include <zlib.h>

#include <vector>

#include "foundation/text/strings.h"
#include "updates/payload.h"

static const UserData whole{"Date,,,,,,,,,,\r\n\" \u00fc;#\\n\n\n\"\r\n", "[Trip]\nA = \\ b\n\n",
                            "aircraftCount = 1\n\n[A0]\nName = x\n\n"};

TEST(UserData, AFileCutAnywhereIsRefused) {
    const std::string file = whole.toFile();
    EXPECT_EQ(UserData::fromFile(file), whole);
    // A byte order mark and CRLF line ends are accepted, yet the \r\n inside the data has to come
    // back as it was.
    EXPECT_EQ(UserData::fromFile("\xEF\xBB\xBF" + replaceString(file, "\n", "\r\n")), whole);
    EXPECT_EQ(UserData::fromFile(file.substr(0, file.size() - 1)), whole) << "without the empty line";
    for (std::size_t length = 0; length < file.size() - 1; ++length)
        EXPECT_FALSE(UserData::fromFile(file.substr(0, length))) << length;
    EXPECT_FALSE(UserData::fromFile("major = 3\n\n"));
}

TEST(UserData, ItemsThatWouldOnlyDeleteAreDropped) {
    UserData data = whole;
    data.dropUnusableItems();
    EXPECT_EQ(data, whole);
    data = {"<html>\n", "key = value\n", "aircraftCount = 0\n"};
    data.dropUnusableItems();
    EXPECT_EQ(data, UserData());
}

TEST(Payload, IsAZlibStreamInBase64) {
    EXPECT_EQ(unpackPayload("eJxLTEoGAAJNASc="), "abc");
    for (const std::string& text : {std::string(), std::string("a\0b", 3), std::string("ab"), whole.logbook})
        EXPECT_EQ(unpackPayload(packPayload(text).value()), text);
    // The good payload above, cut short, with one letter changed or without its padding, is
    // refused, as is text outside the Base64 alphabet.
    for (const char* damaged : {"", "eJxLTEoGAAJN", "eJxLTEoGAAJNASg=", "eJxLTEoGAAJNAS", "<html>!!"})
        EXPECT_FALSE(unpackPayload(damaged)) << damaged;
}

TEST(Payload, HasALimitBothWays) {
    std::string text(longestPayloadText, 'x');
    EXPECT_TRUE(unpackPayload(packPayload(text).value()) == text);
    text += 'x';
    EXPECT_FALSE(packPayload(text));

    // packPayload refuses this text, so the payload is built by hand to reach the limit in
    // unpackPayload. compress reads the capacity from size and leaves the packed length there.
    uLongf size = 1 << 20;
    std::vector<unsigned char> packed(size), payload(2 * size);
    ASSERT_EQ(compress(packed.data(), &size, reinterpret_cast<const Bytef*>(text.data()), text.size()), Z_OK);
    EVP_EncodeBlock(payload.data(), packed.data(), static_cast<int>(size));
    EXPECT_FALSE(unpackPayload(reinterpret_cast<const char*>(payload.data())));
}
