/*
 * Types on a TouchKeyboard with simulated fingers and compares what arrives in an edit box. The
 * fixture offers each event to the keyboard first and passes on only those it leaves; frames draw
 * the keyboard and let time pass for held keys. Tests pick a layout with use() and then read the
 * box, the logged events or single pixels.
 */
#include "gui/keyboard/TouchKeyboard.h"

#include "gui/EditType.h"
#include "gui/keyboard/typing.h"
#include "support/AppWindow.h"

using namespace irr;
using namespace gui;

namespace {

/// A keyboard under an edit box with the focus, on a screen of 800 × 480. Keys of texts are 80 × 48 pixels
/// from y 240 on, those of numbers 100 × 60 from (200, 240) on.
class Keyboards : public AppWindow {
protected:
    // Serves as index into keyBoardDefs() and into lastRows below, so the order must match both.
    enum Layout { Texts, Numbers };

    Keyboards() {
        buttonSize = {100, 40};
        use(Texts);
        onFrame = [this] { keyboard->render(); };
        window.gui.setFocus(box);
    }

    void use(Layout layout, bool portrait = false) {
        keyboard = std::make_unique<TouchKeyboard>(*this, 0xFFC8C8C8, keyBoardDefs(portrait)[layout]);
    }

    // Aims at the middle of a key: row 2, column 0 is (40, 360).
    void tapKey(s32 row, s32 column) { tap({column * 80 + 40, 240 + row * 48 + 24}); }

    std::wstring typed() const { return box->getText(); }

    /// The key that lies under a place; 0 for none.
    int keyAt(core::position2di place) {
        // Tapping really types, so the text in the box may change. Earlier events must go, as the
        // first key event found is the answer.
        events.clear();
        tap(place);
        for (const SEvent& event : events)
            if (event.EventType == EET_KEY_INPUT_EVENT) return event.KeyInput.Key;
        return 0;
    }

    /// Whether any letter is drawn on the bar above the keys of texts.
    bool isAnythingRepeated() {
        frame();
        // Scans a single line of pixels, 20 above the keys, for black. The tests fill the box with
        // H, whose uprights cross that line.
        for (s32 x = 0; x < 800; ++x)
            if (isNear(window.pixel(x, 220), 0xFF000000)) return true;
        return false;
    }

    IGUIEditBox* const box = window.gui.addEditBox(L"", {10, 10, 400, 50});
    std::unique_ptr<TouchKeyboard> keyboard;

private:
    bool OnEvent(const SEvent& event) override {
        // False from processEvent means that the keyboard keeps the event, and the window never
        // sees it.
        return (keyboard && !keyboard->processEvent(event)) || AppWindow::OnEvent(event);
    }
};

}  // namespace

TEST_F(Keyboards, TypeWhatTheirKeysShow) {
    const auto typeAll = [this](bool shift) {
        box->setText(L"");
        for (s32 row = 0; row < 4; ++row)
            for (s32 column = 0; column < 10; ++column) {
                if (shift) tapKey(4, 0);
                tapKey(row, column);
            }
        return typed();
    };
    EXPECT_EQ(typeAll(false), L"1234567890qwertyuiopasdfghjkl=zxcvbnm,.-");
    EXPECT_EQ(typeAll(true), L"!@#$/^&*()QWERTYUIOPASDFGHJKL+ZXCVBNM;:_");

    use(Numbers);
    box->setText(L"");
    // The last row has just two keys that type, the period and 0; the third moves the cursor left.
    for (s32 row = 0; row < 4; ++row)
        for (s32 column = 0; column < 3; ++column)
            if (row < 3 || column < 2) tap({250 + column * 100, 270 + row * 60});
    tap({550, 330});
    EXPECT_EQ(typed(), L"789456123.0-");
}

TEST_F(Keyboards, FillTheirPartOfTheScreen) {
    struct {
        s32 y;
        std::vector<std::pair<s32, int>> keys;  // the first pixel of each key
    } const lastRows[] = {
        {479,
         {{0, KEY_SHIFT},
          {80, KEY_LEFT},
          {160, KEY_RIGHT},
          {240, KEY_SPACE},
          {560, KEY_RETURN},
          {720, KEY_BACK}}},
        {479, {{0, 0}, {200, KEY_PERIOD}, {300, KEY_KEY_0}, {400, KEY_LEFT}, {500, KEY_RIGHT}, {600, 0}}}};
    for (const Layout layout : {Texts, Numbers}) {
        use(layout);
        const auto& [y, keys] = lastRows[layout];
        for (std::size_t i = 0; i < keys.size(); ++i) {
            EXPECT_EQ(keyAt({keys[i].first, y}), keys[i].second) << keys[i].first;
            const s32 last = (i + 1 < keys.size() ? keys[i + 1].first : 800) - 1;
            EXPECT_EQ(keyAt({last, y}), keys[i].second) << last;
        }
        EXPECT_EQ(keyAt({250, 239}), 0);
        EXPECT_NE(keyAt({250, 240}), 0);
    }

    resize({480, 800});
    buttonSize = {100, 40};
    use(Numbers, true);
    // In portrait the four keys of the last row are 80 wide and lie between 80 and 400 of the 480
    // pixels.
    EXPECT_EQ(keyAt({79, 799}), 0);
    EXPECT_EQ(keyAt({80, 799}), KEY_PERIOD);
    EXPECT_EQ(keyAt({399, 799}), KEY_RIGHT);
    EXPECT_EQ(keyAt({400, 799}), 0);
}

TEST_F(Keyboards, ShiftOnlyTheNextCharacter) {
    tapKey(4, 0);
    tapKey(2, 0);
    tapKey(2, 0);
    EXPECT_EQ(typed(), L"Aa");

    // A second tap on shift takes the first one back.
    tapKey(4, 0);
    tapKey(4, 0);
    tapKey(2, 0);
    EXPECT_EQ(typed(), L"Aaa");
}

TEST_F(Keyboards, RepeatAHeldKeyFasterAndFaster) {
    box->setText(L"123456789012345678901234567890");
    // Backspace deletes before the cursor, which therefore has to stand at the end.
    typeKey(window.device, 0, KEY_END);
    const auto deleted = [this] { return 30 - typed().size(); };
    press({760, 460});
    EXPECT_EQ(deleted(), 1);
    // The first repeat comes between 0.76 and 0.77 after the press. The frame of 1 deletes one
    // character only, since a frame repeats at most once; from then on 0.101 is enough for each
    // repeat, which makes 3 + 10 = 13.
    frame(0.76);
    EXPECT_EQ(deleted(), 1);
    frame(0.01);
    EXPECT_EQ(deleted(), 2);
    frame(1);
    EXPECT_EQ(deleted(), 3);
    for (int i = 0; i < 10; ++i) frame(0.101);
    EXPECT_EQ(deleted(), 13);
    lift({760, 460});
    frame(2);
    EXPECT_EQ(deleted(), 13);
}

TEST_F(Keyboards, ReleaseAKeyFromWhichTheFingerSlides) {
    press({40, 310});
    move({120, 310});
    // Long enough for a held key to repeat. But q was let go when the finger left it, and sliding
    // onto w doesn't type w.
    frame(2);
    lift({120, 310});
    EXPECT_EQ(typed(), L"q");
    tapKey(1, 1);
    EXPECT_EQ(typed(), L"qw");

    press({40, 310});
    press({120, 310});
    lift({120, 310});
    EXPECT_EQ(typed(), L"qww") << "a second finger replaces what the first one has typed";

    press({40, 310});
    events.clear();
    keyboard->OnDeSelect();
    ASSERT_FALSE(events.empty());
    EXPECT_EQ(events.back().KeyInput.Key, KEY_KEY_Q) << "nobody may take the key for held";
    EXPECT_FALSE(events.back().KeyInput.PressedDown);
    keyboard->OnSelect();
    frame(2);
    EXPECT_EQ(typed(), L"qwwq") << "a keyboard that was hidden has forgotten the finger";
}

TEST_F(Keyboards, CoverWhatLiesBehindThem) {
    IGUIButton* behind = window.gui.addButton({0, 200, 800, 480});
    const auto clicks = [&] {
        return std::ranges::count_if(events, [&](const SEvent& event) {
            return event.EventType == EET_GUI_EVENT && event.GUIEvent.EventType == EGET_BUTTON_CLICKED &&
                   event.GUIEvent.Caller == behind;
        });
    };
    use(Numbers);
    // Left of the number keys, where no key lies; the keyboard covers the button there too.
    tap({100, 300});
    tap({300, 300});
    EXPECT_EQ(clicks(), 0);
    tap({300, 238});
    EXPECT_EQ(clicks(), 1);
}

TEST_F(Keyboards, RepeatWhatIsTypedButNoPasswords) {
    box->setText(L"HHHHHHHHHHHHHHHHHHHH");
    EXPECT_TRUE(isAnythingRepeated());

    box->setID(MULTILINE_STRING_EDIT);
    EXPECT_FALSE(isAnythingRepeated());

    box->setID(STRING_EDIT);
    box->setPasswordBox(true);
    EXPECT_FALSE(isAnythingRepeated());

    box->setPasswordBox(false);
    // Far wider than the screen, so only a part of it can be shown.
    box->setText(std::wstring(500, L'H').c_str());
    EXPECT_TRUE(isAnythingRepeated());

    window.gui.setFocus(nullptr);
    EXPECT_FALSE(isAnythingRepeated());
}
