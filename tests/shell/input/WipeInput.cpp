/*
 * A finger is drawn along the strip of a WipeInput, and the text that results in the focused edit
 * box is compared. wiped() does one such stroke from start to end with a box of its own. The ID
 * given to the box decides which characters the strip offers: letters and digits, or just those of
 * a number.
 */
#include "shell/input/WipeInput.h"

#include "gui/EditType.h"
#include "gui/keyboard/typing.h"
#include "shell/input/InputSystem.h"
#include "support/AppWindow.h"

using namespace irr;
using namespace gui;

namespace {

/// The wipe input is the only way to type but the platform's. The strip lies right of x 675, from y 50 to
/// 480: one character is 43 pixels. The keys above it are 125 wide.
class WipeInputs : public AppWindow {
protected:
    WipeInputs() {
        buttonSize = {100, 40};
        InputSystem::Inputs wipe;
        wipe.push_back(std::make_unique<WipeInput>(*this, 0xFFFFFFFF, 10));
        input = std::make_unique<InputSystem>(*this, std::vector<KeyboardDefinition>(), "", std::move(wipe));
        onFrame = [this] { input->render(); };
    }

    IGUIEditBox* focus(int id, const wchar_t* text) {
        IGUIEditBox* box = window.gui.addEditBox(text, {10, 150, 400, 200}, true, nullptr, id);
        window.gui.setFocus(box);
        // The cursor goes behind the text, since a stroke turns the character before it.
        typeKey(window.device, 0, KEY_END);
        frame();
        return box;
    }

    /// The text after the finger was so many characters above the place where it came down, one after
    /// another.
    std::wstring wiped(int id, const wchar_t* text, const std::vector<float>& places) {
        IGUIEditBox* box = focus(id, text);
        press({700, 265});
        // Screen y grows downwards, so a positive place is subtracted: 1.5 gives 64.5, rounded to
        // 65 pixels, and thus y 200. Every place counts from y 265, not from the place before.
        for (const float place : places) move({700, 265 - static_cast<s32>(std::lround(place * 43))});
        // The finger leaves the screen where it came down, yet the text stays as the last move
        // left it.
        lift({700, 265});
        const std::wstring result = box->getText();
        window.gui.setFocus(nullptr);
        frame();
        box->remove();
        return result;
    }

    std::unique_ptr<InputSystem> input;
    const core::position2di newCharacter{740, 25}, backspace{610, 25}, enter{490, 25};
};

}  // namespace

TEST_F(WipeInputs, TurnTheLastCharacter) {
    EXPECT_EQ(wiped(STRING_EDIT, L"AB", {1.5f}), L"AD");
    EXPECT_EQ(wiped(STRING_EDIT, L"AB", {1.5f, 0}), L"AB");
    EXPECT_EQ(wiped(STRING_EDIT, L"AA", {-1.55f}), L"A9");
    EXPECT_EQ(wiped(STRING_EDIT, L"ab", {0.25f}), L"aB");
    EXPECT_EQ(wiped(STRING_EDIT, L"", {0.25f}), L"A");
    EXPECT_EQ(wiped(STRING_EDIT, L"a?", {1}), L"aB");
    EXPECT_EQ(wiped(INT_EDIT, L"19", {1.1f, 2.1f}), L"10");
    EXPECT_EQ(wiped(INT_EDIT, L"", {-1.6f}), L"-");
    EXPECT_EQ(wiped(DOUBLE_EDIT, L"19", {1.1f}), L"1.");
}

TEST_F(WipeInputs, KeepTheDigitsBeforeACharacterThatANumberRefuses) {
    EXPECT_EQ(wiped(INT_EDIT, L"1239", {1.1f}), L"123") << "no minus at the end";
    // The 9 turns into the minus at 1.1 and 1.2, which is refused and leaves 123. Then 0 at 2.1
    // and 1 at 3.1 follow the kept digits.
    EXPECT_EQ(wiped(INT_EDIT, L"1239", {1.1f, 1.2f, 2.1f, 3.1f}), L"1231");
}

TEST_F(WipeInputs, HaveKeysForAllElse) {
    IGUIEditBox* box = focus(STRING_EDIT, L"ED");
    tap(newCharacter);
    EXPECT_STREQ(box->getText(), L"EDA");
    press(backspace);
    frame(0.77);
    EXPECT_STREQ(box->getText(), L"E");
    lift(backspace);
    tap(enter);
    EXPECT_NE(window.gui.getFocus(), box);

    box = focus(INT_EDIT, L"12");
    tap(newCharacter);
    EXPECT_STREQ(box->getText(), L"120") << "a letter would not stay";
}

TEST_F(WipeInputs, RepeatNoPasswords) {
    IGUIEditBox* box = focus(STRING_EDIT, L"HHHHHHHH");
    const auto isRepeated = [this] {
        frame();
        // This area lies below the keys, left of the strip and above the box, so black pixels
        // there are the text repeated by the input.
        for (s32 x = 430; x < 670; ++x)
            for (s32 y = 52; y < 100; ++y)
                if (isNear(window.pixel(x, y), 0xFF000000)) return true;
        return false;
    };
    // Without this, the check for the password box would also pass if nothing were ever repeated.
    EXPECT_TRUE(isRepeated());
    box->setPasswordBox(true);
    EXPECT_FALSE(isRepeated());
}
