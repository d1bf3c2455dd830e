/*
 * Checks how text is wrapped, shrunk, shortened and underlined to fit a place. Nearly everything
 * is measured with TenPixels, a font that draws nothing and has simple widths, so each expected
 * text can be worked out by hand. Only the last test needs a window, for a real GUI element whose
 * own text is changed.
 */
#include "graphics/fonts/textLayout.h"

#include <gtest/gtest.h>

#include <algorithm>

#include "foundation/Counted.h"
#include "support/TestWindow.h"

using namespace irr;

/// Each character is 10 pixels wide, "-" only 4. A line is twice as high as it must be.
class TenPixels : public gui::IGUIFont {
public:
    // The width starts again after each line break and the widest line counts; each line adds 18.
    // "ab\nc" is thus 20 by 36.
    core::dimension2du getDimension(const wchar_t* text) const override {
        u32 width = 0, widest = 0, height = 18;
        for (; *text; ++text) {
            width = *text == L'\n' ? 0 : width + (*text == L'-' ? 4 : 10);
            height += *text == L'\n' ? 18 : 0;
            widest = std::max(widest, width);
        }
        return {widest, height};
    }
    void draw(const core::stringw&, const core::recti&, video::SColor, bool, bool,
              const core::recti*) override {}
    s32 getCharacterFromPos(const wchar_t*, s32) const override { return -1; }
    void setKerningWidth(s32) override {}
    void setKerningHeight(s32) override {}
    s32 getKerningWidth(const wchar_t*, const wchar_t*) const override { return 0; }
    s32 getKerningHeight() const override { return 0; }
    void setInvisibleCharacters(const wchar_t*) override {}
};

static const Counted<TenPixels> font(new TenPixels);

TEST(textLayout, WrapsWords) {
    // "one two" measures exactly 70 and breaks at 69, where the line break replaces the space. Of
    // several spaces only the one at the break goes: "one  " fills 50 and the third space is lost.
    // With hyphens "abc-" takes 34 of 40, as "abcd-" would need 44. "abc" stays whole in 15,
    // although "a-" would fit with 14.
    const struct {
        const wchar_t* text;
        u32 maxWidth;
        bool hyphenate, removeTrailingLineFeeds;
        const wchar_t* expected;
    } cases[] = {
        {L"", 50, true, true, L""},
        {L"one two", 70, true, false, L"one two"},
        {L"one two", 69, true, false, L"one\ntwo"},
        {L"one two", 30, true, false, L"one\ntwo"},
        {L"one\ttwo", 60, true, false, L"one\ntwo"},
        {L"one   two", 50, true, false, L"one  \ntwo"},
        {L"one   two", 30, true, false, L"one\n \ntwo"},
        {L"a b c d", 30, true, false, L"a b\nc d"},
        {L"abcdefgh", 40, true, false, L"abc-\ndef-\ngh"},
        {L"abcdefgh", 40, false, false, L"abc\ndef\ngh"},
        {L"a abcdef", 40, true, false, L"a\nabc-\ndef"},
        {L"one\ntwo six", 70, true, false, L"one\ntwo six"},
        {L"abcd\nefgh", 40, true, false, L"abcd\nefgh"},
        {L"ab cd", 0, true, false, L"ab\ncd"},
        {L"abc", 15, true, false, L"abc"},
        {L"one\n\n", 50, true, true, L"one"},
        {L"one\n\n", 50, true, false, L"one\n\n"},
        {L"\n\n", 50, true, true, L""},
    };
    for (const auto& c : cases) {
        EXPECT_EQ(makeWordWrappedText(c.text, c.maxWidth, *font, c.hyphenate, c.removeTrailingLineFeeds),
                  c.expected)
            << c.maxWidth;
    }
}

TEST(textLayout, UnderlinesWithDashes) {
    // One dash more than fits into the width: 20 / 4 + 1 = 6 for "ab", and a single one for no
    // text.
    EXPECT_EQ(calculateUnderlineDashes(*font, L""), L"-");
    EXPECT_EQ(calculateUnderlineDashes(*font, L"ab"), L"------");
}

TEST(textLayout, MakesLettersSmallerBeforeTheyAreLost) {
    // Two lines of 36 in a height of 27 give 27 / 36 = 0.75. The share never falls below 0.5, not
    // even for a place of negative size.
    const struct {
        core::dimension2du text;
        core::dimension2di place;
        float share;
    } cases[] = {
        {{100, 18}, {100, 18}, 1},     {{100, 18}, {99, 10}, 1},  // a single line may lie in a low place
        {{100, 18}, {88, 18}, 0.826f}, {{100, 36}, {200, 27}, 0.75f},
        {{100, 18}, {20, 18}, 0.5f},  // nobody could read less
        {{100, 36}, {-5, 0}, 0.5f},
    };
    for (const auto& c : cases)
        EXPECT_NEAR(getFittingShare(*font, c.text, c.place), c.share, 0.001f) << c.place.Width;
}

TEST(textLayout, BreaksLinesForTheLargestLetters) {
    // At 60 by 36 two lines keep their full size, but at 60 by 18 they would shrink to half, so
    // one line is better. "eleventh" needs 80 and shrinks a little to fit 70; in 25 it would need
    // far less than half, while four hyphenated lines need only 54 / 72.
    const struct {
        const wchar_t* text;
        core::dimension2di place;
        const wchar_t* expected;
    } cases[] = {
        {L"one two", {70, 18}, L"one two"},
        {L"one two", {60, 36}, L"one\ntwo"},
        {L"one two", {60, 18}, L"one two"},    // smaller in one line
        {L"eleventh", {70, 54}, L"eleventh"},  // rather than a hyphen
        {L"eleventh", {25, 54}, L"el-\nev-\nen-\nth"},
        {L"one two\n", {70, 18}, L"one two"},
        {L"", {0, 0}, L""},
    };
    for (const auto& c : cases)
        EXPECT_EQ(makeFittingText(c.text, c.place, *font, true), c.expected) << c.place.Width;
}

TEST(textLayout, ShortensWhatIsTooLongInSmallLetters) {
    // Letters may shrink to half, so 100 pixels still fit into 50. For 45 the text is cut to nine
    // characters, dots included, which take 90 and at half size exactly 45.
    EXPECT_EQ(leaveOutMiddle(L"abcdefghij", *font, 50), L"abcdefghij");
    EXPECT_EQ(leaveOutMiddle(L"abcdefghij", *font, 45), L"abc...hij");
}

TEST(textLayout, WrapsAnElementsOwnText) {
    TestWindow window;
    // The label is 100 by 40. The text needs 110 in one line but only 36 in height for two, and
    // the line feed at its end is dropped.
    gui::IGUIStaticText& label = *window.gui.addStaticText(L"one two six\n", {50, 50, 150, 90});
    breakGUIElementText(label, *font, 0.1f, true);
    EXPECT_EQ(label.getText(), std::wstring(L"one two\nsix"));
}
