/*
 * Drives the location dialog with clicks at fixed pixel positions and checks which place it
 * reports for each kind of data. Events from the test window's device go through the fixture's
 * OnEvent to the dialog, and processEvent returns true once the choice is confirmed. Tests that
 * call deselect() start from empty boxes; otherwise the first place is already chosen in each box.
 */
#include "shell/system/LocationDialog.h"

#include "foundation/text/IniFile.h"
#include "support/TestWindow.h"
#include "support/reading.h"

using namespace irr;

namespace {

class Locations : public testing::Test, private IEventReceiver {
protected:
    Locations() { window.device.setEventReceiver(this); }

    void click(s32 x, s32 y) {
        window.click({x, y});
        window.device.run();
    }

    const IniFile layout{AURILON_HOME "/media/GUI/location.gui"};
    const std::vector<MountPoint> places{{"My stick", "/media/my stick", 31470000000, 32000000000},
                                         {"User home: /home/me", "/home/me", 5000000000, 120000000000}};
    TestWindow window;
    // Must stay below layout, places and window: members are built in the order of their
    // declaration, and the dialog is built from these three.
    LocationDialog dialog{window.device, layout, places};
    bool confirmed = false;

private:
    bool OnEvent(const SEvent& event) override {
        engine::fitOpenComboBox(event);
        // Keeps a confirmation that came once; a plain assignment would lose it at the next event.
        confirmed |= dialog.processEvent(event);
        return false;
    }
};

}  // namespace

TEST_F(Locations, AreChosenOneByOne) {
    ASSERT_TRUE(dialog.isComplete());
    const auto freeTerrainSpace = [this] {
        return std::wstring(window.gui.getRootGUIElement()->getElementFromPoint({550, 180})->getText());
    };
    EXPECT_EQ(freeTerrainSpace(), L"31.47GB free of 32.00GB");
    click(395, 213);  // the box for terrain
    click(395, 290);  // the second place in its list
    EXPECT_EQ(freeTerrainSpace(), L"5.00GB free of 120.00GB");
    EXPECT_FALSE(confirmed);
    click(395, 440);  // "OK"
    EXPECT_TRUE(confirmed);

    const LocationDialog::Choice choice = dialog.getChoice();
    EXPECT_EQ(choice.terrain, "/home/me");
    for (const std::string& other : {choice.logs, choice.images, choice.charts})
        EXPECT_EQ(other, "/media/my stick");
}

TEST_F(Locations, AreAskedForUntilEachBoxHasOne) {
    dialog.deselect();
    EXPECT_EQ(dialog.getChoice().logs, "/media/my stick") << "for a window that is closed now";
    gui::IGUIElement& root = *window.gui.getRootGUIElement();
    // Each round leaves one box fewer empty: "OK" is refused with a message, the last visible
    // button closes that message, and the box gets the second place. Only after the last round is
    // "OK" accepted.
    for (gui::IGUIComboBox* box : findVisible<gui::IGUIComboBox>(root)) {
        click(395, 440);  // "OK"
        EXPECT_FALSE(confirmed);
        ASSERT_TRUE(isSaidIn(root, L"Please select a location."));
        engine::pressButton(*findVisible<gui::IGUIButton>(root).back());
        box->setSelected(1);
    }
    click(395, 440);
    EXPECT_TRUE(confirmed);
    EXPECT_EQ(dialog.getChoice().logs, "/home/me");
}

TEST_F(Locations, ArePreselectedWhereTheyAreKnown) {
    dialog.deselect();
    dialog.select(
        {.logs = "/home/me", .terrain = "", .images = "/media/elsewhere", .charts = "/media/my stick"});
    std::vector<s32> selected;
    for (const auto* box : findVisible<gui::IGUIComboBox>(*window.gui.getRootGUIElement()))
        selected.push_back(box->getSelected());
    // Index 0 is "/media/my stick", so the top box is for charts, and index 1 is "/home/me", so
    // the bottom one is for logs. An empty path and a place that isn't in the list both leave
    // their box at -1.
    EXPECT_EQ(selected, (std::vector<s32>{0, -1, -1, 1})) << "from top to bottom";
}

TEST_F(Locations, StayChosenInADialogForAnotherScreen) {
    click(395, 213);
    click(395, 290);
    window.resize({480, 800});
    LocationDialog fitting(window.device, layout, places);
    fitting.takeChoiceFrom(dialog);
    EXPECT_EQ(fitting.getChoice().terrain, "/home/me");
    EXPECT_EQ(fitting.getChoice().logs, "/media/my stick");
}

TEST_F(Locations, NeedTheirWholeLayout) {
    for (const char* id : {"okButton", "chartBox", "logFreeText"}) {
        IniFile damaged = layout;
        // Ids are values within sections, so the section that holds the Id is searched for and
        // only its Id is replaced.
        for (const auto& [name, section] : layout.getSections())
            if (layout.get(name, "Id") == id) damaged.set(name, "Id", "another");
        EXPECT_FALSE(LocationDialog(window.device, damaged, places).isComplete()) << id;
    }
    EXPECT_FALSE(LocationDialog(window.device, IniFile(), places).isComplete());
}
