/*
 * Tests the parser below the INI file in two ways: byte by byte through doStep and in pieces
 * through readLine. Both report a finished key line by returning true, after which section, key
 * and value can be asked for, still escaped. The escape functions are tested separately.
 */
#include "foundation/text/IniParser.h"

#include <gtest/gtest.h>

#include <random>

namespace {

/// Each key line as "section|key|value;", escaped as in the text.
std::string readBytewise(std::string_view text) {
    IniParser parser;
    std::string lines;
    for (char byte : text) {
        if (parser.doStep(byte))
            lines += parser.getSection() + "|" + parser.getKey() + "|" + parser.getValue() + ";";
    }
    return lines;
}

}  // namespace

TEST(IniParser, ReadsLines) {
    // Blanks around the key and before the value go, but those behind the value stay. A line
    // without = runs on into the next one, so foo becomes part of the key. The rest of a line
    // behind ] is skipped, carriage returns are dropped, and an unfinished last line is not
    // reported.
    const std::pair<std::string_view, std::string_view> cases[] = {
        {"key=value\n", "|key|value;"},
        {" \t key \t = \t value \t\n", "|key|value \t;"},
        {"a=\nb =  \nc", "|a|;|b|;"},
        {"# a = 1\n  ; b = 2\nc = 3 # d\n", "|c|3 # d;"},
        {"[ S ] x = 1\na=1\n[]\nb=2\n", " S |a|1;|b|2;"},
        {"a = 1\r\n\r\n[S]\r\nb = x\ry\r\n", "|a|1;S|b|xy;"},
        {"foo\nbar = 1\n", "|foo\nbar|1;"},
        {"[S\nT]\na = 1\n", "S\nT|a|1;"},
        {"=a = b = c\n", "|=a|b = c;"},
        {"a\\  = 1\n", "|a\\ |1;"},    // an escaped blank belongs to the key
        {"a\\\\ = 1\n", "|a\\\\|1;"},  // here the backslash is escaped, not the blank
        {"\\ \\  \t = 1\n", "|\\ \\ |1;"},
    };
    for (const auto& [text, lines] : cases) EXPECT_EQ(readBytewise(text), lines) << text;
}

TEST(IniParser, ReadsAlikeWhereverTheTextIsCut) {
    std::mt19937 random(1);
    constexpr std::string_view alphabet = " \t\r\n#;[]=\\ab";
    for (int i = 0; i < 20000; ++i) {
        std::string text(random() % 40, '\0');
        for (char& c : text) c = alphabet[random() % alphabet.size()];

        IniParser parser;
        std::string lines;
        for (std::string_view rest = text; !rest.empty();) {
            std::string_view piece = rest.substr(0, 1 + random() % 20);
            rest.remove_prefix(piece.size());
            // A call takes what it reads off the front of the piece, and false means that the
            // piece is used up. A line begun in one piece continues in the next, so the parser has
            // to outlive the loop.
            while (parser.readLine(piece))
                lines += parser.getSection() + "|" + parser.getKey() + "|" + parser.getValue() + ";";
        }
        ASSERT_EQ(lines, readBytewise(text)) << text;
    }
}

TEST(IniParser, EscapesWhatTheFormatUses) {
    const std::string plain = "\t\n\r #;[\\]=é\x01";
    // Brackets and the equals sign get digits, \0, \1 and \2, so that the escaped text no longer
    // contains them.
    const std::string escaped = "\\t\\n\\r\\ \\#\\;\\0\\\\\\1\\2é\x01";
    EXPECT_EQ(escapeIniStrings(plain), escaped);
    EXPECT_EQ(unescapeIniStrings(escaped), plain);
    // One unknown escape leaves the whole text as it stands: because of \d, the \n in C:\data\new
    // does not become a line break.
    for (const char* broken : {"C:\\data\\new", "a\\ b\\", "\\=", "\\3"})
        EXPECT_EQ(unescapeIniStrings(broken), broken);
}
