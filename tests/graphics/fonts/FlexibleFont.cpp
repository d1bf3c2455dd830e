/*
 * Checks FlexibleFont from measuring through building quads to the pixels drawn. Tests of pure
 * arithmetic use simpleFont(), whose round widths let results be worked out by hand; tests of
 * drawing use the installed Roboto font and read the window back through lit() and pixel(). As
 * drawing adds to what is already there, a test calls clear() between two pictures that it
 * compares.
 */
#include "graphics/fonts/FlexibleFont.h"

#include "graphics/Canvas.h"
#include "graphics/fonts/BMFontLoader.h"
#include "graphics/fonts/FlexibleFontManager.h"

using namespace irr;
using video::SColor;

static const SColor white(0xFFFFFFFF), red(0xFFFF0000), black(0xFF000000);

static IFontLoader::FontCharacter letter(u32 advance) {
    IFontLoader::FontCharacter letter;
    letter.width = advance;
    letter.height = 12;
    letter.xAdvance = advance;
    return letter;
}

class Text : public Canvas {
protected:
    Text() { manager.addFontLoader(std::make_unique<BMFontLoader>(manager)); }

    /// Letters 10 wide but for "w" with 39 and "W" with 99, and "A" before "V" 2 closer.
    Counted<FlexibleFont> simpleFont() {
        // The line height of 19 and the base of 15 differ on purpose, so a test can tell which of
        // them a result was built from.
        IFontLoader::Font font;
        font.lineHeight = 19;
        font.base = 15;
        font.characters = {{L' ', letter(10)}, {L'a', letter(10)}, {L'A', letter(10)},
                           {L'V', letter(10)}, {L'w', letter(39)}, {L'W', letter(99)}};
        font.kernings = {{{L'A', L'V'}, -2}};
        return Counted<FlexibleFont>(new FlexibleFont(manager, std::move(font)));
    }

    // The manager owns the font and hands out the same one again, so scale, fatness or border set
    // by a test stay on it as long as this fixture lives.
    FlexibleFont& roboto() {
        FlexibleFont* font = manager.getFont(AURILON_HOME "/media/sdff/Roboto.fnt");
        // ASSERT_TRUE cannot stand in a function that returns a value; the exception fails the
        // test instead.
        if (!font) throw std::runtime_error("no font");
        font->setDefaultMaterialType(manager.getSDFFMaterialType());
        return *font;
    }

    FlexibleFontManager manager{window.device};
};

TEST_F(Text, IsMeasured) {
    const Counted<FlexibleFont> font = simpleFont();
    // A further line adds the base, not the line height: 19 + 15 = 34. Scaled sizes round up, 30 *
    // 0.55 = 16.5 to 17. Tab stops lie every 4 * 10 = 40 pixels: after "w" at 39 the next is 40,
    // but after "aaaa", which ends at 40, it is 80. A tab at the end adds no width, and with a tab
    // size of 0 it counts like one letter. A carriage return goes back to the start of the same
    // line, so "aa\ra" is only 20 wide.
    const struct {
        const wchar_t* text;
        s32 tabSize;
        core::vector2df scale;
        core::dimension2du expected;
    } cases[] = {
        {L"", 4, {1, 1}, {0, 19}},       {L"", 4, {1, 3}, {0, 57}},
        {L"a", 4, {1, 1}, {10, 19}},     {L"aaa", 4, {0.55f, 0.5f}, {17, 10}},
        {L"a?", 4, {1, 1}, {20, 19}},  // a character that the font lacks
        {L"a\na", 4, {1, 1}, {10, 34}},  {L"a\n", 4, {1, 1}, {10, 34}},
        {L"aa\ra", 4, {1, 1}, {20, 19}}, {L"\ta", 4, {1, 1}, {50, 19}},
        {L"w\ta", 4, {1, 1}, {50, 19}},  {L"aaaa\ta", 4, {1, 1}, {90, 19}},
        {L"a\t", 4, {1, 1}, {10, 19}},   {L"a\ta", 0, {1, 1}, {30, 19}},
        {L"AV", 4, {1, 1}, {18, 19}},    {nullptr, 4, {1, 1}, {0, 19}},
    };
    for (const auto& c : cases) {
        const core::dimension2du size = font->getDimensionWithTabs(c.text, c.tabSize, c.scale);
        EXPECT_EQ(size, c.expected) << core::stringc(c.text).c_str() << ": " << size.Width << ", "
                                    << size.Height;
    }
    // One pixel is added to the text's width: 200 / (99 + 1) = 2, and with tab stops every 20, 80
    // / (20 + 39 + 1). The height would allow more in both cases.
    EXPECT_FLOAT_EQ(font->calculateOptimalScale(L"W", {200, 40}), 2.0f);
    EXPECT_FLOAT_EQ(font->calculateOptimalScale(L"\tw", {80, 100}, 2), 80.0f / 60);

    font->setDefaultScale({2, 2});
    EXPECT_EQ(font->getDimension(L"aa"), core::dimension2du(40, 38));
    // The letter itself comes first and the one before it second; turned round, the pair has no
    // kerning. The -2 is doubled by the default scale.
    EXPECT_EQ(font->getKerningWidth(L"V", L"A"), -4);
    EXPECT_EQ(font->getKerningWidth(L"A", L"V"), 0);
    EXPECT_EQ(font->getKerningWidth(L"V", nullptr), 0);
}

TEST_F(Text, FindsTheCharacterUnderAPlace) {
    const Counted<FlexibleFont> font = simpleFont();
    // The last letter has no index of its own: at 20, where the third "a" begins, the answer is
    // already -1, as it is anywhere behind the text.
    const std::pair<s32, s32> cases[] = {{-5, 0}, {0, 0}, {9, 0}, {10, 1}, {19, 1}, {20, -1}, {500, -1}};
    for (const auto& [pixel, index] : cases)
        EXPECT_EQ(font->getCharacterFromPos(L"aaa", pixel), index) << pixel;
    font->setDefaultScale({3, 1});
    // Works as if the place were divided by the scale and rounded: 29 / 3 = 9.67 counts as 10 and
    // so as the second letter, 27 / 3 = 9 as the first.
    EXPECT_EQ(font->getCharacterFromPos(L"aaa", 29), 1);
    EXPECT_EQ(font->getCharacterFromPos(L"aaa", 27), 0);
    EXPECT_EQ(font->getCharacterFromPos(L"a", 0), -1);
}

TEST_F(Text, BecomesQuads) {
    const Counted<FlexibleFont> font = simpleFont();
    const auto leftEdges = [&](const wchar_t* text, bool centered) {
        scene::SMeshBuffer buffer;
        font->fillMeshBuffer(buffer, text, 4, centered, white);
        std::vector<f32> edges;
        // Each letter has four vertices, and the first of them is on its left edge.
        for (u32 i = 0; i < buffer.Vertices.size(); i += 4) edges.push_back(buffer.Vertices[i].Pos.X);
        return edges;
    };
    using testing::ElementsAre;
    // Lines are centred against the widest one, here 30: a line of 20 starts at 5 and one of 10 at
    // 10.
    EXPECT_THAT(leftEdges(L"aa\na\naaa", true), ElementsAre(5, 15, 10, 0, 10, 20));
    EXPECT_THAT(leftEdges(L"aa\na", false), ElementsAre(0, 10, 0));
    // Kerning counts in the centring too. The first line is 28 wide and starts at 1, and "V"
    // stands at 21 - 2 = 19.
    EXPECT_THAT(leftEdges(L"aAV\naaa", true), ElementsAre(1, 11, 19, 0, 10, 20));

    scene::SMeshBuffer buffer;
    core::matrix4 lower;
    lower.setTranslation({0, 100, 0});
    font->fillMeshBuffer(buffer, L"a", 4, false, red, 0.5f, &lower);
    // The slant of 0.5 moves the top edge right by half the height, 12 * 0.5 = 6, while the bottom
    // edge stays. The matrix then moves everything down by 100. The order is top left, bottom
    // left, top right, bottom right.
    const core::vector3df corners[] = {{6, 100, 1}, {0, 112, 1}, {16, 100, 1}, {10, 112, 1}};
    for (u32 i = 0; i < 4; ++i) {
        EXPECT_EQ(buffer.Vertices[i].Pos, corners[i]) << i;
        EXPECT_EQ(buffer.Vertices[i].Color, red);
    }
    EXPECT_EQ(get2DDimensionFromMeshBuffer(buffer), core::dimension2du(16, 12));
}

TEST_F(Text, TooLongForOneBufferSaysSo) {
    const Counted<FlexibleFont> font = simpleFont();
    // The message takes the place of a text that does not fit, and it is made of quads like any
    // other, four vertices for each of its characters.
    const u32 message = std::string_view("Text too long for meshbuffer.").size();
    scene::SMeshBuffer buffer;
    // Indices have 16 bits, so a buffer holds 65536 vertices or 16384 letters; this is one letter
    // more.
    font->fillMeshBuffer(buffer, std::wstring(16385, L'a').c_str(), 4, false, white);
    EXPECT_EQ(buffer.Vertices.size(), 4 * message);
    // fillMeshBuffer() appends, so this fills the buffer to the last vertex. In the next call not
    // even the message has room, and the buffer has to stay as it is.
    font->fillMeshBuffer(buffer, std::wstring(16384 - message, L'a').c_str(), 4, false, white);
    EXPECT_EQ(buffer.Vertices.size(), 65536u);
    EXPECT_EQ(buffer.Indices.getLast(), 65535);
    font->fillMeshBuffer(buffer, L"a", 4, false, white);
    EXPECT_EQ(buffer.Vertices.size(), 65536u);
}

TEST_F(Text, HasNoBoxesAroundItsLetters) {
    FlexibleFont& font = roboto();
    font.setDefaultScale({8, 8});
    // A red ground shows whether a letter's quad paints anything outside the letter's shape.
    window.driver.draw2DRectangle(red, core::recti(0, 0, 1280, 720));
    font.draw(L"O", {100, 100, 500, 500}, white);
    const core::dimension2du size = font.getDimension(L"O");
    EXPECT_EQ(window.pixel(100 + size.Width / 2, 100 + 18 * 8), red) << "its hole";
    // Just inside the left and right ends of the measured width, where the round "O" leaves the
    // corners of its quad free.
    for (const s32 x : {101, 98 + s32(size.Width)})
        for (const s32 y : {140, 350}) EXPECT_EQ(window.pixel(x, y), red) << x << ", " << y;
    EXPECT_EQ(window.pixel(100 + 4 * 8, 100 + 18 * 8), white) << "its left side";

    // Even where all but the farthest distance belongs to the letter.
    clear();
    font.setDefaultScale({1, 1});
    font.setDefaultFatness(0.05f);
    font.draw(L"O", {100, 100, 500, 500}, white);
    const IFontLoader::FontCharacter& o = font.getFontDefintion().characters.at(L'O');
    // The last column of the quad in its top row, a corner that has to stay empty in spite of the
    // added fatness.
    EXPECT_EQ(window.pixel(99 + o.xOffset + s32(o.width), 100 + o.yOffset), black);
}

TEST_F(Text, StandsInTheMiddle) {
    FlexibleFont& font = roboto();
    font.setDefaultScale({2, 2});
    const core::recti box(200, 100, 601, 301);
    font.draw(L"H", box, white, true, true);
    const Lit letter = lit();
    // The sum of both edges is twice the middle, which saves halving: 200 + 601 = 801 across and
    // 100 + 301 = 401 down.
    EXPECT_NEAR(letter.left + letter.right, 801, 4);
    EXPECT_NEAR(letter.top + letter.bottom, 401, 6);
    EXPECT_NEAR(letter.bottom - letter.top, 46, 2);

    clear();
    font.draw(L"H", box, white);
    EXPECT_NEAR(lit().left, 203, 2);
    EXPECT_NEAR(lit().top, 113, 2);
}

TEST_F(Text, IsCutNotMovedByItsBounds) {
    FlexibleFont& font = roboto();
    font.setDefaultScale({3, 3});
    const core::recti place(10, 10, 1000, 200);
    font.draw(L"HHHHHH", place, white);
    // The uncut picture gives the edges that the clipped ones must keep wherever the clip does not
    // reach.
    const Lit whole = lit();
    const struct {
        core::recti position, clip;
        Lit expected;
    } cases[] = {
        {place, {0, 0, 1280, 720}, whole},
        {place, {-500, -500, 5000, 5000}, whole},
        {place, {-40, -40, 1280, 50}, {whole.left, whole.top, whole.right, 50}},
        {place, {60, 0, 1280, 720}, {60, whole.top, whole.right, whole.bottom}},
        {place, {1000, 0, 1280, 720}, {}},
        {place, {50, 50, 50, 90}, {}},
        {{2000, 10, 2100, 200}, {0, 0, 1280, 720}, {}},
    };
    for (const auto& c : cases) {
        clear();
        font.draw(L"HHHHHH", c.position, white, false, false, &c.clip);
        Lit found = lit();
        // Cases that state only edges, or nothing at all, leave the number of pixels at 0, so it
        // is not compared there. For the whole text it is, which would show a lost letter.
        if (c.expected.pixels == 0) found.pixels = 0;
        EXPECT_EQ(found, c.expected);
        // Whatever drawing does to clip the text, it must leave the view port as it found it.
        EXPECT_EQ(window.driver.getViewPort(), core::recti(0, 0, 1280, 720));
    }
}

TEST_F(Text, GetsSmallerBeforeItLosesLetters) {
    FlexibleFont& font = roboto();
    font.setDefaultScale({3, 3});
    font.draw(L"HHHHHH", {10, 10, 1000, 200}, white);
    const Lit whole = lit();
    for (const bool centred : {false, true}) {
        clear();
        font.draw(L"HHHHHH", {10, 10, 200, 200}, white, centred, true);
        // The text has to end within the place but still use most of it: shrinking more than
        // necessary would fail as well.
        EXPECT_LT(lit().right, 200);
        EXPECT_GT(lit().right, 150);
        EXPECT_LT(lit().bottom - lit().top, whole.bottom - whole.top);
    }
    clear();
    font.draw(L"H", {10, 10, 20, 200}, white);  // a single letter is cut
    EXPECT_EQ(lit().right, 21);
    clear();
    // The long row of dashes must not make the heading smaller; the "H" keeps its full height and
    // the dashes are cut.
    font.draw((L"H " + std::wstring(64, L'-')).c_str(), {10, 10, 200, 200}, white);  // a heading's rule
    EXPECT_EQ(lit().bottom, whole.bottom);
    // The smaller scale holds for one drawing only and must not stay behind as the default.
    EXPECT_EQ(font.getDefaultScale().X, 3);
}

// The cursor is drawn as an underscore, so its lit width on a row below the letters tells whether
// it is complete or cut by the edge of the box.
TEST_F(Text, LeavesRoomForTheCursorOfAnEditBox) {
    FlexibleFont& font = roboto();
    gui::IGUIEditBox& box = *window.gui.addEditBox(L"", {100, 100, 500, 200}, false);
    // Leaves only the text and the cursor to light up pixels.
    box.setDrawBackground(false);
    box.setOverrideFont(&font);
    box.setOverrideColor(white);
    window.gui.setFocus(&box);
    const auto press = [&box](EKEY_CODE key) {
        SEvent event = engine::zeroEvent(EET_KEY_INPUT_EVENT);
        event.KeyInput.Key = key;
        event.KeyInput.PressedDown = true;
        box.OnEvent(event);
    };
    font.draw(L"_", {100, 100, 500, 200}, white, false, true);
    const s32 row = (lit().top + lit().bottom) / 2;  // below all letters
    const auto getWidth = [this, row] {
        s32 width = 0;
        for (s32 x = 0; x < 1280; ++x) width += window.pixel(x, row).getRed() > 100;
        return width;
    };
    const s32 width = getWidth();
    // Makes sure that a real cursor was measured; with a width of 0 the comparisons below would
    // pass without one.
    ASSERT_GT(width, 10);

    for (const gui::EGUI_ALIGNMENT alignment :
         {gui::EGUIA_UPPERLEFT, gui::EGUIA_CENTER, gui::EGUIA_LOWERRIGHT})
        for (const wchar_t* text : {L"", L"H", L"HH", L"Hi", L"HHHHHHHHHHHHHHHHHHHHHHHHHHHHHHHHHHHH"})
            for (const EKEY_CODE key : {KEY_END, KEY_LEFT, KEY_HOME}) {
                box.setTextAlignment(alignment, gui::EGUIA_CENTER);
                box.setText(text);
                // Puts the cursor behind the last letter first, so that KEY_LEFT stands for one
                // place before the end. The longest text is wider than the box, which makes the
                // box scroll to follow the cursor.
                press(KEY_END);
                press(key);
                clear();
                window.gui.drawAll();
                EXPECT_EQ(getWidth(), width)
                    << alignment << ", " << core::stringc(text).c_str() << ", " << key;
            }
}

TEST_F(Text, TakesItsBorderFromTheLetters) {
    FlexibleFont& font = roboto();
    font.setDefaultScale({10, 10});
    font.setDefaultBorderSize(0.1f);
    font.setDefaultBorderColor(red);
    font.draw(L"I", {100, 0, 500, 500}, white);
    const Lit bar = lit();
    // Halfway up the bar, far from the border along its top and bottom.
    const s32 y = (bar.top + bar.bottom) / 2;
    EXPECT_EQ(window.pixel(bar.left + 4, y), red);
    EXPECT_EQ(window.pixel((bar.left + bar.right) / 2, y), white);
    EXPECT_EQ(window.pixel(bar.right - 5, y), red);
}

// There are no characters and the line height is 0. Measuring and drawing must still get through
// letters, a line break and a tab, and leave the window dark.
TEST_F(Text, WorksWithAnEmptyFont) {
    const Counted<FlexibleFont> font(new FlexibleFont(manager, {}));
    font->draw(L"a b\n\tc", {0, 0, 100, 100}, white, true, true);
    EXPECT_EQ(font->getDimension(L"a b\n\tc"), core::dimension2du(4, 0));
    EXPECT_EQ(lit(), Lit{});
}
