/*
 * Feeds markup to a page and checks the elements, texts and error messages that come out of it.
 * Tests call show(), which sets the code, keeps what is printed to stderr in errors and returns
 * the texts shown; afterwards get() and its helpers look at single elements by id. Spaces are
 * shares of a page 800 pixels wide and 400 high. The last two tests are about getting through
 * extreme numbers and damaged code.
 */
#include "gui/markup/AMLParseCallback.h"

#include "gui/markup/PageWindow.h"
#include "gui/toolkit/ScrollBar.h"
#include "support/corruption.h"

using namespace irr;
using namespace gui;

using Texts = std::vector<std::string>;

class Markup : public PageWindow {
protected:
    Texts show(const std::string& code) {
        // Errors are printed, not returned, so stderr is caught just around setCode. Captures
        // can't be nested: one must be fetched before the next starts.
        testing::internal::CaptureStderr();
        page->setCode(code);
        errors = testing::internal::GetCapturedStderr();
        return textsIn(page);
    }

    IAggregatableGUIElement* get(const char* id) {
        IAggregatableGUIElement* element = page->getElementById(id);
        if (!element) throw std::runtime_error(std::string("No element ") + id);
        return element;
    }
    float spaceOf(const char* id) { return get(id)->getRecommendedSpace(); }
    core::dimension2di sizeOf(const char* id) { return get(id)->getAbsolutePosition().getSize(); }

    std::string errors;
};

TEST_F(Markup, ShowsTexts) {
    // Nothing here counts as an error. Line breaks in a text vanish, entities stay as written, and
    // a span is left out of the text around it. Open aggregates are closed at the end, but a text
    // appears only with its closing tag. What stands in a comment is skipped, tags included.
    const struct {
        const char* code;
        Texts texts;
    } cases[] = {
        {"<text>one\ntwo</text><text>a &lt; b</text>", {"onetwo", "a &lt; b"}},
        {"<text>A<span>B</span>C</text>", {"AC"}},
        {"none<span><text>inside</text></span><aggregate>none</aggregate>", {"inside"}},
        {"<aggregate><link><text>not closed</text>", {"not closed"}},
        {"<text>not closed", {}},
        {"<!-- <text>no</text> </text> --><text>Grüß Gott</text>", {"Grüß Gott"}},
        {"", {}},
    };
    for (const auto& [code, texts] : cases) {
        EXPECT_EQ(show(code), texts) << code;
        EXPECT_EQ(errors, "") << code;
    }
}

TEST_F(Markup, ShowsWhatIsWrongInPlaceOfThePage) {
    std::string deep;
    for (int i = 0; i < 100'000; ++i) deep += "<aggregate>";
    const struct {
        std::string code;
        const char* error;
    } cases[] = {
        {"<text>A</text>\n<empty/>", "Unknown opening tag: \nIn line: 2"},
        {"<text>A</text>\n\n<b>\n</b>", "Unknown opening tag: b\nIn line: 3"},
        {"<img src=\"blue.png\" />",
         "Image could not be loaded, please check the src attribute.\nIn line: 1"},
        {"<img />", "Image could not be loaded, please check the src attribute.\nIn line: 1"},
        {"<aggregate space=\"child\">",
         "Previous aggregation has same alignment as current aggregation.\nThis is not possible in "
         "combination with automatically using the children's size for the current aggregation size.\n"
         "In line: 1"},
        {"<text>A</text></text>", "Closing tag without an opening tag.\nIn line: 1"},
        {"<lang label=\"x\"><aggregate><lang></lang></aggregate>",
         "Unknown/invalid closing tag: aggregate\nIn line: 1"},
        {"<aggregate><lang label=\"x\"><link><lang></lang></link>",
         "Unknown/invalid closing tag: link\nIn line: 1"},
        {"<lang label=\"x\"><b><lang></lang></b>", "Unknown/invalid closing tag: b\nIn line: 1"},
        {deep, "Too many aggregations inside each other.\nIn line: 1"},
    };
    for (const auto& [code, error] : cases) {
        // An error replaces the whole page by a single text, so A is gone too. Its line breaks
        // become blanks there but stay in what is printed.
        EXPECT_EQ(show(code), Texts{replaceString(error, "\n", " ")});
        EXPECT_EQ(errors, "Error: " + std::string(error) + "\n");
    }
}

TEST_F(Markup, ChoosesTheLanguage) {
    // An unknown tag does no harm in a language that is skipped. The default is shown if no label
    // before it fitted, and a translation starts this choice anew: de gives ja and nein, it gives
    // yes and no. A lang without a label fits the empty language, not de or it.
    const std::string code =
        "<lang label=\"de\"><text>ja</text><set reply=\"ja\" /></lang>"
        "<lang label=\"fr\"><text>oui</text><unknown></unknown></lang>"
        "<defaultLang><text>yes</text></defaultLang>"
        "<translation><lang label=\"de\"><text>nein</text></lang>"
        "<defaultLang><text>no</text></defaultLang></translation>"
        "<lang><text>unlabelled</text></lang>";
    page->setLanguage("de");
    EXPECT_EQ(show(code), (Texts{"ja", "nein"}));
    page->setLanguage("it");
    EXPECT_EQ(textsIn(page), (Texts{"yes", "no"}));
    page->setLanguage("");
    EXPECT_EQ(textsIn(page), (Texts{"yes", "no", "unlabelled"}));
}

TEST_F(Markup, MakesARowAsHighAsItsElements) {
    show(
        "<aggregate align=\"horizontal\" space=\"child\" id=\"row\">"
        "<img src=\"/red.png\" space=\"0.25\" id=\"picture\" /></aggregate>"
        "<empty space=\"0.75\" />");
    // A quarter of 800 makes the picture 200 wide and, at two to one, 100 high; that is 0.25 of
    // the page's 400 and becomes the height of the row.
    EXPECT_NEAR(spaceOf("row"), 0.25, 0.005);
    EXPECT_NEAR(sizeOf("picture").Width, 200, 2);
    EXPECT_NEAR(sizeOf("picture").Height, 100, 2);

    show(
        "<aggregate><aggregate align=\"horizontal\" space=\"child\" scrollable=\"no\"><empty space=\"0.5\" />"
        "<aggregate space=\"0.5\" scrollable=\"no\"><text id=\"first\">Several words on several lines, "
        "not one of which may lose the tails of its letters.</text><text id=\"second\" scale=\"2\">y</text>"
        "</aggregate></aggregate></aggregate>");
    const IGUIFont& font = *skin->getFont();
    // The element's own text already has its line breaks, so its dimension covers all lines.
    const core::dimension2du first = font.getDimension(get("first")->getText());
    EXPECT_GT(first.Height, font.getDimension(L"y").Height);
    EXPECT_GE(sizeOf("first").Width, s32(first.Width));
    EXPECT_NEAR(sizeOf("first").Height, first.Height, 1);
    EXPECT_NEAR(sizeOf("second").Height, 2 * font.getDimension(L"y").Height, 2);
}

TEST_F(Markup, GivesTextsTheRoomThatTheyNeed) {
    const std::string text = "A text that is rather long and would take several lines of a narrow column.";
    const auto textElement = [&text](const char* id, const char* space) {
        return "<text id=\"" + std::string(id) + "\" space=\"" + space + "\">" + text + "</text>";
    };
    show("<aggregate align=\"horizontal\">" + textElement("line", "auto") + textElement("column", "0.2") +
         "</aggregate>");
    const core::dimension2du line = skin->getFont()->getDimension(convertUtf8ToWString(text).c_str());
    // In a row, auto measures the width, here of the whole text in one line as a share of 800. In
    // a column, further down, it measures the height as a share of 400.
    EXPECT_NEAR(spaceOf("line"), line.Width / 800.0, 0.005);
    EXPECT_EQ(std::wstring(get("line")->getText()).find(L'\n'), std::wstring::npos);
    EXPECT_EQ(spaceOf("column"), 0.2f);
    EXPECT_LE(skin->getFont()->getDimension(get("column")->getText()).Width, 160u);

    show("<aggregate>" + textElement("row", "auto") + "</aggregate>");
    EXPECT_NEAR(spaceOf("row"), line.Height / 400.0, 0.005);
}

TEST_F(Markup, ReadsTheAttributesOfElements) {
    show(
        "<aggregate id=\"a\" space=\"0.5\" aspectRatio=\"2\" scrollable=\"true\"><empty space=\"3\" "
        "/></aggregate>"
        "<link id=\"l\" scrollable=\"true\" aspectRatio=\"auto\"><empty space=\"3\" /></link>"
        "<scrollbar id=\"s\" /><empty id=\"e\" space=\"-1\" aspectRatio=\"0\" />");
    EXPECT_EQ(spaceOf("a"), 0.5f);
    EXPECT_TRUE(get("a")->mustMaintainAspectRatio());
    EXPECT_EQ(get("a")->getAspectRatio(), 2);
    EXPECT_GT(dynamic_cast<AggregateGUIElement*>(get("a"))->getScrollStepSize(), 0);
    EXPECT_TRUE(get("l")->mustMaintainAspectRatio());
    // The link doesn't scroll, although scrollable is set and its content is three times too high.
    EXPECT_EQ(dynamic_cast<AggregateGUIElement*>(get("l"))->getScrollStepSize(), 0);
    EXPECT_EQ(spaceOf("s"), 0.1f);
    EXPECT_FALSE(get("s")->mustMaintainAspectRatio());
    EXPECT_EQ(spaceOf("e"), 0);
}

TEST_F(Markup, TintsPicturesAndTexts) {
    show(
        "<img src=\"red.png\" id=\"picture\" color=\"128,255,255\" />"
        "<text id=\"text\" color=\"0,255,0\" scale=\"5\">MMMM</text>");
    frame();
    const core::position2di middle = get("picture")->getAbsolutePosition().getCenter();
    // The tint multiplies each channel: red 255 × 128 / 255 gives 128, and green and blue stay 0.
    EXPECT_TRUE(isNear(window.pixel(middle.X, middle.Y), {255, 128, 0, 0}));
    const core::position2di text = get("text")->getAbsolutePosition().UpperLeftCorner;
    int greenPixels = 0;
    for (s32 x = 0; x < 100; ++x)
        greenPixels += bool(isNear(window.pixel(text.X + x, text.Y + 50), {255, 0, 255, 0}));
    EXPECT_GT(greenPixels, 10);
}

TEST_F(Markup, LinksScrollBarsByName) {
    const char* column = "<aggregate scrollId=\"x\" id=\"column\"><empty space=\"3\" /></aggregate>";
    // The bar comes before the column it belongs to, so its partner turns up only later in the
    // code. A bar whose name nobody shares does no harm.
    show("<scrollbar scrollId=\"x\" id=\"bar\" />" + std::string(column) + "<scrollbar scrollId=\"y\" />");
    auto* bar = dynamic_cast<ScrollBar*>(get("bar"));
    auto* content = dynamic_cast<AggregateGUIElement*>(get("column"));
    bar->setPos(0.5f, true);
    EXPECT_NEAR(content->getScrollPosition(), 0.5, 0.01);
    content->setScrollPosition(1, true);
    EXPECT_EQ(bar->getPos(), 1);
}

TEST_F(Markup, FindsTheFirstElementOfAnId) {
    show("<text id=\"x\">one</text><text id=\"x\">two</text>");
    EXPECT_STREQ(get("x")->getText(), L"one");
    EXPECT_EQ(errors, "Error: Duplicate id: x\n");
    EXPECT_FALSE(page->getElementById("y"));
}

TEST_F(Markup, CallsFunctionsOfTheProgram) {
    std::vector<std::string> calls;
    const auto addFunction = [&](const std::string& name, bool answer) {
        // The name and the answer are copied because the function is kept after addFunction has
        // returned; calls is referred to and must live as long as the function may be called.
        page->addFunction(name, [=, &calls](AMLGUIElement* caller, const XMLTag& tag) {
            calls.push_back(name + " " + tag.name + " " + caller->getVariable("plane"));
            return answer;
        });
    };
    addFunction("always", true);
    addFunction("never", false);
    EXPECT_EQ(page->getVariable("plane"), "");
    // An element switched off by enable-if is skipped with all it contains: the inner set doesn't
    // change plane, the unknown oops is no error and the inner execute isn't called. A missing
    // function prints an error but leaves its text visible, and the false that execute gets
    // doesn't stop the page.
    EXPECT_EQ(show("<set plane=\"D-1234\" /><execute function=\"never\" /><text enable-if=\"always\">A</text>"
                   "<aggregate enable-if=\"never\"><lang label=\"x\"><set plane=\"none\" /><oops/></lang>"
                   "<execute function=\"always\" /></aggregate><text enable-if=\"missing\">B</text>"),
              (Texts{"A", "B"}));
    EXPECT_EQ(calls, (std::vector<std::string>{"never execute D-1234", "always text D-1234",
                                               "never aggregate D-1234"}));
    EXPECT_EQ(errors, "Error: Function missing not found.\n");
    show("");
    EXPECT_EQ(page->getVariable("plane"), "D-1234") << "outlives the page";
}

TEST_F(Markup, SurvivesAnyNumber) {
    // N is replaced wherever it occurs, in the attribute under test as in the fixed ones, so no
    // other capital N may be in the code.
    for (const char* strip :
         {"align=\"horizontal\"", "scrollable=\"no\"", "space=\"N\"", "aspectRatio=\"N\""})
        for (const char* number : {"0", "-1e38", "1e38", "1e-38", "-0.9999999"}) {
            const std::string code =
                std::string("<aggregate ") + strip +
                "><text space=\"N\">a b</text><text scale=\"N\" italic=\"N\">a b</text>"
                "<empty space=\"N\" aspectRatio=\"N\" /><img src=\"red.png\" space=\"N\" />"
                "<link align=\"horizontal\" space=\"N\"><text>a b</text></link></aggregate>"
                "<empty />";
            EXPECT_EQ(show(replaceString(code, "N", number)).size(), 3);
            frame();
        }
}

TEST_F(Markup, SurvivesCorruptedPages) {
    const std::string code =
        "<aggregate align=\"horizontal\" scrollable=\"no\"><aggregate space=\"0.9\" scrollId=\"s\" "
        "id=\"a\">\n"
        "<lang label=\"de\"><text scale=\"1.6\" color=\"1,2,3\" italic=\"0.2\">Willkommen</text></lang>\n"
        "<defaultLang><text hcenter=\"yes\" vcenter=\"yes\">Welcome to several words</text></defaultLang>\n"
        "<aggregate align=\"horizontal\" space=\"child\"><img src=\"red.png\" space=\"0.1\" "
        "color=\"9,9,9,9\" />"
        "<empty space=\"0.03\" aspectRatio=\"2\" /><text space=\"0.5\">Tap "
        "<span>here</span></text></aggregate>\n"
        "<link href=\"b.aml\" action=\"x\" enable-if=\"f\"><text>Next</text></link></aggregate>\n"
        "<translation><set a=\"b\" /><execute function=\"f\" /></translation>\n"
        "<scrollbar space=\"0.06\" scrollId=\"s\" /></aggregate>\n";
    // A fixed seed makes each run the same. Damage, answers of f and taps draw from the one
    // generator, so a change to any of them alters all that follows.
    std::mt19937 random(4);
    page->addFunction("f", [&random](AMLGUIElement*, const XMLTag&) { return random() % 4 > 0; });
    constexpr int pages = 2500;
    int good = 0;
    testing::internal::CaptureStdout();
    testing::internal::CaptureStderr();
    for (int i = 0; i < pages; ++i) {
        page->setCode(corrupt(code, random));
        if (i % 16 == 0) frame();
        if (i % 16 == 1) tap({s32(random() % 800), s32(random() % 400)});
        good += page->getElementById("a") != nullptr;
    }
    testing::internal::GetCapturedStdout();
    testing::internal::GetCapturedStderr();
    // Keeps the damage neither too strong nor too weak: more than 250 of the 2500 pages must still
    // have the column, but not all of them.
    EXPECT_GT(good, pages / 10);
    EXPECT_LT(good, pages);
}
