#include "graphics/fonts/textLayout.h"

#include <gtest/gtest.h>

#include "foundation/Counted.h"
#include "support/TestWindow.h"

using namespace irr;

/// Each character is 10 pixels wide, "-" only 4.
class TenPixels : public gui::IGUIFont {
public:
    core::dimension2du getDimension(const wchar_t* text) const override {
        u32 width = 0;
        for (; *text; ++text) {
            EXPECT_NE(*text, L'\n');
            width += *text == L'-' ? 4 : 10;
        }
        return {width, 10};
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
    EXPECT_EQ(calculateUnderlineDashes(*font, L""), L"-");
    EXPECT_EQ(calculateUnderlineDashes(*font, L"ab"), L"------");
}

TEST(textLayout, WrapsAnElementsOwnText) {
    TestWindow window;
    gui::IGUIStaticText& label = *window.gui.addStaticText(L"one two six\n", {50, 50, 150, 90});
    breakGUIElementText(label, *font, 0.1f, true, true);
    EXPECT_EQ(label.getText(), std::wstring(L"one two\nsix"));
    breakGUIElementText(label, *font, 0.6f, true, true);  // leaves less than nothing
    EXPECT_EQ(label.getText(), std::wstring(L"one\ntwo\nsix"));
}
