/*
 * Feeds CSVParser one character at a time and collects a copy of the current line whenever parse
 * returns true. The header line is not reported, but it fixes how many fields later lines have:
 * one per column and an extra one at the end. Fixed tables show the format, and random and
 * corrupted texts show that quoting and line shape hold.
 */
#include "foundation/text/CSVParser.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <algorithm>
#include <string>
#include <vector>

#include "support/corruption.h"

using testing::ElementsAre;
using Line = std::vector<std::string>;

static std::vector<Line> readLines(const std::string& text) {
    CSVParser parser(',');
    std::vector<Line> lines;
    for (const char ch : text) {
        if (parser.parse(ch)) lines.push_back(parser.getCurrentCSVLine());
    }
    return lines;
}

TEST(CSVParser, ReadsLinesBehindTheHeader) {
    const struct {
        const char* text;
        std::vector<Line> lines;
    } cases[] = {
        {"a,b,c\n1,2,3\n", {{"1", "2", "3", ""}}},
        {"a,b\r\n1,2\r\n\r\n", {{"1", "2", ""}, {"", "2", ""}}},
        {"a,b,c\n1,2,3\n4,5\n", {{"1", "2", "3", ""}, {"4", "5", "3", ""}}},
        {"a\n1\nnot ended", {{"1", ""}}},
        {"a,\"b,\n\"\"c\",\"d\"\n1,2,3\n", {{"1", "2", "3", ""}}},
        {"a,b\n\"x,\r\n\"\"y\"\"\",ab\"cd\"ef\n", {{"x,\r\n\"y\"", "abcdef", ""}}},
        {"a\n1,2,3,4\n5\n", {{"1", "2"}, {"5", "2"}}},
        {"a\n1,2,\"3\",\"4\"\n5,6\n", {{"1", "2"}, {"5", "6"}}},
    };
    for (const auto& [text, lines] : cases) EXPECT_EQ(readLines(text), lines) << text;
}

TEST(CSVParser, CountsTheFieldsThatALineFilled) {
    CSVParser parser(';');
    std::vector<std::size_t> counts;
    // Two columns give three fields, so the four values count as 3. An empty line still fills one
    // field. The count is how a caller tells fresh fields from those left by an earlier line.
    for (const char ch : std::string("a;b\n1;2;3;4\n5\n6;\n\n")) {
        if (parser.parse(ch)) counts.push_back(parser.getFieldCount());
    }
    EXPECT_THAT(counts, ElementsAre(3, 1, 2, 1));
}

TEST(CSVParser, ReadsBackAnyQuotedText) {
    std::mt19937 random(3);
    const auto anyText = [&random] {
        std::string text;
        // The alphabet holds the characters with a meaning in the format, and a length of 0 covers
        // empty fields.
        for (std::size_t length = random() % 8; length > 0; --length) text += "ab,;\"\r\n "[random() % 8];
        return text;
    };
    std::string text = "a,b,c\n";
    std::vector<Line> lines;
    for (int i = 0; i < 2'000; ++i) {
        lines.push_back({anyText(), anyText(), anyText(), ""});
        for (int column = 0; column < 3; ++column) {
            text += '"';
            // Within quotes a quote is written twice; separators and line breaks need nothing more
            // than the quotes around them.
            for (const char ch : lines.back()[column])
                text += ch == '"' ? std::string("\"\"") : std::string{ch};
            text += column < 2 ? "\"," : "\"\r\n";
        }
    }
    EXPECT_EQ(readLines(text), lines);
}

TEST(CSVParser, KeepsTheShapeOfCorruptedLines) {
    const std::string text =
        "Date,From,\"To, via\",Remarks\r\n2024-05-01,LSZH,LSGG,\"two \"\"touch\nand go\"\"\"\r\n,,,\r\n"
        "2024-05-02,LSGG,LSZH,\r\n2024-05-03,\"LSZH\",EDDF,none\r\n";
    std::mt19937 random(4);
    std::size_t lineCount = 0;
    for (int i = 0; i < 40'000; ++i) {
        const std::string corrupted = corrupt(text, random);
        const auto lines = readLines(corrupted);
        // Only a line break can end a line, so there cannot be more lines than breaks, however the
        // quotes are damaged.
        ASSERT_LE(lines.size(), std::ranges::count(corrupted, '\n'));
        for (const Line& line : lines) ASSERT_EQ(line.size(), lines.front().size()) << corrupted;
        lineCount += lines.size();
    }
    // An intact text gives four lines behind its header. More than one per text on average shows
    // that the checks above had lines to look at.
    EXPECT_GT(lineCount, 40'000u);
}
