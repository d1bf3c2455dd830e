/*
 * Feeds XML to the parser one character at a time and checks what its callbacks see. CallLog turns
 * the callbacks into one string that a table of cases can compare, while NestingCheck keeps its
 * own stack of open elements and holds it against the parser's. Both read the current element
 * through getCurrentDOM() during the callback. Further tests bring wrong closing tags, great depth
 * and randomly corrupted text.
 */
#include "foundation/text/XMLParser.h"

#include <gtest/gtest.h>

#include <algorithm>
#include <string>
#include <vector>

#include "support/corruption.h"

/// Notes the calls like this: +a{x=1} -a(text)
class CallLog : public IParsingCallback {
public:
    void OnOpenTag(XMLParser* parser) override {
        const XMLTag& tag = *parser->getCurrentDOM();
        calls += "+" + tag.name;
        for (const auto& [name, value] : tag.attributes) calls += "{" + name + "=" + value + "}";
        calls += " ";
    }

    void OnCloseTag(XMLParser* parser) override {
        const XMLTag& tag = *parser->getCurrentDOM();
        calls += "-" + tag.name + "(" + tag.text + ") ";
    }

    std::string calls;
};

static std::string callsFor(std::string_view text) {
    CallLog log;
    XMLParser parser(&log);
    for (const char ch : text) parser.parse(ch);
    return log.calls;
}

TEST(XMLParser, ReportsElements) {
    // An element's text leaves out that of its children and all line breaks: in the fourth case
    // "a" gets "1" and "4", while "2" and "3" go to "b". A repeated attribute keeps its last
    // value, and entities stay undecoded.
    const struct {
        const char* text;
        const char* calls;
    } cases[] = {
        {R"(<a y="2" x = '1' "1">hi</a>)", "+a{x=1}{y=2} -a(hi) "},
        {R"(<a x="1" x="2" />)", "+a{x=2} -a() "},
        {"<br/><br />< br / >", "+br -br() +br -br() +br -br() "},
        {"out<a>1<b>2\r\n3</b>4\n</a>out", "+a +b -b(23) -a(14) "},
        {"<?xml version=\"1.0\"?><a>1<!-- <b>no</b> -->2</a>", "+a -a(12) "},
        {"<!-- ends here -><a></a>", "+a -a() "},
        {"<a>1<![CDATA[<b>]]>2</a>", "+a -a(12) "},
        {"<!a><!-b>", "+!a +!-b "},
        {"<a>&lt;</a>", "+a -a(&lt;) "},
        {"</a></b><c></ c\n>", "+c -c() "},
        {"<a \rx=\"1\">", "+a{\rx=1} "},
    };
    for (const auto& [text, calls] : cases) EXPECT_EQ(callsFor(text), calls) << text;
}

TEST(XMLParser, WarnsOfAClosingTagWithAnotherName) {
    CallLog log;
    XMLParser parser(&log);
    testing::internal::CaptureStdout();
    for (const char ch : std::string("<a>\n<b>1</a>")) parser.parse(ch);
    EXPECT_EQ(testing::internal::GetCapturedStdout(),
              "WARNING: Closing tag </a> closes <b> line: 2\n  See inheritance: b->a\n");
    EXPECT_EQ(log.calls, "+a +b -b(1) ");
    ASSERT_TRUE(parser.getCurrentDOM());
    // The wrong closing tag closed only the innermost element, "b", so "a" is still open.
    EXPECT_EQ(parser.getCurrentDOM()->name, "a");

    parser.domBack();
    EXPECT_FALSE(parser.getCurrentDOM());
    testing::internal::CaptureStdout();
    // With no element left, a further step back only prints a message.
    parser.domBack();
    EXPECT_EQ(testing::internal::GetCapturedStdout(), "domBack without dom\n");
}

TEST(XMLParser, SurvivesADeepDocumentWithWrongClosingTags) {
    CallLog log;
    XMLParser parser(&log);
    const auto repeat = [&parser](int count, std::string_view text) {
        for (int i = 0; i < count; ++i) {
            for (const char ch : text) parser.parse(ch);
        }
    };
    testing::internal::CaptureStdout();
    repeat(10'000, "<a>");
    repeat(1'000, "</b>");
    const std::string output = testing::internal::GetCapturedStdout();
    // Each warning takes two lines, as the test above shows, so 200 line ends mean 100 warnings
    // for 1,000 wrong closing tags: the output is capped.
    EXPECT_EQ(std::ranges::count(output, '\n'), 2 * 100);
    // Nothing closes these, so the parser is destroyed with more than 200,000 elements nested in
    // each other.
    repeat(200'000, "<a>");
}

/// Fails when elements are not opened and closed one inside the other.
class NestingCheck : public IParsingCallback {
public:
    void OnOpenTag(XMLParser* parser) override {
        const XMLTag* const tag = parser->getCurrentDOM();
        ASSERT_TRUE(tag);
        EXPECT_EQ(tag->parent, open.empty() ? nullptr : open.back());
        EXPECT_EQ(tag->text, "");
        open.push_back(tag);
    }

    void OnCloseTag(XMLParser* parser) override {
        ASSERT_FALSE(open.empty());
        // The closing element must still be the current one during the callback; the parser may
        // step back to the parent only afterwards.
        EXPECT_EQ(parser->getCurrentDOM(), open.back());
        EXPECT_EQ(open.back()->text.find_first_of("\r\n"), std::string::npos);
        open.pop_back();
        ++closed;
    }

    std::vector<const XMLTag*> open;
    std::size_t closed = 0;
};

TEST(XMLParser, NestsElementsOfCorruptedText) {
    const std::string text =
        "<?xml version=\"1.0\"?>\n<response><!-- two reports --><data count=\"2\" ok = \"yes\">\r\n"
        "<METAR><raw_text>LSZH 121250Z &lt;36010KT</raw_text><note/></METAR><![CDATA[<x>]]>"
        "<METAR kind=\"a\"><raw_text>LSGG\n121250Z</raw_text></METAR></data><a href=\"b\" />end</response>\n";
    std::mt19937 random(2);
    std::size_t closed = 0;
    // Corrupted tags cause warnings, which are captured to keep them out of the test output.
    testing::internal::CaptureStdout();
    for (int i = 0; i < 20'000; ++i) {
        NestingCheck check;
        XMLParser parser(&check);
        for (const char ch : corrupt(text, random)) parser.parse(ch);
        closed += check.closed;
        // Elements that the text left open must match too, down to the innermost.
        ASSERT_EQ(parser.getCurrentDOM(), check.open.empty() ? nullptr : check.open.back());
    }
    testing::internal::GetCapturedStdout();
    // Guards against a test that checks nothing: on average more than five elements must close in
    // each of the 20,000 rounds.
    EXPECT_GT(closed, 100'000u);
}
