/*
 * Covers a parser for tables in which commas end tokens, semicolons end lines and a backslash
 * takes away the meaning of the next character. The parser is built for a fixed number of columns,
 * and the lines it returns have exactly that many tokens: short ones are padded and surplus tokens
 * are reported and dropped. Besides text in memory it reads UTF-8 files.
 */
#include "foundation/text/UnicodeCfgParser.h"

#include <gtest/gtest.h>

#include <memory>
#include <random>

#include "foundation/irrlicht.h"
#include "support/TemporaryFolder.h"

namespace {

using Lines = std::vector<UnicodeCfgParser::Line>;

Lines parse(std::wstring_view text) {
    UnicodeCfgParser parser(2);
    parser.parse(text);
    return parser.getResult();
}

}  // namespace

TEST(UnicodeCfgParser, ReadsTables) {
    // Blanks and line breaks are skipped before a token but kept behind it. A token counts once
    // its comma or semicolon has come: c,d at the end gives c and an empty token, and a lone c
    // gives no line. A byte order mark in memory stays part of the first token.
    const std::pair<std::wstring_view, Lines> cases[] = {
        {L"a,b;c,d;", {{L"a", L"b"}, {L"c", L"d"}}},
        {L"a, b ;\r\n\tc,d;\n", {{L"a", L"b "}, {L"c", L"d"}}},
        {L"a;", {{L"a", L""}}},
        {L"a,b;c,d", {{L"a", L"b"}, {L"c", L""}}},
        {L"a,b;c", {{L"a", L"b"}}},
        {L"", {}},
        {L" \n\t", {}},
        {L"a,b;;", {{L"a", L"b"}, {L"", L""}}},
        {L";a;", {{L"", L""}, {L"a", L""}}},
        {L"\\ a\\,b\\;c,\\\\ \\n\\\n;", {{L" a,b;c", L"\\ \n\n"}}},
        {L"\uFEFFa,\u00E9;", {{L"\uFEFFa", L"\u00E9"}}},
    };
    for (const auto& [text, lines] : cases) EXPECT_EQ(parse(text), lines) << testing::PrintToString(text);
}

TEST(UnicodeCfgParser, ReportsSurplusTokens) {
    testing::internal::CaptureStderr();
    EXPECT_EQ(parse(L"\u00E9,b,c,d;e,f;"), (Lines{{L"\u00E9", L"b"}, {L"e", L"f"}}));
    // Each surplus token is reported with the line as stored so far, so c and d cause the same
    // message twice.
    const std::string line = "Parser Error: Too many tokens in line: é,b\n";
    EXPECT_EQ(testing::internal::GetCapturedStderr(), line + line);
}

TEST(UnicodeCfgParser, ReadsFiles) {
    const TemporaryFolder folder;
    // The literal is split because a hex escape would take the e of en as another digit.
    writeBytes(folder.path("a.cfg"),
               "\xEF\xBB\xBF"
               "en,Espa\xC3\xB1ol;\nde,Z\xFCrich;");
    writeBytes(folder.path("empty.cfg"), "");
    const std::unique_ptr<irr::IrrlichtDevice, void (*)(irr::IrrlichtDevice*)> device(
        irr::createDevice(irr::video::EDT_NULL), [](irr::IrrlichtDevice* closed) { closed->drop(); });
    irr::io::IFileSystem* files = device->getFileSystem();

    UnicodeCfgParser parser(2);
    EXPECT_TRUE(parser.parseFromUTF8File(files, folder.path("a.cfg")));
    // The byte order mark is skipped, and the lone byte FC, which is not valid UTF-8, turns into a
    // question mark.
    const Lines lines{{L"en", L"Espa\u00F1ol"}, {L"de", L"Z?rich"}};
    EXPECT_EQ(parser.getResult(), lines);
    EXPECT_FALSE(parser.parseFromUTF8File(files, folder.path("missing.cfg")));
    EXPECT_FALSE(parser.parseFromUTF8File(files, folder.path()));
    // A failed read leaves the former result in place, while an empty file counts as read and
    // clears it.
    EXPECT_EQ(parser.getResult(), lines);
    EXPECT_TRUE(parser.parseFromUTF8File(files, folder.path("empty.cfg")));
    EXPECT_TRUE(parser.getResult().empty());
}

TEST(UnicodeCfgParser, ReadsEveryTokenThatIsEscaped) {
    std::mt19937 random(1);
    for (int i = 0; i < 2000; ++i) {
        Lines lines(random() % 5, UnicodeCfgParser::Line(2));
        std::wstring text;
        for (auto& line : lines) {
            for (auto& token : line) {
                for (int length = random() % 8; length > 0; --length) {
                    const wchar_t c = L" \t\r\n,;\\nab\u00E9"[random() % 11];
                    token += c;
                    // Any character may be escaped as itself except n, since \n means a line
                    // break. Left bare, n stands for itself.
                    if (c != L'n') text += L'\\';
                    text += c;
                }
                // Comparing addresses finds the last token of the line, which needs a semicolon in
                // place of a comma.
                text += &token == &line.back() ? L';' : L',';
            }
        }
        ASSERT_EQ(parse(text), lines) << testing::PrintToString(text);
    }
}

TEST(UnicodeCfgParser, KeepsItsShapeForDamagedTexts) {
    std::wstring text;
    for (int i = 0; i < 20; ++i) text += L"Aircraft::NAME,It is \\, %s\\; \\n" + std::to_wstring(i) + L";\n";

    testing::internal::CaptureStderr();  // full of messages about surplus tokens
    std::mt19937 random(1);
    for (int i = 0; i < 10000; ++i) {
        std::wstring damaged = text;
        // Eight errors remove at most 152 characters, far fewer than the text has, so its size
        // never becomes 0.
        for (int errors = 1 + random() % 8; errors > 0; --errors) {
            const std::size_t at = random() % damaged.size();
            if (random() % 2)
                damaged[at] = L",;\\ n\n\0\x10FFFF"[random() % 8];
            else
                damaged.erase(at, random() % 20);
        }
        for (const auto& line : parse(damaged)) ASSERT_EQ(line.size(), 2u) << testing::PrintToString(damaged);
    }
    // Ends the capture and throws the messages away.
    testing::internal::GetCapturedStderr();
}
