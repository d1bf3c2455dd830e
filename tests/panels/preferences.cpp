/*
 * Checks how the preferred profile and style get from preferences.ini or the dialog to the panels.
 * The fixture loads a layout with one panel, whose notes tell which settings it was given;
 * takeNotes collects them, and what a test compares are the notes since the last call.
 */
#include "panels/preferences.h"

#include <gmock/gmock.h>

#include "panels/TestPanels.h"

using testing::Contains;
using testing::ElementsAre;

class Preferences : public TestPanels {
protected:
    Preferences() {
        addPanel("map", 0, "0 0 1 1");
        load();
    }
    const std::string file = home.path("data/preferences.ini");
};

TEST_F(Preferences, AreGivenToEachNewLayout) {
    setProfilePreference(context, IPanel::VFR);
    // Storing the preference leaves the present panels alone; the next layout brings it to them.
    EXPECT_TRUE(takeNotes().empty());
    panels.OnScreenChanged(layout);
    EXPECT_THAT(takeNotes(), ElementsAre("map deleted", "map settings 2"));
    EXPECT_EQ(IniFile(file).get("", "style"), "0");

    // Both numbers are out of range; they come out as 4 and 2.
    writeBytes(file, "settings = 7\nstyle = 9\n");
    panels.OnScreenChanged(layout);
    EXPECT_THAT(takeNotes(), Contains("map settings 4"));
    EXPECT_EQ(context.getStyle2D(), 2);
}

TEST_F(Preferences, EndOnAllPanelsAtOnce) {
    // An upright panel, which is not on the present screen but must be saved as well.
    addPanel("high", 0, "0 0 1 1", true);
    const std::string configuration = home.path("data/config.ini");
    ASSERT_TRUE(layout.save(configuration));
    preset = {{"heliports", "preset"}};
    setProfilePreference(context, IPanel::VFR);
    Panel panel(*this, "map");
    saveAsCustomProfile(context, panel, false);
    // The options are now in the layout itself, so no profile may be laid over them.
    EXPECT_EQ(getProfilePreference(context), IPanel::Default);
    const IniFile saved(configuration);
    EXPECT_EQ(saved.get("P0", "option"), "map's own");
    EXPECT_EQ(saved.get("P1", "heliports"), "preset") << "it would change when the screen is turned";
}

TEST_F(Preferences, AreAskedForOnce) {
    // As on the first start, when nothing has been chosen yet.
    std::filesystem::remove(file);
    startPreferenceDialog(context, true, true);
    EXPECT_TRUE(takeNotes().empty());

    tapInDialog({L"Gliders", L"Light"});
    startPreferenceDialog(context, true, false);
    EXPECT_THAT(takeNotes(), ElementsAre("map settings 1"));
    EXPECT_EQ(context.getStyle2D(), 1);
    EXPECT_TRUE(findText(L"Welcome to Aurilon"));
    tapText(L"OK");
    EXPECT_FALSE(findText(L"Welcome to Aurilon"));
    // Discards earlier notes, so that the next check sees just the second start.
    takeNotes();
    startPreferenceDialog(context, true, false);
    // With the answers on file there is no dialog, but the settings are still applied.
    EXPECT_THAT(takeNotes(), ElementsAre("map settings 1"));
    EXPECT_FALSE(findText(L"OK"));

    // From the menu the dialog appears although there are answers, and the new ones replace them.
    tapInDialog({L"IFR, high airways", L"Dark"});
    tapText(L"Setup");
    tapText(L"Preferences");
    EXPECT_EQ(readBytes(file), "settings = 4\nstyle = 0\n\n");
    EXPECT_FALSE(findText(L"Welcome to Aurilon"));
}
