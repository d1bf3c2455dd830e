/*
 * Checks the conversion between UTF-8 and wide strings in both directions. What cannot be
 * converted becomes "?", and a zero character ends the text. After the tables of cases, random
 * bytes show that decoded text survives a round trip.
 */
#include "foundation/text/utf8.h"

#include <gtest/gtest.h>

#include <random>

using namespace std::string_view_literals;

TEST(Utf8, DecodesByTheLeadByte) {
    const std::pair<std::string_view, std::wstring_view> cases[] = {
        {"", L""},
        {"\xC3\xA9\xE2\x82\xAC\xF0\x9F\x98\x80", L"\u00E9\u20AC\U0001F600"},
        {"Z\xFCrich", L"Z?rich"},              // Latin-1
        {"\xE2\x82zA", L"??zA"},               // the lead byte and its stray continuation
        {"a\xC3", L"a?"},                      // cut off
        {"\xF0\x9F\x98", L"???"},              //
        {"\x80", L"?"},                        //
        {"\xC0\x80z", L"?z"},                  // overlong
        {"\xE0\x80\x80z", L"?z"},              //
        {"\xF0\x80\x80\x80z", L"?z"},          //
        {"\xF4\x90\x80\x80z", L"?z"},          // above U+10FFFF
        {"\xF8\x88\x80\x80\x80z", L"?z"},      // forms that no longer exist
        {"\xFC\x84\x80\x80\x80\x80z", L"?z"},  //
        {"\xED\xA0\x80z", L"?z"},              // U+D800
        {"\xED\xA0\x81z", L"\xD801z"},         // a surrogate that is let through
        {"\xEF\xBF\xBD\xEF\xBF\xBFz", L"\xFFFD?z"},
        {"a\0b"sv, L"a"},
    };
    for (const auto& [bytes, text] : cases)
        EXPECT_EQ(convertUtf8ToWString(bytes), text) << testing::PrintToString(bytes);
}

TEST(Utf8, EncodesWhatUnicodeHas) {
    // The cases expect one wide character per code point, so wchar_t must have 32 bits, as on
    // Linux.
    const std::pair<std::wstring_view, std::string_view> cases[] = {
        {L"", ""},
        {L"A\u007F\u0080\u07FF\u0800", "A\x7F\xC2\x80\xDF\xBF\xE0\xA0\x80"},
        {L"\u00E9\u20AC\U0001F600", "\xC3\xA9\xE2\x82\xAC\xF0\x9F\x98\x80"},
        {L"\xDC00\xDC01", "?\xED\xB0\x81"},
        {L"\xFFFE\x110000", "??"},
        {L"a\0b"sv, "a"},
    };
    for (const auto& [text, bytes] : cases)
        EXPECT_EQ(convertWStringToUtf8String(text), bytes) << testing::PrintToString(text);
    // Where wchar_t is signed this is a negative number, which a check for the upper limit alone
    // would miss.
    EXPECT_EQ(convertWStringToUtf8String(std::wstring(1, static_cast<wchar_t>(-1))), "?");
}

TEST(Utf8, WhatWasDecodedSurvivesEncoding) {
    std::mt19937 random(1);
    for (int i = 0; i < 20000; ++i) {
        std::string bytes(random() % 12, '\0');
        // Three of four bytes are drawn from 0x80 to 0xFF, so that multi-byte sequences, whole and
        // broken, come up often.
        for (char& byte : bytes) byte = static_cast<char>(random() % 4 ? 0x80 | random() % 0x80 : random());
        const std::wstring text = convertUtf8ToWString(bytes);
        ASSERT_LE(text.size(), bytes.size());
        // Compares decoded texts and not bytes, since broken bytes have already become "?" and
        // cannot come back.
        ASSERT_EQ(convertUtf8ToWString(convertWStringToUtf8String(text)), text)
            << testing::PrintToString(bytes);
    }
}
