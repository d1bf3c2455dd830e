/*
 * Checks how elements parsed from hypertext pages are laid out, drawn and turned into HTML.
 * Elements keeps the document, font and style that the layout calls share and measures texts with
 * the same font, so expected text sizes are computed instead of written down. Divisions are tested
 * with probes in place of parsed children, which log the widths and origins they are given. The
 * last test looks at Style alone, without a window.
 */
#include <sstream>

#include "graphics/fonts/FontScope.h"
#include "gui/ToolkitWindow.h"
#include "gui/hypertext/DivideElement.h"
#include "gui/hypertext/Document.h"
#include "gui/hypertext/hti.h"

using namespace irr;
using core::recti;

namespace {

class Elements : public ToolkitWindow {
protected:
    std::unique_ptr<IDocElement> parse(const std::string& page) { return parseHTI(page, document); }

    /// The place that the page's element takes.
    recti layOut(const std::string& page, s32 width) {
        return parse(page)->calcRelativeViewPort(style, width);
    }

    core::dimension2di measure(const wchar_t* text, f32 factor = 1) {
        const FontScope scaled(*font, style.size * factor);
        return core::dimension2di(font->getDimension(text));
    }

    // Has to be declared before style, whose initialiser reads it.
    FlexibleFont* const font = static_cast<FlexibleFont*>(skin->getFont());
    Document document{window.device};
    Style style{font};
};

/// Tells what it is asked.
struct Probe final : IDocElement {
    struct Log {
        std::vector<s32> widths;
        std::vector<core::position2di> origins;
    };
    explicit Probe(Log& log) : log(log) {}

    recti calcRelativeViewPort(const Style&, s32 width) override {
        log.widths.push_back(width);
        return {0, 0, width, 20};
    }
    void render(core::position2di origin, const PageView&) const override { log.origins.push_back(origin); }
    std::string toHTML() const override { return {}; }
    void print(std::ostream&, int) const override {}

    // Belongs to the test, since the probes themselves are handed over to the division. The log
    // must outlive them.
    Log& log;
};

}  // namespace

TEST_F(Elements, TextsAreWrappedAtBlanks) {
    const s32 line = measure(L"a").Height;
    const s32 twoLines = measure(L"a\nb").Height;
    const s32 width = measure(L"Frankfurt Tower").Width;
    EXPECT_EQ(layOut(R"(\T"Frankfurt Tower"\n)", width), recti(0, 0, width, line));
    EXPECT_EQ(layOut(R"(\T"Frankfurt Tower"\n)", width - 1),
              recti(0, 0, measure(L"Frankfurt").Width, twoLines));
    EXPECT_EQ(layOut(R"(\T"Frankfurt Tower"\n)", 10), recti(0, 0, 10, twoLines)) << "words stay whole";
    // Not a raw string, so the page holds a real line break. The column has room for a b but not
    // for Frankfurt, and still neither line may be broken further.
    EXPECT_EQ(layOut("\\T\"a b\nFrankfurt\"\\n", measure(L"a b").Width).getHeight(), twoLines)
        << "a long word leaves the line above alone";
    EXPECT_EQ(layOut(R"(\T"Frankfurt Tower"\n)", 0).getHeight(), twoLines);
}

TEST_F(Elements, TextsTakeTheirStyle) {
    const core::dimension2di text = measure(L"Tower");
    // Halves screen and text separately: a text 51 wide in 400 starts at 200 - 25 = 175, where
    // halving the difference would give 174.
    const auto centered = [](s32 width, core::dimension2di size) {
        const s32 left = width / 2 - size.Width / 2;
        return recti(left, 0, left + size.Width, size.Height);
    };
    EXPECT_EQ(layOut(R"(\S0\0\0\0\1\\TTower\n\n)", 400), centered(400, text));
    EXPECT_EQ(layOut(R"(\H\TTower\n\n)", 400), centered(400, measure(L"Tower", 1.3f)));
    // The steps of nested styles add up: 2 and -1 leave 1, for which the font is expected at 1.1
    // times its size.
    EXPECT_EQ(layOut(R"(\S2\0\0\0\0\\S-1\0\0\0\0\\TTower\n\n\n)", 400),
              recti({0, 0}, measure(L"Tower", 1.1f)));
    style.framed = true;
    EXPECT_EQ(layOut(R"(\TTower\n)", 400), recti(0, 0, text.Width + 6, text.Height + 6));
    // Without a font there is nothing to measure, so the element keeps the width offered and has
    // no height.
    style.font = nullptr;
    EXPECT_EQ(layOut(R"(\TTower\n)", 400), recti(0, 0, 400, 0));
}

TEST_F(Elements, LinksAreButtonsAroundTheirLabel) {
    const core::dimension2di text = measure(L"Next");
    const s32 margin = 6, middle = 200;  // of a screen 480 high
    const recti button = layOut(R"(\Lnext.hti\\TNext\n\n)", 400);
    EXPECT_EQ(button.getSize(), core::dimension2di(text.Width + 2 * margin, text.Height + 2 * margin));
    EXPECT_NEAR(button.getCenter().X, middle, 1);
    // Label and margins don't fit into 50 pixels: the button is cut to that width and keeps the
    // height of one line.
    EXPECT_EQ(layOut(R"(\Lnext.hti\\TFrankfurt\n\n)", 50), recti(0, 0, 50, button.getHeight()));
}

TEST_F(Elements, DivisionsPutChildrenInRowsAndColumns) {
    // Rows get the full width and lie 20 apart, the height of a probe. Columns get 100 / 3 = 33
    // each and start at 10, 43 and 76; one pixel is left over, though the division reports all
    // 100.
    const struct {
        bool rows;
        std::vector<s32> widths;
        std::vector<core::position2di> origins;
        s32 height;
    } cases[] = {{true, {100, 100, 100}, {{10, 20}, {10, 40}, {10, 60}}, 60},
                 {false, {33, 33, 33}, {{10, 20}, {43, 20}, {76, 20}}, 20}};
    for (const auto& [rows, widths, origins, height] : cases) {
        Probe::Log log;
        std::vector<std::unique_ptr<IDocElement>> children;
        for (int i = 0; i < 3; ++i) children.push_back(std::make_unique<Probe>(log));
        DivideElement division(std::move(children), rows);
        EXPECT_EQ(division.calcRelativeViewPort(style, 100), recti(0, 0, 100, height));
        EXPECT_EQ(log.widths, widths);

        PageView view{window.driver, {0, 0, 800, 480}, PageView::Away, {}};
        division.render({10, 20}, view);
        EXPECT_EQ(log.origins, origins);
        log.origins.clear();
        // Rows cover y 20 to 40, 40 to 60 and 60 to 80, so only the second meets the clip from 45
        // to 55. Columns end at 40, above it.
        view.clip = {10, 45, 50, 55};
        division.render({10, 20}, view);
        EXPECT_EQ(log.origins.size(), rows ? 1 : 0) << "what can't be seen is not drawn";
    }
}

TEST_F(Elements, BecomeWebPages) {
    // Colours keep their low byte, so 256 becomes 00 and -1 becomes ff. A size step counts double,
    // 1 as +2, and step 0 writes no size. A link is cut at its first dot before html is added, so
    // Map2D.old.hti leads to Map2D.html.
    const struct {
        const char *page, *html;
    } cases[] = {
        {"\\T\"a<b> & \\\"c\\\".\nd\"\\n", "a&lt;b&gt; &amp; &quot;c&quot;.<br>d"},
        {R"(\T\n)", "<br>"},
        {R"(\H\Ta\n\n)", "<div align=\"center\"><u><h1>\na</h1></u></div>\n"},
        {R"(\S1\255\8\0\1\\Ta\n\n)",
         "<div align=\"center\">\n<font color=\"#ff0800\" size=\"+2\">\na</font>\n</div>\n"},
        {R"(\S-1\256\-1\0\0\\Ta\n\n)", "<font color=\"#00ff00\" size=\"-2\">\na</font>\n"},
        {R"(\S0\0\0\0\0\\Ta\n\n)", "<font color=\"#000000\">\na</font>\n"},
        {R"(\LMap2D.old.hti\\Ta\n\n)",
         "<div align=\"center\"><a href=\"Map2D.html\" class=\"Button\">a</a></div>"},
        {R"(\Fnone.png\0.125\0.25\n)",
         "<div align=\"center\"> <img src=\"none.png\" hspace=\"12%\" vspace=\"25%\" width=\"88%\" "
         "height=\"75%\"></div>"},
        {R"(\R\Ta\n\\Tb\n\n)",
         "<table border=\"0\" align=\"center\" hspace=\"0\" vspace=\"0\" "
         "style=\"table-layout: fixed; width: 100%;\">\n"
         "<tr><td>\na</td></tr>\n<tr><td>\nb</td></tr>\n</table>\n"},
        {R"(\C\Ta\n\\Tb\n\n)",
         "<table border=\"0\" align=\"center\" hspace=\"0\" vspace=\"0\" "
         "style=\"table-layout: fixed; width: 100%;\">\n"
         "<tr>\n<td>\na</td>\n<td>\nb</td>\n</tr>\n</table>\n"},
    };
    for (const auto& [page, html] : cases) EXPECT_EQ(parse(page)->toHTML(), html) << page;
}

TEST(Style, KeepsTextsApartFromTheGround) {
    using enum Style::Ground;
    constexpr irr::u32 blue = 0xFF0087FF, yellow = 0xFFFFFF00;
    for (const auto& [ground, asked, shown] : {std::tuple(Unknown, blue, blue),
                                               {Dark, blue, 0xFFBADEFF},
                                               {Dark, yellow, yellow},
                                               {Light, blue, 0xFF0071D5},
                                               {Light, yellow, 0xFF656500}}) {
        Style style;
        // Set first, so that it is known when the colour comes in. An unknown ground leaves the
        // colour as asked; a dark one lightens blue but not yellow, which is bright enough; a
        // light one darkens both.
        style.ground = ground;
        style.setTextColor(asked);
        EXPECT_TRUE(isNear(style.textColor, shown));
    }
}
