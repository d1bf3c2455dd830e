/*
 * Covers the two static helpers behind the settings forms: parse() turns a description into
 * entries, and isCorrectType() decides whether a text may stand in a field while it is being
 * typed.
 */
#include "gui/settings/IniEntry.h"

#include <gtest/gtest.h>

TEST(IniEntry, IsReadFromADescription) {
    // A line break before a key is skipped, whereas the blank behind "Port, if any:" is kept.
    // Types must match exactly, so "INT " and "int", like a missing type, yield a fixed entry.
    const std::vector<IniEntry> entries = IniEntry::parse(
        L"port,Port\\, if any: ,4000,INT;\n"
        L"unit,Unit \u00B0:,NM\\;km,ONE_OF;"
        L"a,,,INT ;b,,,int;c,,1;d,,,COLOR_RGBA;");
    const struct {
        const char* key;
        const wchar_t* label;
        const char* byDefault;
        IniEntry::ValueType type;
    } expected[] = {
        {"port", L"Port, if any: ", "4000", IniEntry::INT},
        {"unit", L"Unit \u00B0:", "NM;km", IniEntry::ONE_OF},
        {"a", L"", "", IniEntry::NOT_EDITABLE},
        {"b", L"", "", IniEntry::NOT_EDITABLE},
        {"c", L"", "1", IniEntry::NOT_EDITABLE},
        {"d", L"", "", IniEntry::COLOR_RGBA},
    };
    ASSERT_EQ(entries.size(), std::size(expected));
    for (std::size_t i = 0; i < entries.size(); ++i) {
        EXPECT_EQ(entries[i].key, expected[i].key);
        EXPECT_EQ(entries[i].label, expected[i].label);
        EXPECT_EQ(entries[i].byDefault, expected[i].byDefault);
        EXPECT_EQ(entries[i].type, expected[i].type) << entries[i].key;
    }
    EXPECT_TRUE(IniEntry::parse(L"").empty());
}

TEST(IniEntry, KnowsWhatMayBeTyped) {
    using enum IniEntry::ValueType;
    // Beginnings of numbers such as "-" or "-." must pass, or nobody could type "-.5" one
    // character after the other. Digits of other scripts, exponents and a comma as decimal sign
    // are refused.
    const struct {
        IniEntry::ValueType type;
        std::vector<const wchar_t*> correct, wrong;
    } cases[] = {
        {INT, {L"", L"-", L"-12", L"007"}, {L"1-", L"+3", L" 3", L"1.", L"\u0663"}},
        {DOUBLE, {L"", L".", L"-.", L"3.", L".5", L"-0.25"}, {L"..", L"1..", L"2.5.1", L"1,5", L"1e3"}},
        {STRING, {L"", L"any, thing"}, {}},
        {BOOLEAN, {}, {L"1"}},
    };
    for (const auto& c : cases) {
        for (const wchar_t* text : c.correct) EXPECT_TRUE(IniEntry::isCorrectType(text, c.type)) << text;
        for (const wchar_t* text : c.wrong) EXPECT_FALSE(IniEntry::isCorrectType(text, c.type)) << text;
    }
}
