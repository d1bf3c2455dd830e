/*
 * Checks the on-screen keyboards together with the edit boxes they type into. The focus decides
 * whether a keyboard appears, the id of the box which one suits, which characters are kept and
 * whether a tap marks the old text. The fixture renders the input system in every frame, and the
 * tests recognize the current keyboard by the color of a few pixels. Taps and key events go
 * through the window, so both ways of typing pass through the same boxes.
 */
#include "shell/input/InputSystem.h"

#include "foundation/text/IniFile.h"
#include "gui/EditType.h"
#include "gui/keyboard/typing.h"
#include "shell/input/WipeInput.h"
#include "support/AppWindow.h"

using namespace irr;
using namespace gui;

namespace {

class InputSystems : public AppWindow {
protected:
    InputSystems() {
        buttonSize = {100, 40};
        InputSystem::Inputs wipe;
        wipe.push_back(std::make_unique<WipeInput>(*this, 0xFFFFFFFF, 10));
        input =
            std::make_unique<InputSystem>(*this, keyBoardDefs(false), "media/change.png", std::move(wipe));
        onFrame = [this] { input->render(); };
    }

    /// An edit box above all keyboards.
    IGUIEditBox* addBox(int id, const wchar_t* text = L"", IGUIElement* parent = nullptr) {
        return window.gui.addEditBox(text, {200, 70, 500, 120}, true, parent, id);
    }

    enum Shown { Nothing, Texts, Numbers, Wipe, Platform };
    // Draws a frame and probes it for white keys. The order of the probes matters: Numbers is
    // considered only when the left edge is free. Platform is what remains when the change button
    // is drawn but no probe meets a key, so it does not prove that the platform's keyboard is
    // open.
    Shown shown() {
        frame();
        const auto isKey = [this](s32 x, s32 y) { return isNear(window.pixel(x, y), 0xFFFFFFFF); };
        if (!isKey(5, 5)) return Nothing;  // the change button
        if (isKey(5, 300)) return Texts;
        if (isKey(205, 300)) return Numbers;
        return isKey(795, 300) ? Wipe : Platform;
    }

    void type(std::wstring_view text) {
        for (const wchar_t character : text) typeKey(window.device, character, getKeyCode(character));
    }

    std::unique_ptr<InputSystem> input;
    // Five pixels inside the left edge of the box from addBox, at half its height.
    const core::position2di startOfText{205, 95};
    const core::position2di changeButton{75, 30};
};

}  // namespace

TEST_F(InputSystems, TakeANumberFromTheFirstTapToEnter) {
    IGUIEditBox* box = addBox(DOUBLE_EDIT, L"1013");
    press(startOfText);
    // The keyboard waits for the finger to be lifted, as a key appearing under it would receive
    // the end of the tap.
    EXPECT_EQ(shown(), Nothing) << "the finger would be lifted on a key";
    lift(startOfText);
    EXPECT_EQ(shown(), Numbers);
    frame(0.3);

    for (const core::position2di& key :
         {core::position2di(250, 390), {350, 390}, {250, 450}, {350, 330}, {550, 330}})
        tap(key);
    // The first key types a 1 and replaces the whole 1013, which the tap into the box had marked.
    EXPECT_STREQ(box->getText(), L"12.5");
    tap({550, 390});
    EXPECT_EQ(shown(), Nothing);
}

// Each character is judged by the text before it. A minus counts only at the start, and a decimal
// number takes one point, for which a comma may stand: 1,5,2 becomes 1.52. Whole numbers drop the
// point, so 12a.5- leaves 125.
TEST_F(InputSystems, KeepOnlyWhatBelongsIntoANumber) {
    struct {
        int id;
        const wchar_t *typed, *left;
    } const cases[] = {
        {INT_EDIT, L"12a.5-", L"125"},    {INT_EDIT, L"-7", L"-7"},
        {INT_EDIT, L"--7", L"-7"},        {DOUBLE_EDIT, L"12a.5-", L"12.5"},
        {DOUBLE_EDIT, L"-0.5", L"-0.5"},  {DOUBLE_EDIT, L"--1", L"-1"},
        {DOUBLE_EDIT, L"1.2.3", L"1.23"}, {DOUBLE_EDIT, L"1,5,2", L"1.52"},
        {DOUBLE_EDIT, L"x.5ä", L".5"},    {STRING_EDIT, L"12a.5-ä", L"12a.5-ä"},
    };
    for (const auto& [id, typed, left] : cases) {
        IGUIEditBox* box = addBox(id);
        window.gui.setFocus(box);
        type(typed);
        EXPECT_STREQ(box->getText(), left) << id;
        box->remove();
    }
}

// Pasted text is adapted as a whole. A single line turns a tab into a blank and loses the line
// break at its end. In a decimal number a lone comma is the decimal sign, but with a point after
// it the comma separates thousands: 1,234.5 ft becomes 1234.5. A whole number drops the point of
// 3.500.
TEST_F(InputSystems, PasteWhatWasCopied) {
    struct {
        int id;
        const wchar_t *copied, *pasted;
    } const cases[] = {
        {STRING_EDIT, L"Łódź´\tΑθήνα\n", L"Łódź´ Αθήνα"},
        {MULTILINE_STRING_EDIT, L"Oil\nFuel", L"Oil\nFuel"},
        {DOUBLE_EDIT, L"−1,5", L"-1.5"},
        {DOUBLE_EDIT, L"1,234.5 ft", L"1234.5"},
        {INT_EDIT, L"3.500", L"3500"},
    };
    for (const auto& [id, copied, pasted] : cases) {
        // The source takes several lines, so that line breaks survive until they are copied.
        IGUIEditBox* source = addBox(MULTILINE_STRING_EDIT, copied);
        window.gui.setFocus(source);
        typeKey(window.device, 0, KEY_KEY_A, true);
        typeKey(window.device, 0, KEY_KEY_C, true);

        IGUIEditBox* box = addBox(id, L"12");
        box->setMultiLine(id == MULTILINE_STRING_EDIT);
        window.gui.setFocus(box);
        // Marks the 12 first, so that pasting replaces it instead of adding to it.
        typeKey(window.device, 0, KEY_KEY_A, true);
        typeKey(window.device, 0, KEY_KEY_V, true);
        EXPECT_STREQ(box->getText(), pasted);
        source->remove();
        box->remove();
    }
}

// A 5 after the tap shows three behaviors: numbers and destinations are marked and replaced, a
// plain string gets the cursor at its end, and boxes with several lines keep it where the tap was.
TEST_F(InputSystems, MarkTheTextThatIsToBeReplaced) {
    struct {
        int id;
        const wchar_t* text;  // that was "12" before a tap on its start and a 5
    } const cases[] = {{INT_EDIT, L"5"},
                       {DOUBLE_EDIT, L"5"},
                       {DESTINATION_EDIT, L"5"},
                       {STRING_EDIT, L"125"},
                       {MULTILINE_STRING_EDIT, L"512"},
                       {TERMINAL_EDIT, L"512"}};
    for (const auto& [id, text] : cases) {
        IGUIEditBox* box = addBox(id, L"12");
        tap(startOfText);
        frame(0.2);
        frame(0.1);
        type(L"5");
        EXPECT_STREQ(box->getText(), text) << id;
        box->remove();
    }
}

TEST_F(InputSystems, MarkTheTextOfABoxThatTheProgramOpens) {
    for (const bool isSeenFirst : {true, false}) {
        IGUIEditBox* box = addBox(STRING_EDIT, L"38");
        window.gui.setFocus(box);
        // The box becomes a number only after it has the focus. Its kind must therefore be read
        // later, at the next frame or the first key, whichever comes first.
        box->setID(INT_EDIT);
        if (isSeenFirst) frame();
        type(L"45");
        EXPECT_STREQ(box->getText(), L"45") << isSeenFirst;
        tap({490, 95});  // behind the text
        frame(0.3);
        type(L"6");
        EXPECT_STREQ(box->getText(), L"456") << "marked once only";
        box->remove();
    }
}

TEST_F(InputSystems, LoseNothingOfAQuickUser) {
    IGUIEditBox* box = addBox(INT_EDIT, L"1013");
    tap(startOfText);
    // The 5 arrives before any further frame and must already replace 1013. Marking the text again
    // later would let the 0 replace the 5.
    type(L"5");
    frame(0.3);
    type(L"0");
    EXPECT_STREQ(box->getText(), L"50");
}

TEST_F(InputSystems, AddToATextThatIsTappedAgain) {
    IGUIEditBox* box = addBox(INT_EDIT, L"1000");
    tap(startOfText);
    frame(0.3);
    const core::position2di keyOne(250, 390);
    tap(keyOne);
    // The box has the focus already, so this tap only places the cursor and the second 1 is added.
    tap({490, 95});  // into the box, behind its text
    frame(0.3);
    tap(keyOne);
    EXPECT_STREQ(box->getText(), L"11");
}

TEST_F(InputSystems, LeaveWithEnterUnlessTheBoxTakesMore) {
    for (const int id : std::initializer_list<int>{INT_EDIT, DOUBLE_EDIT, STRING_EDIT, DESTINATION_EDIT,
                                                   MULTILINE_STRING_EDIT, TERMINAL_EDIT, 7}) {
        IGUIEditBox* box = addBox(id);
        window.gui.setFocus(box);
        typeKey(window.device, 0, KEY_RETURN);
        // In these two kinds Enter belongs to the text, so focus and keyboard stay. All others
        // give up both.
        const bool stays = id == MULTILINE_STRING_EDIT || id == TERMINAL_EDIT;
        EXPECT_EQ(window.gui.getFocus() == box, stays) << id;
        EXPECT_EQ(shown() != Nothing, stays) << id;
        box->remove();
    }
}

TEST_F(InputSystems, ShowNothingWithoutABoxToTypeInto) {
    window.gui.setFocus(addBox(NO_EDIT));
    EXPECT_EQ(shown(), Nothing);

    window.gui.setFocus(window.gui.addButton({200, 70, 500, 120}));
    EXPECT_EQ(shown(), Nothing);

    IGUIElement* dialog = window.gui.addWindow({0, 0, 800, 200});
    window.gui.setFocus(addBox(STRING_EDIT, L"", dialog));
    EXPECT_EQ(shown(), Texts);
    // The box itself is still marked as visible; hiding its parent has to be enough.
    dialog->setVisible(false);
    EXPECT_EQ(shown(), Nothing);
    dialog->setVisible(true);
    EXPECT_EQ(shown(), Texts);
    dialog->remove();
    EXPECT_EQ(shown(), Nothing);
}

TEST_F(InputSystems, ChangeWithTheButton) {
    // Lies under the change button. If a tap went through, this button would take the focus.
    IGUIElement* behind = window.gui.addButton({0, 0, 200, 200});
    window.gui.setFocus(addBox(STRING_EDIT));
    EXPECT_EQ(shown(), Texts);
    for (const Shown next : {Numbers, Wipe, Platform, Texts, Numbers}) {
        tap(changeButton);
        EXPECT_EQ(shown(), next);
        EXPECT_EQ(platformKeyboardVisible, next == Platform);
    }
    EXPECT_NE(window.gui.getFocus(), behind);
}

TEST_F(InputSystems, TellWhatTheyLeaveFree) {
    IGUIEditBox* const box = addBox(STRING_EDIT, L"Text");
    frame();
    // Taken before a box has the focus, so it is the bare background to compare with.
    const video::SColor ground = window.pixel(5, 5);
    // Counts grid points that differ from the background, leaving out the box, which may stand in
    // the free area.
    const auto countDrawn = [&](const core::recti& area) {
        int drawn = 0;
        for (s32 y = area.UpperLeftCorner.Y; y < area.LowerRightCorner.Y; y += 4)
            for (s32 x = area.UpperLeftCorner.X; x < area.LowerRightCorner.X; x += 20)
                drawn +=
                    !box->getAbsolutePosition().isPointInside({x, y}) && !isNear(window.pixel(x, y), ground);
        return drawn;
    };
    EXPECT_EQ(input->getFreeArea(), core::recti(0, 0, 800, 480));
    window.gui.setFocus(box);
    for (const Shown one : {Texts, Numbers, Wipe, Platform}) {
        EXPECT_EQ(shown(), one);
        const core::recti free = input->getFreeArea();
        EXPECT_EQ(countDrawn(free), 0) << one;
        // An empty area would pass the check above, so at least a quarter of the screen is
        // demanded.
        EXPECT_GT(free.getArea(), 800 * 480 / 4) << one;
        tap(changeButton);
    }
}

// A choice made with the button holds while the focus moves from box to box. After the keyboard
// has closed, it is kept only where it suits: Wipe returns for a number, but Platform gives way to
// Numbers. A box of another kind takes the keyboard used last, and a text does not accept Numbers.
TEST_F(InputSystems, ChooseWhatSuitsTheBox) {
    IGUIEditBox* text = addBox(STRING_EDIT);
    IGUIEditBox* number = addBox(INT_EDIT);
    IGUIEditBox* other = addBox(7);
    const auto shownFor = [this](IGUIElement* box) {
        window.gui.setFocus(box);
        return shown();
    };
    EXPECT_EQ(shownFor(text), Texts);
    tap(changeButton);
    tap(changeButton);
    EXPECT_EQ(shown(), Wipe);
    EXPECT_EQ(shownFor(number), Wipe) << "what the user has chosen stays from box to box";
    EXPECT_EQ(shownFor(nullptr), Nothing);
    EXPECT_EQ(shownFor(number), Wipe) << "it suits, too";

    tap(changeButton);
    shownFor(nullptr);
    EXPECT_EQ(shownFor(number), Numbers);
    shownFor(nullptr);
    EXPECT_EQ(shownFor(other), Numbers);
    shownFor(nullptr);
    EXPECT_EQ(shownFor(text), Texts);
}

TEST_F(InputSystems, TakeTheirColorFromTheSettings) {
    IniFile ini;
    ini.setFromString("inputColor.A = 255\ninputColor.R = 200\ninputColor.G = 100\ninputColor.B = 50\n");
    input->loadInputSettingsFromIni(ini);
    window.gui.setFocus(addBox(STRING_EDIT));
    frame();
    // shown() looks for white keys and would find none here, so the change button and a letter key
    // are probed directly.
    for (const core::position2di& key : {core::position2di(5, 5), {5, 300}})
        EXPECT_TRUE(isNear(window.pixel(key.X, key.Y), {255, 200, 100, 50}));
}

TEST_F(InputSystems, SurviveTheEndOfTheDialogAndTheirOwn) {
    struct Dialog : IGUIElement {
        explicit Dialog(IGUIEnvironment& gui)
            : IGUIElement(EGUIET_ELEMENT, &gui, gui.getRootGUIElement(), -1, {0, 0, 800, 200}) {
            // The parent holds a reference since the constructor above, so giving up this one
            // leaves it the sole owner.
            drop();
        }
        bool OnEvent(const SEvent& event) override {
            if (event.EventType != EET_GUI_EVENT || event.GUIEvent.EventType != EGET_EDITBOX_ENTER)
                return IGUIElement::OnEvent(event);
            // May destroy the dialog and its box while the Enter key is still being handled.
            // Nothing after this line may touch a member.
            remove();
            return true;
        }
    };
    addBox(STRING_EDIT, L"", new Dialog(window.gui));
    tap(startOfText);
    EXPECT_EQ(shown(), Texts);
    tap({640, 460});
    EXPECT_EQ(shown(), Nothing);
    EXPECT_TRUE(window.gui.getRootGUIElement()->getChildren().empty());

    window.gui.setFocus(addBox(STRING_EDIT));
    shown();
    // Three taps lead from Texts over Numbers and Wipe to Platform.
    for (int i = 0; i < 3; ++i) tap(changeButton);
    EXPECT_TRUE(platformKeyboardVisible);
    // Must come before the reset, as the old function would render through an empty pointer.
    onFrame = [] {};
    input.reset();
    EXPECT_FALSE(platformKeyboardVisible);
    // The focused box is still there, so this tap shows that no event reaches the destroyed input
    // system.
    tap(startOfText);
}
