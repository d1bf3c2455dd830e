/*
 * Drives the layout editor with taps and drags in the running program, then compares the
 * configuration file and the notes of the test panels with what the user did. edit() writes the
 * layout to the file, opens the editor from the menu and runs one step per rendered frame until
 * the editor closes; then it reads the file back into layout. Steps are functions made beforehand,
 * which look up texts and buttons only when their frame comes. So a test sets up its panels and
 * onSetup before edit() and inspects layout and notes after it.
 */
#include <gmock/gmock.h>

#include "panels/TestPanels.h"

using namespace irr;
using testing::Contains;
using testing::Not;

namespace {

/// The layout editor, opened from the menu. The lists are at the left, the page shows beside them.
class LayoutEditor : public TestPanels {
protected:
    using Step = std::function<void()>;

    explicit LayoutEditor(core::dimension2du size = {800, 480}) : TestPanels(size) {
        layout.setFromString("major = 3\nminor = 1\n");
        panels.addPanelFactory(0, std::make_unique<Factory>(*this));  // first in the list
    }

    /// Does a step in each frame of the editor, which has to be closed then.
    void edit(std::vector<Step> steps) {
        ASSERT_TRUE(layout.save(file));
        load();
        // The counter goes up before the step runs, so a step during which further frames are
        // drawn isn't started twice. Frames without the editor's heading, as before it opens, use
        // up no step.
        const auto takeStep = [this, steps = std::move(steps), next = 0u](u32) mutable {
            if (!findText(L"actual Panels:")) return;
            if (next < steps.size()) return steps[next++]();
            ADD_FAILURE() << "still open";
            window.device.closeDevice();
        };
        auto* user = new CallbackInsertGUIElement(&window.gui, ElementOptions{}, {.onPostRender = takeStep});
        tapText(L"Setup");
        // The editor runs within this tap. All steps have to be done when it returns, since the
        // element that takes them is removed next.
        tapText(L"Panels");
        user->remove();
        EXPECT_FALSE(findText(L"actual Panels:"));
        // From here on layout holds what is in the file, so a second edit() builds on the result
        // of the first.
        layout = IniFile(file);
    }

    Step send(EMOUSE_INPUT_EVENT kind, core::position2di place) {
        return [=, this] { postMouse(window.device, kind, place); };
    }
    Step tapOn(core::position2di place) {
        return [=, this] { postTap(window.device, place); };
    }
    Step tapOn(const std::wstring& caption) {
        return [=, this] {
            // The search starts at the parent of the heading, so the same caption elsewhere on the
            // screen doesn't count.
            const gui::IGUIElement* button = ::findText(findText(L"actual Panels:")->getParent(), caption);
            ASSERT_TRUE(button) << std::string(caption.begin(), caption.end());
            tapOn(button->getAbsolutePosition().getCenter())();
        };
    }
    Step expectText(const std::wstring& text) {
        return [=, this] { EXPECT_TRUE(findText(text)) << std::string(text.begin(), text.end()); };
    }

    Step expectTextAt(const std::wstring& text, s32 y) {
        return [=, this] { EXPECT_EQ(findText(text)->getAbsolutePosition().getCenter().Y, y); };
    }

    const std::string file = home.path("data/config.ini");
    // Places in the two lists; the rows of the panels are 30 pixels apart.
    const core::position2di firstFactory{50, 60}, firstPanel{300, 60}, secondPanel{300, 90};
};

class HighLayoutEditor : public LayoutEditor {
protected:
    HighLayoutEditor() : LayoutEditor({480, 800}) {}
};

}  // namespace

TEST_F(LayoutEditor, AddsMovesAndSavesPanels) {
    addPanel("old", 1, "0.6 0 1 1");
    // While the form is asked, the editor's own buttons have to be out of sight.
    onSetup = [this](IniFile& ini, const std::string& section) {
        EXPECT_FALSE(findText(L"Add"));
        ini.set(section, "name", "new");
        return true;
    };
    edit({tapOn(L"Add"), tapOn(firstFactory), tapOn(L">"), expectText(L"Page:1"), tapOn(L"Add"),
          expectText(L"Page:0"),
          // The window lies over the panel and has to go aside.
          send(EMIE_LMOUSE_PRESSED_DOWN, {300, 25}), send(EMIE_MOUSE_MOVED, {100, 125}),
          send(EMIE_MOUSE_MOVED, {2, 125}), send(EMIE_LMOUSE_LEFT_UP, {2, 125}), expectTextAt(L"Ok", 454),
          send(EMIE_LMOUSE_PRESSED_DOWN, {250, 90}), send(EMIE_MOUSE_MOVED, {290, 130}),
          send(EMIE_LMOUSE_LEFT_UP, {290, 130}), tapOn(L"Ok")});
    EXPECT_THAT(takeNotes(), Contains("old deleted"));
    // The drag from (250, 90) to (290, 130) shifts the panel from the corner by 40 pixels each
    // way: 40 / 800 = 0.05 and 40 / 449 = 0.0890869, as the panels have 449 rows.
    EXPECT_EQ(layout.get("P1", "ViewPortSX") + " " + layout.get("P1", "ViewPortSY"), "0.05 0.0890869");
    frame();
    // The panel takes half the width and half the height, so it ends at 40 + 400 = 440 and at 40 +
    // 224.5, cut to 264.
    EXPECT_THAT(takeNotes(), Contains("new render 40 40 440 264"));
    tapText(L"Setup");  // that of the new menu
    EXPECT_TRUE(findText(L"Panels"));
}

TEST_F(HighLayoutEditor, KeepsThePlaceBetweenTheBandsOfTheMenu) {
    addPanel("wide", 0, "0 0 1 1");
    addPanel("high", 0, "0.7 0.2 1 0.8", true);
    // The list holds only panels for the current orientation, so its first row is P1. P0 belongs
    // to the wide screen and has to keep its place.
    edit({tapOn(core::position2di{200, 60}), send(EMIE_LMOUSE_PRESSED_DOWN, {400, 350}),
          send(EMIE_MOUSE_MOVED, {400, 430}), tapOn(L"Ok")});
    EXPECT_EQ(layout.get("P1", "ViewPortSX"), "0.7");
    EXPECT_EQ(layout.get("P1", "ViewPortSY"), "0.308401");  // 80 of 738 rows more
    EXPECT_EQ(layout.get("P0", "ViewPortSY"), "0");
}

TEST_F(LayoutEditor, HasNoButtonsOfAPanelOverItsPage) {
    addPanel("list", 0, "0 0 1 1");
    // The step runs in the first frame of the editor, when the panel must already have been told
    // to hide.
    edit({[this] { EXPECT_EQ(takeNotes().back(), "list hide"); }, tapOn(L"Cancel")});
}

TEST_F(LayoutEditor, ChangesOrderAndPages) {
    for (const char* name : {"a", "b", "c"}) addPanel(name, 0, "0 0 1 1");
    // "b" goes to the top, which gives a, c, b, and then to page 1. Back on page 0 the first row
    // is "a", which is removed; the second Remove finds nothing chosen and leaves "c".
    edit({tapOn(secondPanel), tapOn(L"Move to Top"), tapOn(L"PageUp"), expectText(L"Page:1"), tapOn(L"<"),
          tapOn(firstPanel), tapOn(L"Remove"), tapOn(L"Remove"), tapOn(L"Ok")});
    EXPECT_EQ(layout.get("", "PanelCount"), "2");
    EXPECT_EQ(layout.get("P0", "name") + layout.get("P1", "name"), "cb");
    EXPECT_EQ(layout.get("P0", "Page") + layout.get("P1", "Page"), "01");
}

// Under a preset the file keeps each panel's own values. Once the user confirms another value for
// a key of the preset, the preset ends for all: the edited panel gets the choice, and the others,
// even the one for the high screen, get the preset's values written into their sections. A key
// outside the preset, such as "line", leaves it in force. The layout carries over from case to
// case, hence the "long" in the later ones.
TEST_F(LayoutEditor, EndsThePresetFromWhichTheUserDeparts) {
    addPanel("a", 0, "0 0 1 1");
    addPanel("b", 0, "0 0 1 1");
    addPanel("high", 0, "0 0 1 1", true);
    for (const char* section : {"P0", "P1", "P2"}) layout.set(section, "heliports", "own");
    preset = {{"heliports", "preset"}};
    const std::string preferences = home.path("data/preferences.ini");
    struct Case {
        IniFile::Section chosen;
        bool confirmed;
        std::string heliports, line, settings;  // of all three panels, of the first one, in force
    };
    for (const Case& it : {Case{{{"heliports", "mine"}}, false, "own own own", "", "2"},
                           {{}, true, "own own own", "", "2"},
                           {{{"line", "long"}}, true, "own own own", "long", "2"},
                           {{{"heliports", "mine"}}, true, "mine preset preset", "long", "0"},
                           // The same choice after the preset was chosen again: the file is right already.
                           {{{"heliports", "mine"}}, true, "mine preset preset", "long", "0"}}) {
        // A case may leave 0 in the settings, so each one starts from the same preferences. The
        // style is there to show that other keys survive.
        writeBytes(preferences, "settings = 2\nstyle = 1\n");
        onSetup = [&it](IniFile& ini, const std::string& section) {
            EXPECT_EQ(ini.get(section, "heliports"), "preset") << "the form shows what is in force";
            for (const auto& [key, value] : it.chosen) ini.set(section, key, value);
            return it.confirmed;
        };
        edit({tapOn(firstPanel), tapOn(L"Edit"), tapOn(L"Ok")});
        EXPECT_EQ(layout.get("P0", "heliports") + " " + layout.get("P1", "heliports") + " " +
                      layout.get("P2", "heliports"),
                  it.heliports);
        EXPECT_EQ(layout.get("P0", "line"), it.line);
        EXPECT_EQ(IniFile(preferences).get("", "settings"), it.settings);
        EXPECT_EQ(IniFile(preferences).get("", "style"), "1");
    }
}

TEST_F(LayoutEditor, LeavesThePanelsAloneWithoutAChange) {
    addPanel("a", 0, "0 0 1 1");
    addPanel("b", 1, "0 0 1 1");
    // The default onSetup confirms the form without changing anything, so there is no cause to
    // build the panels anew.
    edit({tapOn(firstPanel), tapOn(L"Edit"), tapOn(L"Ok")});
    EXPECT_THAT(takeNotes(), Not(Contains("a deleted")));
}

TEST_F(LayoutEditor, EditsOnlyPanelsThatHaveSettings) {
    addPanel("a", 0, "0 0 1 1");
    addPanel("unknown", 0, "0 0 1 1");
    layout.set("P1", "FactoryIndex", "99");
    const auto expectEdit = [this](bool enabled) {
        return [=, this] { EXPECT_EQ(findText(L"Edit")->isEnabled(), enabled); };
    };
    // This changes the factory's answer while "a" stays chosen, and the button has to follow by
    // the next step.
    const Step loseForm = [this] { hasForm = false; };
    edit({expectEdit(false), tapOn(secondPanel), expectEdit(false), tapOn(firstPanel), expectEdit(true),
          loseForm, expectEdit(false), tapOn(L"Cancel")});
}

TEST_F(LayoutEditor, KeepsPanelsThatNobodyKnows) {
    addPanel("a", 0, "0 0 1 1");
    addPanel("unknown", 0, "0 0 1 1");
    layout.set("P1", "FactoryIndex", "99");
    const IniFile::Sections before = layout.getSections();
    // Edit does nothing for a panel whose factory isn't known. Its section has to come back from
    // the file as it was, with the index 99.
    edit({tapOn(secondPanel), tapOn(L"Edit"), expectText(L"Page:0"), tapOn(L"Ok")});
    EXPECT_EQ(layout.getSections(), before);
}

TEST_F(LayoutEditor, ForgetsWhatIsNotConfirmed) {
    addPanel("a", 0, "0 0 1 1");
    const IniFile::Sections before = layout.getSections();
    const Step turn = [this] { window.resize({480, 800}); };
    const Step goBack = [this] {
        SEvent event = engine::zeroEvent(EET_KEY_INPUT_EVENT);
        event.KeyInput.Key = engine::KeyBrowserBack;
        for (const bool down : {true, false}) {
            event.KeyInput.PressedDown = down;
            window.device.postEventFromUser(event);
        }
    };
    // Each end follows a removal that the editor has already taken in. The turn comes last, as
    // nothing in the loop turns the window back.
    for (const std::vector<Step>& end : {std::vector{tapOn(L"Cancel")}, {goBack}, {turn}}) {
        std::vector<Step> steps{tapOn(firstPanel), tapOn(L"Remove")};
        steps.insert(steps.end(), end.begin(), end.end());
        edit(steps);
        EXPECT_EQ(layout.getSections(), before);
        // Whichever way the editor ends, it has to hand input back to the panels.
        EXPECT_TRUE(panels.isAcceptMessagesEnabled());
        takeNotes();
        move({300, 200});
        EXPECT_THAT(takeNotes(), Contains("a event"));
    }
}

TEST_F(LayoutEditor, TellsWhenItCannotSave) {
    addPanel("a", 0, "0 0 1 1");
    const std::string aside = home.path("aside.ini");
    edit({tapOn(firstPanel), tapOn(L"Remove"),
          [&] {
              // A directory with something in it now stands in the place of the file. Neither a
              // rename nor a plain removal can replace it, so saving fails. This happens while the
              // editor is open, after the layout was read.
              std::filesystem::rename(file, aside);
              std::filesystem::create_directories(file + "/in the way");
          },
          tapOn(L"Ok")});
    // The file that was moved away still counts one panel, so the removal didn't reach it.
    EXPECT_EQ(IniFile(aside).get("", "PanelCount"), "1");
    takeNotes();
    frame();
    EXPECT_THAT(takeNotes(), Not(Contains("a on top 1")));  // on the screen the change counts
    EXPECT_TRUE(isNear(window.pixel(400, 394), 0xFFD60F14));
}

TEST_F(LayoutEditor, LeavesTheFileItsPanelsWhenItCannotSave) {
    addPanel("a", 0, "0 0 1 1");
    addPanel("b", 0, "0 0 1 1");
    const std::string aside = home.path("aside.ini");
    edit({tapOn(firstPanel), tapOn(L"Remove"),
          [&] {
              std::filesystem::rename(file, aside);
              std::filesystem::create_directories(file + "/in the way");
          },
          tapOn(L"Ok")});
    std::filesystem::remove_all(file);
    std::filesystem::rename(aside, file);

    // On the screen "b" is P0, but in the file it is P1. Writing by number alone would put its
    // option into the section of "a", so P0 has to stay without one until OnScreenChanged() brings
    // the screen and the file into line.
    panels.applyToConfiguration();  // the only panel on the screen is "b", by the number of "a"
    EXPECT_EQ(IniFile(file).get("P0", "option"), "");
    panels.OnScreenChanged(IniFile(file));
    panels.applyToConfiguration();
    EXPECT_EQ(IniFile(file).get("P0", "option"), "a's own");
    EXPECT_EQ(IniFile(file).get("P1", "option"), "b's own");
}
