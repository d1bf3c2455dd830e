/*
 * Drives the settings form through simulated taps, keys and frames, then compares the INI file
 * with what the user should have stored. A description in text form becomes rows of controls,
 * which start with the values of the file or with defaults. Events gather in a list and reach the
 * editor in the next frame, so nearly every input is followed by a frame before anything is
 * checked. Ok writes the rows into the section, whereas Cancel leaves them unwritten. Other cases
 * cover scrolling, layout, the colour chooser and events that arrive late.
 */
#include "gui/settings/CommonIniEditor.h"

#include "gui/SettingsWindow.h"
#include "gui/keyboard/typing.h"
#include "gui/toolkit/BeautifulCheckBox.h"
#include "gui/toolkit/BeautifulGUIButton.h"
#include "gui/toolkit/ScrollBar.h"

using namespace irr;
using namespace gui;
using core::recti;

namespace {

class SettingsForms : public SettingsWindow {
protected:
    // Replaces the editor of an earlier call, so pointers to controls of the former form mustn't
    // be used afterwards. The frame at the end lets the form be laid out before a test taps on it.
    CommonIniEditor& open(std::wstring_view description, const std::string& helpPage = {}) {
        editor = makeEditor(description, helpPage);
        onFrame = [this] {
            // The list is emptied before the first event is handled, so events that arise
            // meanwhile go into a fresh list and wait for the next frame instead of changing the
            // one being walked through.
            for (const SEvent& event : std::exchange(events, {})) editor->processEvent(event);
            editor->render();
        };
        editor->edit(file);
        frame();
        return *editor;
    }

    template <class Element>
    Element* find(std::size_t index = 0) {
        // With at(), a control that isn't there ends the test with an exception instead of an
        // invalid access.
        return findAll<Element>(editor->getWindow()).at(index);
    }

    void click(const wchar_t* caption) {
        tap(findButton(caption));
        frame();
    }

    /// Types behind what is there.
    void type(IGUIEditBox* box, std::wstring_view text) {
        window.gui.setFocus(box);
        typeKey(window.device, 0, KEY_END);
        for (const wchar_t character : text) {
            typeKey(window.device, character, getKeyCode(character));
            // A frame for each character lets the editor judge the text, and take the character
            // back, before the next one is typed.
            frame();
        }
    }

    std::unique_ptr<CommonIniEditor> editor;
};

// Each row is key, label, default and type, closed by a semicolon. A backslash keeps a comma or
// semicolon within its field, so the choices here are NM, km and an empty one.
const wchar_t* const allKinds =
    L"i,Whole number:,12,INT;"
    L"d,Decimal number:,1.5,DOUBLE;"
    L"s,Text:,Tau\u00DF,STRING;"
    L"b,Ticked,1,BOOLEAN;"
    L"n,Fixed: ,AIRWAY,NOT_EDITABLE;"
    L"o,Choice:,NM\\;km\\;,ONE_OF;"
    L"rgb,Color,0\\,0\\,128,COLOR_RGB;"
    L"rgba,See-through color,0\\,255\\,0\\,160,COLOR_RGBA;";

}  // namespace

TEST_F(SettingsForms, StoreDefaultsWithOk) {
    // These two stored values meet different fates: the fixed row overwrites TERMINAL with its own
    // AIRWAY, while the green component keeps its 77 although the other three come from the
    // default.
    file.set("S", "n", "TERMINAL");
    file.set("S", "rgba.G", "77");
    open(allKinds);
    EXPECT_FALSE(editor->lastSuccess());
    click(L"Ok");
    EXPECT_FALSE(editor->isVisible());
    EXPECT_TRUE(editor->lastSuccess());
    // A choice stores the first of its options by default, and a colour is spread over one key per
    // component.
    EXPECT_EQ(file.getSection("S"), (IniFile::Section{{"i", "12"},
                                                      {"d", "1.5"},
                                                      {"s", "Tau\xC3\x9F"},
                                                      {"b", "1"},
                                                      {"n", "AIRWAY"},
                                                      {"o", "NM"},
                                                      {"rgb.R", "0"},
                                                      {"rgb.G", "0"},
                                                      {"rgb.B", "128"},
                                                      {"rgba.R", "0"},
                                                      {"rgba.G", "77"},
                                                      {"rgba.B", "0"},
                                                      {"rgba.A", "160"}}));
}

TEST_F(SettingsForms, ShowAndStoreWhatIsThere) {
    // Defaults stand in only for keys that are missing. So a number field keeps "many" and even an
    // empty value, and both are stored again unchanged.
    const IniFile::Section stored{{"i", "many"}, {"d", ""}, {"s", "a;b"}, {"b", "0"}, {"o", "km"}};
    file.setSection("S", stored);
    open(L"i,,12,INT;d,,1.5,DOUBLE;s,,x,STRING;b,,1,BOOLEAN;o,,NM\\;km,ONE_OF;");
    click(L"Ok");
    EXPECT_EQ(file.getSection("S"), stored);

    // Controls that can't show any text have to settle for a value: only "1" would tick the box,
    // so "true" becomes 0, and "KM" differs in case from km, so the first option is taken.
    file.setSection("S", {{"b", "true"}, {"o", "KM"}});
    open(L"b,,1,BOOLEAN;o,,NM\\;km,ONE_OF;");
    click(L"Ok");
    EXPECT_EQ(file.getSection("S"), (IniFile::Section{{"b", "0"}, {"o", "NM"}}));
}

TEST_F(SettingsForms, TakeBackWhatCannotBeTyped) {
    file.set("S", "other", "many");
    open(L"i,,12,INT;d,,,DOUBLE;s,,,STRING;other,,,INT;");
    // Typing goes on behind the text that is there. In the first box "12" refuses x and takes 3,
    // which gives "123". In the second, "-..5." loses its second and its last point, which leaves
    // "-.5". The last box returns to "many", although that is no number either.
    const struct {
        std::size_t box;
        const wchar_t* typed;
        const wchar_t* shown;
    } cases[] = {
        {0, L"x3", L"123"},    {0, L"-", L"123"},  {1, L"-..5.", L"-.5"},
        {2, L"x-.,", L"x-.,"}, {3, L"x", L"many"},
    };
    const auto boxes = findAll<IGUIEditBox>(editor->getWindow());
    for (const auto& c : cases) {
        type(boxes.at(c.box), c.typed);
        EXPECT_STREQ(boxes[c.box]->getText(), c.shown);
    }
    click(L"Ok");
    EXPECT_EQ(file.get("S", "i"), "123");
    EXPECT_EQ(file.get("S", "other"), "many");
}

TEST_F(SettingsForms, TakeOverWhatTheUserChooses) {
    open(L"b,Ticked,1,BOOLEAN;o,,NM\\;km\\;,ONE_OF;");
    tap(find<BeautifulCheckBox>());
    auto* box = find<IGUIComboBox>();
    // The empty option behind the last separator counts as well.
    EXPECT_EQ(box->getItemCount(), 3);
    tap(box);
    frame();
    tap(find<IGUIListBox>()->getAbsolutePosition().getCenter());  // the second of three
    frame();
    EXPECT_EQ(box->getSelected(), 1);
    click(L"Ok");
    EXPECT_EQ(file.getSection("S"), (IniFile::Section{{"b", "0"}, {"o", "km"}}));
}

// A finger that drags has to move the form, even if it came down on a control that would otherwise
// take the focus, open a list or change its value.
TEST_F(SettingsForms, ScrollUnderAFingerWhateverItTouches) {
    std::wstring description;
    // Twelve rows make the form long enough. The four drags below add up to 240 pixels, so the
    // rows must overhang by at least that much.
    for (const wchar_t* copy : {L"1", L"2", L"3"})
        description += L"i" + std::wstring(copy) + L",Whole number:,12,INT;o" + copy +
                       L",Choice:,NM\\;km,ONE_OF;b" + copy + L",Ticked,1,BOOLEAN;c" + copy +
                       L",Color,0\\,0\\,128,COLOR_RGB;";
    open(description);
    const IGUIElement* const controls[] = {find<IGUIEditBox>(), find<IGUIComboBox>(),
                                           find<BeautifulCheckBox>(), find<BeautifulGUIButton>()};
    for (const IGUIElement* control : controls) {
        // Read anew for each control, as the drags before have moved them all.
        const core::recti start = control->getAbsolutePosition();
        const core::position2di finger = start.getCenter();
        press(finger);
        // Grows in steps like a real finger and drifts sideways by a tenth, up to 6 pixels at 60,
        // which is where the finger is lifted.
        for (const s32 way : {3, 12, 30, 60}) {
            move(finger - core::position2di(way / 10, way));
            frame();
        }
        frame(1);  // rests, so that the strip doesn't go on
        frame();
        lift(finger - core::position2di(6, 60));
        frame();
        EXPECT_EQ(control->getAbsolutePosition().UpperLeftCorner.Y, start.UpperLeftCorner.Y - 60);
        EXPECT_FALSE(getFocusedEditBox(window.device));
        EXPECT_TRUE(findAll<IGUIListBox>(editor->getWindow()).empty());
    }
    click(L"Ok");
    // The values 12, NM, 1 and 128 in a row show that no drag altered a control.
    EXPECT_EQ(file.get("S", "i1") + file.get("S", "o1") + file.get("S", "b1") + file.get("S", "c1.B"),
              "12NM1128");
}

TEST_F(SettingsForms, LeaveTheThumbOfAnOpenListToTheFinger) {
    std::wstring description = L"o,Choice:,";
    // Forty numbers and an empty option make the list long enough for a scroll bar of its own, and
    // the twelve rows that follow give the form a reason to scroll as well. The drag must go to
    // the list.
    for (int i = 0; i < 40; ++i) description += std::to_wstring(i) + L"\\;";
    description += L",ONE_OF;";
    for (int i = 0; i < 12; ++i) description += L"i" + std::to_wstring(i) + L",Whole number:,12,INT;";
    open(description);
    tap(find<IGUIComboBox>());
    frame();
    const auto* bar = find<IGUIScrollBar>();
    const core::recti place = bar->getAbsolutePosition();
    // One width of the bar down from its top leads past the square arrow button, and 5 pixels more
    // reach into the thumb, which is at the top as the first option is selected.
    const core::position2di thumb(place.getCenter().X, place.UpperLeftCorner.Y + place.getWidth() + 5);
    press(thumb);
    for (const s32 way : {15, 30}) move(thumb + core::position2di(0, way));
    frame();
    // Has to hold before the bar is asked for its position, since the bar would be gone with a
    // closed list.
    ASSERT_EQ(findAll<IGUIListBox>(editor->getWindow()).size(), 1u);
    EXPECT_GT(bar->getPos(), 0);
    lift(thumb + core::position2di(0, 30));
}

// The list lies over the rows below it. Moving the pointer across the labels mustn't bring a row
// to the front, so the point in the middle of the edit box has to keep belonging to the list.
TEST_F(SettingsForms, KeepAnOpenListInFront) {
    open(L"o,,NM\\;km\\;m\\;ft,ONE_OF;b,Ticked,1,BOOLEAN;i,,12,INT;");
    tap(find<IGUIComboBox>());
    frame();
    const IGUIElement* list = find<IGUIListBox>();
    const core::position2di place = find<IGUIEditBox>()->getAbsolutePosition().getCenter();
    for (const IGUIElement* label : findAll<BeautifulGUIText>(editor->getWindow())) {
        move(label->getAbsolutePosition().UpperLeftCorner + core::position2di(3, 3));
        frame();
        EXPECT_EQ(window.gui.getRootGUIElement()->getElementFromPoint(place), list);
    }
}

TEST_F(SettingsForms, CancelWithoutStoring) {
    open(allKinds);
    type(find<IGUIEditBox>(), L"3");
    click(L"Cancel");
    EXPECT_FALSE(editor->isVisible() || editor->lastSuccess());
    EXPECT_TRUE(file.getSections().empty());
}

// One editor can be used again for another section: the section is set before edit(), which reads
// the values from there and resets the success of the last round.
TEST_F(SettingsForms, ServeSeveralSections) {
    file.set("T", "i", "5");
    open(L"i,,1,INT;");
    click(L"Ok");
    editor->setSection("T");
    editor->edit(file);
    frame();
    EXPECT_FALSE(editor->lastSuccess());
    type(find<IGUIEditBox>(), L"6");
    click(L"Ok");
    EXPECT_EQ(file.get("S", "i"), "1");
    // The 6 is typed behind the stored 5, and the default 1 isn't used.
    EXPECT_EQ(file.get("T", "i"), "56");
}

// The colour chooser has an Ok button of its own. While it is open, the form's Cancel does nothing
// and its rows are disabled.
TEST_F(SettingsForms, PickColors) {
    open(L"c,Color,0\\,0\\,128,COLOR_RGB;o,,NM\\;km,ONE_OF;");
    tap(find<BeautifulGUIButton>());
    frame();
    IGUIButton* colorOk = findButton(L"Ok", true);
    ASSERT_TRUE(colorOk);
    const IGUIElement* choice = find<IGUIComboBox>();
    click(L"Cancel");
    EXPECT_TRUE(editor->isVisible());
    EXPECT_FALSE(choice->isEnabled());

    tap(colorOk);
    frame();
    EXPECT_TRUE(choice->isEnabled());
    // The chooser writes its colour at once, with an alpha of 255 even for a colour without
    // transparency. The choice in the other row isn't stored, as the form itself wasn't confirmed.
    const IniFile::Section picked{{"c.R", "0"}, {"c.G", "0"}, {"c.B", "128"}, {"c.A", "255"}};
    EXPECT_EQ(file.getSection("S"), picked);

    // Cancel discards only what the form still holds, so the picked colour stays in the file.
    click(L"Cancel");
    EXPECT_FALSE(editor->isVisible() || editor->lastSuccess());
    EXPECT_EQ(file.getSection("S"), picked);
}

TEST_F(SettingsForms, LeaveNothingBehindWhenClosed) {
    open(allKinds);
    tap(find<BeautifulGUIButton>());
    frame();
    // Closing the form has to take the open chooser along.
    editor->cancelEdit();
    EXPECT_FALSE(findButton(L"Ok") || findButton(L"Ok", true));
    editor->edit(file);
    window.gui.setFocus(find<IGUIEditBox>());
    // The focus must be given up with the form, or the environment would go on pointing to an edit
    // box that was removed.
    editor->cancelEdit();
    EXPECT_EQ(window.gui.getFocus(), nullptr);
}

// Events can wait in the list until their form has closed. Their callers may then be gone, so the
// editor has to tell that they aren't among its rows without following the pointers. It is tried
// both with the form closed and with a new one open.
TEST_F(SettingsForms, IgnoreEventsOfRowsThatAreGone) {
    open(allKinds);
    std::vector<SEvent> late;
    for (IGUIElement* element : findAll<IGUIElement>(editor->getWindow())) {
        for (const EGUI_EVENT_TYPE type :
             {EGET_ELEMENT_FOCUSED, EGET_ELEMENT_HOVERED, EGET_EDITBOX_CHANGED}) {
            SEvent event = engine::zeroEvent(EET_GUI_EVENT);
            event.GUIEvent.Caller = element;
            event.GUIEvent.EventType = type;
            late.push_back(event);
        }
    }
    click(L"Ok");
    for (const SEvent& event : late) editor->processEvent(event);
    editor->edit(file);
    for (const SEvent& event : late) editor->processEvent(event);
    EXPECT_TRUE(editor->isVisible());
}

// A form gets a scroll bar as soon as its last row couldn't be raised above a keyboard otherwise.
// With these sizes three rows do without and the fourth needs one.
TEST_F(SettingsForms, ScrollOnceTheyReachTheKeyboard) {
    resize({800, 420});
    buttonSize = {80, 30};  // a twelfth of the room for rows
    std::wstring rows = L"i,,1,INT;i,,1,INT;i,,1,INT;";
    open(rows);
    EXPECT_TRUE(findAll<ScrollBar>(editor->getWindow()).empty());
    open(rows += L"last,,1,INT;");
    ASSERT_EQ(findAll<ScrollBar>(editor->getWindow()).size(), 1);

    find<ScrollBar>()->setPos(1, true);
    frame();
    // Scrolled to its end, the form shows the last edit box entirely in the upper half of the
    // window.
    EXPECT_LT(find<IGUIEditBox>(3)->getAbsolutePosition().LowerRightCorner.Y, 420 / 2);
}

TEST_F(SettingsForms, ShowLongLabelsWhole) {
    resize({480, 800});
    open(
        L"i,Time span for the calculation of the average in milliseconds or so:,1,INT;"
        L"b,An option that needs a very long explanation to be understood by anybody,1,BOOLEAN;"
        L"n,Nothing that one could change here: ,A_VERY_LONG_TYPE_OF_AN_ELEMENT,NOT_EDITABLE;"
        L"c,The colour of everything that has no colour of its own on the map,1,COLOR_RGB;");
    const IGUIFont& font = *skin->getFont();
    const auto labels = findAll<BeautifulGUIText>(editor->getWindow());
    ASSERT_EQ(labels.size(), 4);
    for (const IGUIElement* label : labels) {
        // The text holds its line breaks, so this is the size of the wrapped label. More height
        // than a button proves that it was wrapped, and two pixels of excess height are tolerated.
        const core::dimension2di size(font.getDimension(label->getText()));
        const recti place = label->getAbsolutePosition();
        EXPECT_GT(size.Height, buttonSize.Height);
        EXPECT_LE(size.Width, place.getWidth()) << label->getText();
        EXPECT_LE(size.Height, place.getHeight() + 2) << label->getText();
    }
}

TEST_F(SettingsForms, HaveTheirButtonsAtTheBottom) {
    resize({1280, 720});
    buttonSize = {162, 63};
    open(L"", "Forwarding.hti");
    // Three buttons of 162 × 63 pixels spread over the width, with gaps of 204 and 203 pixels, and
    // end 10 pixels above the lower edge.
    EXPECT_EQ(findButton(L"Cancel")->getAbsolutePosition(), recti(193, 647, 355, 710));
    EXPECT_EQ(findButton(L"Help")->getAbsolutePosition(), recti(559, 647, 721, 710));
    EXPECT_EQ(findButton(L"Ok")->getAbsolutePosition(), recti(924, 647, 1086, 710));
    click(L"Help");
    EXPECT_TRUE(editor->isVisible());
    EXPECT_EQ(helpPages, std::vector<std::string>{"Forwarding.hti"});

    // Without a help page there is no Help button, and a form without rows succeeds but leaves no
    // section behind.
    open(L"");
    EXPECT_FALSE(findButton(L"Help"));
    click(L"Ok");
    EXPECT_TRUE(editor->lastSuccess());
    EXPECT_TRUE(file.getSections().empty());
}
