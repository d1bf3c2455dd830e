/*
 * Tells taps from strokes on Irrlicht's own edit box, combo box and scroll bar and on a slider, by
 * sending presses, moves and lifts through the dialog. A stroke across a control must not open,
 * focus or set it, whereas a tap or a stroke along its way does. In a text of many lines an
 * upright stroke scrolls, and one along the line selects.
 */
#include "gui/toolkit/FingerOnGUI.h"

#include "gui/ToolkitWindow.h"
#include "gui/toolkit/Slider.h"

using namespace irr;
using namespace gui;

/// A dialog that doesn't scroll, with controls of Irrlicht's own.
class FingerTest : public ToolkitWindow {
protected:
    FingerTest() {
        box->addItem(L"one");
        box->addItem(L"two");
        bar->setMax(100);
        // In the middle, so that a shift to either side would show.
        bar->setPos(50);
        frame();
    }

    void draw(core::position2di from, core::vector2di way) {
        press(from);
        // Goes there in steps: a way of 80 is reported at 20, 40 and 80 pixels.
        for (const s32 part : {4, 2, 1}) move(from + way / part);
        lift(from + way);
    }
    // The point is 20 pixels below the closed box, so something is found there only while the list
    // hangs open.
    bool isListOpen() const { return box->getElementFromPoint({150, 170}) != nullptr; }

    IGUIEditBox* const edit = gui->addEditBox(L"120", {100, 50, 300, 90}, true, dialog);
    IGUIComboBox* const box = gui->addComboBox({100, 110, 300, 150}, dialog);
    IGUIScrollBar* const bar = gui->addScrollBar(true, {100, 300, 500, 340}, dialog);
};

TEST_F(FingerTest, OpensNothingWhereItOnlyPasses) {
    for (const IGUIElement* control : std::initializer_list<IGUIElement*>{edit, box, bar}) {
        draw(control->getAbsolutePosition().getCenter() + core::position2di(20, 0), {5, 100});
        EXPECT_NE(gui->getFocus(), edit);
        EXPECT_FALSE(isListOpen());
        EXPECT_EQ(bar->getPos(), 50);
    }

    tap(edit);
    EXPECT_EQ(gui->getFocus(), edit);
    draw(edit->getAbsolutePosition().getCenter(), {0, 100});
    EXPECT_EQ(gui->getFocus(), edit) << "goes on being typed into";
    tap(box);
    EXPECT_TRUE(isListOpen());
}

TEST_F(FingerTest, MovesAThumbAlongItsWay) {
    draw({300, 320}, {80, 20});
    // 80 of the 400 pixels would be a fifth of the range, from 50 to 70. The lower bound leaves
    // some room.
    EXPECT_GT(bar->getPos(), 60);
}

TEST_F(FingerTest, SetsASliderWithATapOrAlongItsWay) {
    float position = -1;
    new Slider(*gui, *dialog, {100, 400, 500, 440}, [&](float moved) { position = moved; });
    draw({300, 420}, {10, -100});
    // Still the initial value, which no slider position can equal, so the callback hasn't run.
    EXPECT_EQ(position, -1);
    tap({300, 420});
    EXPECT_NEAR(position, 0.5, 0.01);
    draw({300, 420}, {90, 30});
    // 90 pixels make a quarter here, so the way is 360 pixels long: the width of 400 less 40, as
    // much as the height.
    EXPECT_NEAR(position, 0.75, 0.01);
}

TEST_F(FingerTest, ReadsOnInATextWithoutChangingIt) {
    std::wstring text;
    for (wchar_t line = L'a'; line <= L'o'; ++line) text += std::wstring(8, line) + L'\n';
    IGUIEditBox* const notes = gui->addEditBox(text.c_str(), {320, 50, 560, 150}, true, dialog);
    notes->setMultiLine(true);
    notes->setTextAlignment(EGUIA_UPPERLEFT, EGUIA_UPPERLEFT);
    const auto type = [&](wchar_t character) {
        SEvent key = engine::zeroEvent(EET_KEY_INPUT_EVENT);
        key.KeyInput.Char = character;
        key.KeyInput.PressedDown = true;
        gui->postEventFromUser(key);
    };
    const auto readOn = [&] { draw({400, 140}, {10, -80}); };

    readOn();
    EXPECT_NE(gui->getFocus(), notes) << "a keyboard opens";
    tap({540, 60});
    type(L'1');
    // The end of the third line, 18 + 8 = 26. The tap beside the uppermost visible line puts the
    // cursor at that line's end, so a smaller index would mean that fewer than two lines had gone
    // out of sight.
    const std::size_t line = text.find(L"cccccccc") + 8;
    std::size_t place = std::wstring(notes->getText()).find(L'1');
    EXPECT_GE(place, line) << "hasn't scrolled";
    text.insert(place, L"1");
    EXPECT_EQ(notes->getText(), text);

    readOn();
    EXPECT_EQ(gui->getFocus(), notes) << "goes on being typed into";
    type(L'2');
    // Directly behind the first digit, as scrolling must leave the cursor where it was.
    text.insert(place + 1, L"2");
    EXPECT_EQ(notes->getText(), text) << "somewhere else";

    // Back to the first line, and along that
    for (int i = 0; i < 5; ++i) draw({400, 60}, {10, 80});
    // Ends one pixel inside the left edge, so the whole first line is selected and the next
    // character replaces its eight letters.
    draw({550, 60}, {-229, 20});
    type(L'3');
    text.replace(0, 8, L"3");
    EXPECT_EQ(notes->getText(), text);
}
