/*
 * Parses page texts into a tree of elements and compares the tree's printed form, one element a
 * line with a dash for each level. A page is taken whole or not at all: an error anywhere leaves
 * the document empty, which prints as nothing. Further tests cover deep nesting, foreign text
 * wrapped by makeHTIText, and pages with random damage.
 */
#include "gui/hypertext/hti.h"

#include <sstream>

#include "gui/hypertext/Document.h"
#include "support/TestWindow.h"
#include "support/corruption.h"

namespace {

class ParsedPages : public testing::Test {
protected:
    /// The page's elements, one a line.
    std::string parse(std::string_view text) {
        document.setHTI(text);
        std::ostringstream elements;
        document.print(elements);
        return elements.str();
    }

    // The document is built with the window's device, so the window has to be declared first; it
    // is then also destroyed last.
    TestWindow window;
    Document document{window.device};
};

const char* const wholePage = R"(# The manual's second page
\R
  \H \T"Moving map"\n \n
\ \T"Tap the map,
then tap \"Go\"."\n
\ \F gear.png \ 0.1 \ 0.05 \n
\ \L Map2D.hti \ \T"Next"\n \n
\ \C \T"left"\n \ \S 1 \ 0 \ 135 \ 255 \ 0 \ \T"right"\n \n \n
\n
)";

}  // namespace

TEST_F(ParsedPages, HoldElementsOfEachKind) {
    EXPECT_EQ(parse(wholePage), R"(Divide: Row?:1
-HEAD:
--TEXT: Moving map
-TEXT: Tap the map,
then tap "Go".
-Figure: ./gear.png hspace:0.100000 vspace:0.050000
-Link: Map2D.hti
--TEXT: Next
-Divide: Row?:0
--TEXT: left
--Style: 
---TEXT: right
)");
}

TEST_F(ParsedPages, AreReadCharacterByCharacter) {
    // In a text a backslash takes the next character as it is, while between commands it separates
    // fields, so two in a row are a separator and the start of a command. Blanks count only within
    // quotation marks. A comment needs its # at the start of a line and disappears with its line
    // feed, even within a quoted text. Fields that aren't numbers are read as 0.
    const struct {
        const char *page, *elements;
    } cases[] = {
        {R"(\T"two words"\n)", "TEXT: two words\n"},
        {R"(\Ttwo words\n)", "TEXT: twowords\n"},
        {R"(\Ta\\b\c\"d\n)", "TEXT: a\\bc\"d\n"},
        {R"(\T\"word\"\n)", "TEXT: word\n"},
        {R"(\T\"\n)", "TEXT: \"\n"},
        {"\\T\"one # two\n# comment\nthree\"\\n", "TEXT: one # two\nthree\n"},
        {"#\n#\\Ta\\n\n\\Tb\\n", "TEXT: b\n"},
        {R"(\T"root"\n\T"ignored"\n)", "TEXT: root\n"},
        {R"(\R\T"a b"\n\\T"c"\n\n)", "Divide: Row?:1\n-TEXT: a b\n-TEXT: c\n"},
        {R"(\S0\0\0\0\1\\T"n/A"\n\n)", "Style: \n-TEXT: n/A\n"},
        {R"(\F\x\\n)", "Figure: ./ hspace:0.000000 vspace:0.000000\n"},
    };
    for (const auto& [page, elements] : cases) EXPECT_EQ(parse(page), elements) << page;
}

TEST_F(ParsedPages, AreEmptyWhenAnythingInThemIsWrong) {
    for (const char* page : {
             "",
             " \n\t# only a comment",
             R"(text)",
             R"(\)",
             R"(\X\n)",
             R"(\T"no end")",
             R"(\T"no end"\)",
             R"(\R\n)",
             R"(\R\T"a"\n\T"no separator"\n\n)",
             R"(\R\T"a"\n\\X\n\n)",
             R"(\H\T"a"\n\\T"second child"\n\n)",
             R"(\Lno child\n)",
             R"(\Fa.png\0.1\n)",
             R"(\S0\0\0\0\\T"a field too few"\n\n)",
         })
        EXPECT_EQ(parse(page), "") << page;
}

TEST_F(ParsedPages, OfCommandsWithoutEndDoNotUseUpTheStack) {
    std::string page;
    for (int i = 0; i < 1'000'000; ++i) page += "\\H";
    EXPECT_EQ(parse(page), "");
    // Keeps 200 commands of two characters each and gives each its end below. Whatever limit stops
    // the million must still let this depth through.
    page.resize(400);
    page += "\\Tdeep\\n";
    for (int i = 0; i < 200; ++i) page += "\\n";
    EXPECT_TRUE(parse(page).ends_with("-TEXT: deep\n"));
}

TEST_F(ParsedPages, ShowTextsOfAnyOrigin) {
    // Quotation marks turn into apostrophes and backslashes into slashes, and a # at the start of
    // a line gets a blank before it. Nothing in the text can then end it, start a command or pass
    // for a comment.
    EXPECT_EQ(parse(makeHTIText("RWY \"27\"\\n\\F/etc/passwd\\0\\0\\n\n#1 closed\\")),
              "TEXT: RWY '27'/n/F/etc/passwd/0/0/n\n #1 closed/\n");
    std::mt19937 random(1);
    for (int i = 0; i < 20'000; ++i) {
        std::string text;
        for (std::size_t length = random() % 8; length > 0; --length) text += "\\\"\n#Tn a"[random() % 8];
        // The text stands between the start of a row and a second text. If any of its characters
        // acted as markup, the row or its last child would no longer come out as expected.
        const std::string page = "\\R" + makeHTIText(text) + "\\" + makeHTIText("end") + "\\n";
        const std::string elements = parse(page);
        ASSERT_TRUE(elements.starts_with("Divide: Row?:1\n-TEXT: ")) << page;
        ASSERT_TRUE(elements.ends_with("\n-TEXT: end\n")) << page;
    }
}

TEST_F(ParsedPages, MayBeDamaged) {
    window.device.getLogger()->setLogLevel(irr::ELL_NONE);  // of pictures that don't exist
    std::mt19937 random(2);
    int whole = 0;
    for (int round = 0; round < 1000; ++round) whole += !parse(corrupt(wholePage, random)).empty();
    // Without this check, a parser that turns down each damaged page would pass as well.
    EXPECT_GT(whole, 100) << "most damages lie in texts";
    window.device.getLogger()->setLogLevel(irr::ELL_INFORMATION);
}

TEST(StripQuotationMarks, KeepsASingleOne) {
    // Takes one mark from each end, whether or not the other end has one. A mark that is the whole
    // text stays.
    for (const auto& [text, stripped] : std::vector<std::pair<std::string, std::string>>{
             {"", ""}, {"\"", "\""}, {"\"\"", ""}, {"\"a\"", "a"}, {"a\"", "a"}, {"\"a\"b", "a\"b"}})
        EXPECT_EQ(StripQuotationMarks(text), stripped) << text;
}
