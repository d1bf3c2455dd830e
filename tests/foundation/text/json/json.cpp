/*
 * Checks how values are written as JSON and how objects hold their members. The flag given to the
 * writing functions decides whether control characters are escaped. Objects own their values,
 * refuse a second one of the same name and can hand one over.
 */
#include "foundation/text/json/json.h"

#include <gtest/gtest.h>

#include <cmath>
#include <limits>

TEST(Json, WritesScalars) {
    constexpr double infinity = std::numeric_limits<double>::infinity();
    // Doubles get six significant digits, so 48.1234567 becomes 48.1235. JSON has no notation for
    // NaN and infinity, so they are written as strings.
    const struct {
        std::unique_ptr<IRPCValue> value;
        const char* text;
    } cases[] = {
        {std::make_unique<NULLValue>(), "null"},
        {createRPCValue(true), "true"},
        {createRPCValue(-5LL), "-5"},
        {createRPCValue(0.1), "0.1"},
        {createRPCValue(100.0), "100"},
        {createRPCValue(48.1234567), "48.1235"},
        {createRPCValue(1234567.0), "1.23457e+06"},
        {createRPCValue(0.00001), "1e-05"},
        {createRPCValue(std::nan("")), "\"nan\""},
        {createRPCValue(-infinity), "\"-inf\""},
        {createRPCValue("text"), "\"text\""},
    };
    for (const auto& [value, text] : cases) EXPECT_EQ(convertRPCValueToJSONString(*value, false), text);
}

TEST(Json, EscapesStringsAndNames) {
    EXPECT_EQ(escapeAndQuoteJSONString("a\"b\\", false), R"("a\"b\\")");
    // Only characters below 0x20 are escaped; 0x7F and the bytes of UTF-8 pass unchanged.
    EXPECT_EQ(escapeAndQuoteJSONString("\n\x1F\x7F\xC3\xA9", true), "\"\\u000a\\u001f\x7F\xC3\xA9\"");
    EXPECT_EQ(escapeAndQuoteJSONString("\n", false), "\"\n\"");

    ObjectValue object;
    EXPECT_TRUE(object.insert("b\n", createRPCValue("\t")));
    EXPECT_TRUE(object.insert("\xC3\xA9", createRPCValue(true)));
    // The refused value leaves the first one in place, as the output below shows.
    EXPECT_FALSE(object.insert("b\n", createRPCValue(false)));
    EXPECT_EQ(convertRPCValueToJSONString(object, true), "{\"b\\u000a\":\"\\u0009\",\"\xC3\xA9\":true}");
    EXPECT_EQ(convertRPCValueToJSONString(object, false), "{\"b\n\":\"\t\",\"\xC3\xA9\":true}");
}

TEST(Json, HandsOverMembersOfObjects) {
    ObjectValue object;
    object.insert("a", createRPCValue("text"));
    object.insert("b", createRPCValue(true));
    const auto stolen = object.steal("a");
    ASSERT_TRUE(stolen);
    EXPECT_EQ(stolen->getType(), IRPCValue::String);
    EXPECT_FALSE(object.find("a"));
    // The member went with its value, so a second attempt gives null.
    EXPECT_FALSE(object.steal("a"));
    EXPECT_TRUE(object.find("b"));
}
