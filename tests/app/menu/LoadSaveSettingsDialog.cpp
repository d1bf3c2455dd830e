/*
 * Saves, loads and resets whole settings profiles through the dialogs on the screen and checks
 * what then stands in the files and which panels were rebuilt. The tests queue their taps with
 * tapInDialog first, because save, load and reset run the dialog themselves. Results are read from
 * config.ini and preferences.ini, from the notes that the test panels leave, and from error texts.
 */
#include "app/menu/LoadSaveSettingsDialog.h"

#include <gmock/gmock.h>

#include "panels/TestPanels.h"
#include "shell/system/defaultSettings.h"

using testing::Contains;
using testing::IsEmpty;

class SettingsProfiles : public TestPanels {
protected:
    SettingsProfiles() {
        layout = IniFile(file);
        // Zeroed before the panel is added, so that the panels of the stored file are not counted
        // beside mine.
        layout.set("", "PanelCount", "0");
        addPanel("mine", 0, "0 0 1 1");
        EXPECT_TRUE(layout.save(file));
        load();
    }

    const std::string file = home.path("data/config.ini"), profile = context.getPath("Logs/profile.ini");
    const LoadSaveSettingsDialog profiles{context};
};

TEST_F(SettingsProfiles, BringBackWhatWasSaved) {
    const std::string preferences = home.path("data/preferences.ini");
    writeBytes(preferences, "settings = 2\nstyle = 1\n");
    tapInDialog({L"Save"});
    profiles.save();
    const std::string saved = readBytes(file);

    // Both files are changed and the panels rebuilt, so that the load has something to undo: mine
    // is now other, and the preferences 2 and 1 have become 3 and 0.
    layout.set("P0", "name", "other");
    ASSERT_TRUE(layout.save(file));
    writeBytes(preferences, "settings = 3\nstyle = 0\n");
    panels.OnScreenChanged(layout);
    // Drops the notes made so far; those read below stem from the load alone.
    takeNotes();
    tapInDialog({L"profile.ini", L"Open"});
    profiles.load();
    EXPECT_EQ(readBytes(file), saved);
    // Joined, the restored values 2 and 1 read 21, while the changed ones would give 30.
    EXPECT_EQ(IniFile(preferences).get("", "settings") + IniFile(preferences).get("", "style"), "21");
    const std::vector<std::string> notes = takeNotes();
    EXPECT_THAT(notes, Contains("other deleted"));
    EXPECT_THAT(notes, Contains("mine settings 2"));
    frame();
    EXPECT_THAT(takeNotes(), Contains("mine on top 1"));
}

TEST_F(SettingsProfiles, OfEarlierTimesLeaveThePreferences) {
    writeBytes(home.path("data/preferences.ini"), "settings = 3\nstyle = 1\n");
    // A bare copy of config.ini carries no preferences, unlike a file written by save(), so the
    // stored 3 has to stay in force.
    writeBytes(profile, readBytes(file));
    tapInDialog({L"profile.ini", L"Open"});
    profiles.load();
    EXPECT_THAT(takeNotes(), Contains("mine settings 3"));
}

TEST_F(SettingsProfiles, NeverReplaceTheProgramsOwnFiles) {
    const std::filesystem::path logs = std::filesystem::path(profile).parent_path();
    std::filesystem::remove_all(logs);
    // The profile folder becomes a link to the data folder: profile.ini would land beside
    // config.ini although its path still says Logs, so comparing the paths as text would not be
    // enough.
    std::filesystem::create_directory_symlink(home.path("data"), logs);
    tapInDialog({L"Save"});
    profiles.save();
    EXPECT_TRUE(findText(L"Error: This folder is for the program's own files."));
    EXPECT_FALSE(std::filesystem::exists(home.path("data/profile.ini")));
}

TEST_F(SettingsProfiles, AreNothingElse) {
    writeBytes(profile, "major = 3\nminor = 0\n");
    const std::string before = readBytes(file);
    tapInDialog({L"profile.ini", L"Open"});
    profiles.load();
    EXPECT_TRUE(findText(L"Error: This file holds no settings of this version."));
    EXPECT_EQ(readBytes(file), before);
    // No notes means that no panel was deleted or given settings, so the file was turned down
    // before anything was rebuilt.
    EXPECT_THAT(takeNotes(), IsEmpty());
}

TEST_F(SettingsProfiles, LeaveAllAsItIsWithoutAChoice) {
    const std::string before = readBytes(file);
    tapInDialog({L"Cancel"});
    profiles.save();
    EXPECT_FALSE(std::filesystem::exists(profile));
    // No tap is queued for this load; the change of the window's size has to end the dialog
    // without an answer.
    window.resize({480, 800});
    profiles.load();
    EXPECT_FALSE(findText(L"Open"));
    EXPECT_EQ(readBytes(file), before);
}

TEST_F(SettingsProfiles, GoBackToTheBeginning) {
    tapInDialog({L"Stratux or Compatible\nGDL90 Device"});
    profiles.reset();
    EXPECT_EQ(IniFile(file).get("", "PanelCount"), getStandardConfig().get("", "PanelCount"));
    EXPECT_THAT(takeNotes(), Contains("mine deleted"));
}
