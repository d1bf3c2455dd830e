/*
 * Checks the helpers that convert, round, classify, split and trim strings and take paths apart.
 * Most tests run a table of inputs, many of them empty, cut short or out of range. Number output
 * is also compared with that of standard streams over random values. One test changes the global
 * locale, which the whole process shares, and has to put it back.
 */
#include "foundation/text/strings.h"

#include <gmock/gmock.h>

#include <bit>
#include <cmath>
#include <limits>
#include <locale>
#include <random>
#include <sstream>

using testing::ElementsAre;
using testing::IsEmpty;

TEST(Strings, ReadsTheNumberAtTheStart) {
    // Spaces and tabs in front are skipped, and reading stops at the first character that does not
    // fit: "1e3" is 1 as an int but 1000 as a double. Text without a number gives 0, and an int
    // that would overflow stops at its maximum.
    struct {
        const char* text;
        int asInt;
        double asDouble;
    } const cases[] = {{"", 0, 0},        {" 42", 42, 42},
                       {"42abc", 42, 42}, {"abc", 0, 0},
                       {"1,5", 1, 1},     {"\t-7.25 m", -7, -7.25},
                       {"1e3", 1, 1000},  {".5", 0, 0.5},
                       {"0x10", 0, 0},    {"99999999999", std::numeric_limits<int>::max(), 99999999999}};
    for (const auto& [text, asInt, asDouble] : cases) {
        const std::wstring wide = convertStringToWString(text);
        EXPECT_EQ(convertStringTo<int>(text), asInt) << text;
        EXPECT_EQ(convertWStringTo<int>(wide), asInt) << text;
        EXPECT_EQ(convertStringTo<double>(text), asDouble) << text;
        EXPECT_EQ(convertWStringTo<double>(wide), asDouble) << text;
    }
    // U+0131 has the low byte 0x31, which is the digit "1"; cutting wide characters down to bytes
    // would read 41.
    EXPECT_EQ(convertWStringTo<int>(L"4\u0131"), 4) << "not the digit of its low byte";
}

TEST(Strings, WritesNumbersAsAStreamDoes) {
    EXPECT_EQ(convertToString(0.1), "0.1");
    EXPECT_EQ(convertToString(1234567.0), "1.23457e+06");
    EXPECT_EQ(convertToWString(-42), L"-42");
    EXPECT_EQ(convertToWString(0.33f), L"0.33");

    std::mt19937_64 random(1);
    for (int i = 0; i < 20000; ++i) {
        // Odd rounds take 64 random bits as a double, which reaches all magnitudes, infinities and
        // NaN. Even rounds give everyday values from 0 to 1999.999.
        const double value =
            i % 2 ? std::bit_cast<double>(random()) : static_cast<double>(random() % 2000000) / 1000;
        std::ostringstream stream, rounded;
        stream << value;
        rounded << std::fixed;
        rounded.precision(i % 8);
        // The sign is left out because roundToString differs from a stream there: it gives "0.0"
        // for -0.04, where a stream writes "-0.0".
        rounded << std::abs(value);
        ASSERT_EQ(convertToString(value), stream.str());
        ASSERT_EQ(roundToString(std::abs(value), i % 8), rounded.str());
    }
}

TEST(Strings, RoundsToDigits) {
    EXPECT_EQ(roundToString(2.345, 0), "2");
    EXPECT_EQ(roundToString(1, 3), "1.000");
    EXPECT_EQ(roundToString(-0.04, 1), "0.0");
    EXPECT_EQ(roundToString(-0.06, 1), "-0.1");
    // A sign, the 309 digits of the largest double, the point and 20 decimals make 331 characters,
    // so a small fixed buffer would not do.
    EXPECT_EQ(roundToString(-std::numeric_limits<double>::max(), 20).size(), 1 + 309 + 1 + 20);
}

TEST(Strings, ConvertAllWidthsOfNumbers) {
    // The largest 64-bit number; a detour through double, with its 53 bits of precision, would
    // change the last digits.
    EXPECT_EQ(convertToString(convertStringTo<unsigned long long>("18446744073709551615")),
              "18446744073709551615");
    EXPECT_EQ(convertToString(convertStringTo<long long>("-9223372036854775808")), "-9223372036854775808");
}

TEST(Strings, NumbersDoNotFollowTheLocale) {
    // Under this locale a stream would write 123456 as "123.456" and 1234.5 as "1.234,5".
    struct German : std::numpunct<char> {
        char do_decimal_point() const override { return ','; }
        char do_thousands_sep() const override { return '.'; }
        std::string do_grouping() const override { return "\3"; }
    };
    // The locale takes ownership of the facet and deletes it.
    const std::locale before = std::locale::global(std::locale(std::locale(), new German));
    EXPECT_EQ(convertStringTo<double>("1234.5"), 1234.5);
    EXPECT_EQ(convertToString(123456), "123456");
    EXPECT_EQ(convertToString(1234.5), "1234.5");
    EXPECT_EQ(roundToString(1234.5, 2), "1234.50");
    // Later tests in this process would otherwise run with the German format. The checks above are
    // EXPECT and not ASSERT, so a failure does not skip this line.
    std::locale::global(before);
}

TEST(Strings, TellsNumbersFromOtherTexts) {
    // Empty text and a lone "-" pass as integers, and "." passes as a real number. A plus sign, an
    // exponent or a space is refused, although convertStringTo reads the latter two.
    struct {
        const char* text;
        bool positiveInteger, integer, real;
    } const cases[] = {
        {"", true, true, true},       {"12", true, true, true},     {"-12", false, true, true},
        {"-", false, true, true},     {".", false, false, true},    {"-.", false, false, true},
        {"1.", false, false, true},   {"1.5", false, false, true},  {"1.5.", false, false, false},
        {"1-2", false, false, false}, {"--1", false, false, false}, {"+1", false, false, false},
        {"1e5", false, false, false}, {" 1", false, false, false},
    };
    for (const auto& [text, positiveInteger, integer, real] : cases) {
        EXPECT_EQ(isPositiveInteger(text), positiveInteger) << text;
        EXPECT_EQ(isAnInteger(text), integer) << text;
        EXPECT_EQ(isADouble(text), real) << text;
    }
}

TEST(Strings, ReplacesEveryOccurrenceOnce) {
    // Matches are taken from the left and do not overlap: the first two letters become "b" and the
    // third stays.
    EXPECT_EQ(replaceString("aaa", "aa", "b"), "ba");
    // Inserted text is not searched again, otherwise this replacement would never end.
    EXPECT_EQ(replaceString("a-b-", "-", "--"), "a--b--");
    EXPECT_EQ(replaceString("abc", "", "x"), "abc");
    EXPECT_EQ(replaceString("abc", "abcd", "x"), "abc");
    EXPECT_EQ(replaceString(L"%s kts", L"%s", L"90"), L"90 kts");
}

TEST(Strings, SplitsAtSeparators) {
    // A separator ends a piece, so the last one does not start another, empty piece.
    EXPECT_THAT(parseSeparatedString("a,,b,", ','), ElementsAre("a", "", "b"));
    EXPECT_THAT(parseSeparatedString(",", ','), ElementsAre(""));
    EXPECT_THAT(parseSeparatedString("", ','), IsEmpty());
    std::vector<std::string> pieces{"before"};
    // This overload appends and keeps what the vector already holds.
    parseSeparatedString(pieces, "x;y", ';');
    EXPECT_THAT(pieces, ElementsAre("before", "x", "y"));
}

TEST(Strings, ChangesOnlyWhatItNames) {
    // Only spaces are stripped: the tab stays and protects nothing but itself, as the space after
    // it goes.
    EXPECT_EQ(stripSpaces("  a b\t "), "a b\t");
    EXPECT_EQ(stripSpaces("   "), "");
    EXPECT_EQ(convertStringToUpper("d-esel zürich"), "D-ESEL ZüRICH");
    // The letter is two bytes in UTF-8, and each byte outside ASCII becomes one "?".
    EXPECT_EQ(convertStringToWString("é"), L"??");
    EXPECT_TRUE(isStringPrefixEqual("data.ini", "data"));
    EXPECT_FALSE(isStringPrefixEqual("da", "data"));
    EXPECT_TRUE(isStringSuffixEqual("data.ini", ".ini"));
    EXPECT_TRUE(isStringSuffixEqual("", ""));
}

TEST(Strings, TakesPathsApart) {
    // Both kinds of slash end a folder. The extension is looked for in the whole path, so a dot in
    // a folder name counts as well.
    struct {
        const char *path, *name, *folder, *stem, *extension;
    } const cases[] = {
        {"a/b.txt", "b.txt", "a/", "a/b", "txt"},
        {"a\\b", "b", "a\\", "a\\b", ""},
        {"b", "b", "", "b", ""},
        {"a/b/", "/", "a/b/", "a/b/", ""},
        {"a.d/b", "b", "a.d/", "a", "d/b"},
        {"b.", "b.", "", "b", "."},
        {"", "", "", "", ""},
    };
    for (const auto& [path, name, folder, stem, extension] : cases) {
        EXPECT_EQ(stripDir(path), name) << path;
        EXPECT_EQ(stripFile(path), folder) << path;
        EXPECT_EQ(stripExt(path), stem) << path;
        EXPECT_EQ(getExt(path), extension) << path;
    }
    // Runs of "/" shrink to one, while double backslashes stay.
    EXPECT_EQ(cleanPath("//a//b///c\\\\d/"), "/a/b/c\\\\d/");
    EXPECT_EQ(appendMissingPathDelimeter(""), "/");
    EXPECT_EQ(appendMissingPathDelimeter("a"), "a/");
    EXPECT_EQ(appendMissingPathDelimeter("a/"), "a/");
}
