/*
 * Operates the aircraft setup window, the checklist panel and the speed dial by taps, and compares
 * the screen, the aircraft in memory and the saved file. The setup window changes the aircraft in
 * memory at once but writes them only with OK; Cancel restores the saved state. The panel saves
 * its own changes directly, so several tests check that the two don't get in each other's way.
 * Forms are answered through places, which are functions that find the spot to tap once the form
 * is there.
 */
#include <gmock/gmock.h>

#include "aircraft/AircraftManager.h"
#include "foundation/text/LanguageManager.h"
#include "support/Pilot.h"

using namespace irr;
using namespace gui;
using testing::ElementsAre;

class AircraftWindows : public Pilot {
protected:
    // The numbers that `showOnly()` writes as FactoryIndex.
    static constexpr int speedDial = 9, checkListPanel = 13;

    /// Leaves one panel, which fills the screen.
    void showOnly(int factory) {
        IniFile settings(home.path("data/config.ini"));
        settings.setFromString(
            "PanelCount = 1\n[P0]\nPage = 0\nPortrait = 0\nViewPortSX = 0\nViewPortSY = 0\nViewPortTX = 1\n"
            "ViewPortTY = 1\ndeltaDesc = 20\nspeedFallOff = 1\nFactoryIndex = " +
            std::to_string(factory));
        // Saved as well as applied, because tests read this file again when they reload or resize
        // the panel.
        ASSERT_TRUE(settings.save(home.path("data/config.ini")));
        panels.OnScreenChanged(settings);
    }

    /// Writes into the fields of a form, from the first one on.
    Place filling(std::vector<std::wstring> texts, const std::wstring& button) {
        // The texts are copied, since the function is called only after `filling()` has returned.
        // `at()` throws if the form has fewer fields than texts.
        const auto fill = [this, texts] {
            const auto fields = findAll<IGUIEditBox>();
            for (std::size_t i = 0; i < texts.size(); ++i) fields.at(i)->setText(texts[i].c_str());
        };
        return after(fill, at(button));
    }

    /// A line across the upper part of the screen.
    std::vector<u32> look() {
        // Draws first, so the pixels show the latest change.
        frame();
        std::vector<u32> pixels;
        for (int x = 200; x < 600; x += 2) pixels.push_back(window.pixel(x, 110).color);
        return pixels;
    }

    // `list` counts the list boxes in the order in which they are found, so 0 and 1 are the
    // checklists and their items in the checklist panel.
    std::vector<std::wstring> getRows(int list) {
        frame();
        return readRows(*findAll<IGUIListBox>().at(list));
    }

    std::string getCurrentName() { return aircrafts.getAircraft(aircrafts.getCurrentAircraftIndex())->Name; }
    // Reads the file anew with each call and so shows what is saved, not what is in memory.
    IniFile getFile() const { return IniFile(home.path("data/aircrafts.ini")); }

    AircraftManager& aircrafts = *context.aircraftManager;
};

TEST_F(AircraftWindows, AnotherAircraftChangesTheSpeedDialAtOnce) {
    showOnly(speedDial);
    const auto standardDial = look();

    openData(L"Aircraft");
    tapAndAnswer(L"New", {filling({L"Lost"}, L"Cancel")});
    EXPECT_EQ(aircrafts.getAircraftCount(), 1);
    // The name contains a semicolon, a comma and a letter beyond ASCII, which must come through
    // the form and the file unharmed.
    tapAndAnswer(L"New", {filling({L"Cub; \u00fc, 1", L"30", L"35", L"50", L"70", L"90"}, L"Ok")});
    EXPECT_EQ(getCurrentName(), "Cub; \u00fc, 1");
    // The new aircraft exists only in memory so far.
    EXPECT_EQ(getFile().get("", "aircraftCount"), "1") << "not before OK";
    tapText(L"OK");
    EXPECT_EQ(getFile().get("", "currentAircraft"), "1");
    EXPECT_EQ(getFile().get("A1", "Vne"), "90");
    // None of the texts was -1: this is how a speed is stored that nobody has entered.
    EXPECT_EQ(getFile().get("A1", "Vsse"), "-1");
    EXPECT_NE(look(), standardDial);

    openData(L"Aircraft");
    choose(findAll<IGUIComboBox>().at(0), 0);
    tapText(L"OK");
    EXPECT_EQ(getFile().get("", "currentAircraft"), "0");
    // Back at the first aircraft, the dial must look exactly as it did in the beginning.
    EXPECT_EQ(look(), standardDial);
}

TEST_F(AircraftWindows, ChangesSurviveARotationButNotCancel) {
    showOnly(speedDial);
    // The second aircraft has a checklist by which it can be recognised after the first is
    // deleted.
    aircrafts.getAircraft(aircrafts.addAircraft(std::make_unique<Aircraft>()))->createCheckList();
    aircrafts.setCurrentAircraftIndex(0);
    ASSERT_TRUE(aircrafts.saveAircrafts());
    // The state to which leaving the window must return.
    const std::string before = aircrafts.exportData();

    openData(L"Aircraft");
    tapText(L"Delete");
    tapText(L"No");
    EXPECT_EQ(aircrafts.getAircraftCount(), 2);
    tapText(L"Delete");
    // A new language closes the question, and nothing may be deleted without its answer.
    aircrafts.OnLanguageChanged();
    EXPECT_FALSE(findText(L"Yes")) << "a question outlives its window";
    tapText(L"Delete");
    tapText(L"Yes");
    EXPECT_EQ(getCurrentName(), "new aircraft");
    tapText(L"Delete");
    EXPECT_TRUE(isSaid(L"Error: You can not delete the last available aircraft."));
    tap(*at(L"OK")());
    tapAndAnswer(L"Edit", {filling({L"Renamed"}, L"Ok")});
    // The form changes the name and the speeds; the checklist must still be there.
    EXPECT_EQ(aircrafts.getAircraft(0)->getCheckListCount(), 1);

    rotate();
    // The new window shows the changed name although nothing has been saved.
    ASSERT_TRUE(findText(L"Renamed"));
    // The button must lie within the turned screen of 480 by 800.
    EXPECT_TRUE(
        core::recti(0, 0, 480, 800).isPointInside(findText(L"OK")->getAbsolutePosition().LowerRightCorner));
    // The back key works like Cancel: the deleted aircraft returns and the new name is gone.
    type(engine::KeyBrowserBack);
    EXPECT_FALSE(findText(L"Current Aircraft: "));
    EXPECT_EQ(aircrafts.exportData(), before);
}

TEST_F(AircraftWindows, WhatTheSetupWindowMayTakeBackIsSavedByNobodyElse) {
    const auto makeAircraft = [](const std::string& name) {
        auto aircraft = std::make_unique<Aircraft>();
        aircraft->Name = name;
        *aircraft->getCheckList(aircraft->createCheckList()) = {"List of " + name, {"Fuel"}};
        return aircraft;
    };
    aircrafts.removeAircraft(0);
    for (const char* name : {"Cub", "Duo"}) aircrafts.addAircraft(makeAircraft(name));
    aircrafts.setCurrentAircraftIndex(0);
    ASSERT_TRUE(aircrafts.saveAircrafts());
    const std::string before = aircrafts.exportData();
    // Serves only to produce a text for the import; its aircraft never reach this window
    // otherwise.
    AircraftManager others(home.path("none"));
    others.addAircraft(makeAircraft("Elf"));

    showOnly(checkListPanel);
    openData(L"Aircraft");
    tapText(L"Delete");
    tapText(L"Yes");
    ASSERT_EQ(getCurrentName(), "Duo");
    // Saving this removal would also save the deletion of Cub, which can still be cancelled. So
    // the panel doesn't even ask.
    tapText(L"Remove");
    EXPECT_FALSE(isSaid(L"Do you really want"));
    EXPECT_EQ(aircrafts.exportData(), before);
    EXPECT_TRUE(aircrafts.importData(others.exportData(), true));
    // In memory there are Duo and the imported Elf, while the file gets Elf in addition to Cub and
    // Duo. The import is saved without the deletion that is still open.
    EXPECT_EQ(aircrafts.getAircraftCount(), 2);
    EXPECT_EQ(getFile().get("", "aircraftCount"), "3");

    tapText(L"Cancel");
    // Cancel brings back Cub and keeps the import.
    EXPECT_EQ(aircrafts.getAircraftCount(), 3);
    EXPECT_THAT(getRows(0), ElementsAre(L"List of Cub"));
    tapText(L"Remove");
    tapText(L"Yes");
    // With the window closed, the same button works again and empties only the list of the current
    // aircraft.
    EXPECT_EQ(getFile().get("A0", "ListCount"), "0");
    EXPECT_EQ(getFile().get("A1", "ListCount"), "1");
}

TEST_F(AircraftWindows, SpeakTheUsersLanguage) {
    ASSERT_TRUE(lmgr->changeLanguage(1));
    openData(L"Aircraft");
    const Place answer = [this]() -> std::optional<core::position2di> {
        // An empty result means that the form isn't on the screen.
        if (!findText(L"Name des Flugzeugs:")) return {};
        for (const wchar_t* english : {L"Cancel", L"Help", L"Ok"})
            EXPECT_FALSE(findText(english)) << std::string(english, english + 2);
        return at(L"Abbruch")();
    };
    tapAndAnswer(L"\u00c4ndern", {answer});
}

TEST_F(AircraftWindows, ChecklistsAreWrittenReadAndRemovedInTheirPanel) {
    // The new aircraft becomes the current one, so the lists below go to A1.
    aircrafts.addAircraft(std::make_unique<Aircraft>());
    showOnly(checkListPanel);
    constexpr int lists = 0, items = 1;
    const std::wstring hint = L"No checklists yet. Tap New to write one.";

    frame();
    EXPECT_TRUE(findText(hint));
    tapAndAnswer(L"New", {filling({L"Lost", L"x"}, L"Cancel")});
    // Going to the help gives up the form just as Cancel does, so there is still no list.
    tapAndAnswer(L"New", {filling({L"Lost", L"x"}, L"Help"), at(L"Ok")});
    EXPECT_EQ(aircrafts.getAircraft(1)->getCheckListCount(), 0);
    // Empty lines between and after the items are left out.
    tapAndAnswer(L"New", {filling({L"Start", L"Fuel\n\n\nFlaps 10\u00b0\n"}, L"OK")});
    tapAndAnswer(L"New", {filling({L"Landing", L"Gear"}, L"OK")});
    EXPECT_THAT(getRows(lists), ElementsAre(L"Start", L"Landing"));
    EXPECT_THAT(getRows(items), ElementsAre(L"Fuel", L"Flaps 10\u00b0"));
    EXPECT_FALSE(findText(hint));
    // Accepting the form unchanged must write the same items again, separated by a bar in the
    // file.
    tapAndAnswer(L"Edit", {at(L"OK")});
    EXPECT_EQ(getFile().get("A1", "L0"), "Fuel|Flaps 10\u00b0");
    tapText(L"Remove");
    // Builds the panel anew while its question is open. The question must vanish without removing
    // anything.
    panels.reload(IniFile(home.path("data/config.ini")));
    frame();
    EXPECT_FALSE(findText(L"Yes")) << "a question outlives its panel";

    const core::recti list = findAll<IGUIListBox>().at(lists)->getAbsolutePosition();
    // One and a half row heights below the top is the middle of the second row, Landing.
    tap(list.UpperLeftCorner + core::position2di(20, 3 * context.getRecommendedButtonHeight() / 2));
    EXPECT_THAT(getRows(items), ElementsAre(L"Gear"));
    tapText(L"Remove");
    tapText(L"No");
    EXPECT_EQ(getFile().get("A1", "ListCount"), "2");
    tapText(L"Remove");
    tapText(L"Yes");
    EXPECT_EQ(getFile().get("A1", "ListCount"), "1");
    EXPECT_THAT(getRows(lists), ElementsAre(L"Start"));

    // The other aircraft has no checklists, so both lists are empty and the hint returns.
    choose(findAll<IGUIComboBox>().at(0), 0);
    EXPECT_THAT(getRows(lists), ElementsAre());
    EXPECT_THAT(getRows(items), ElementsAre());
    EXPECT_TRUE(findText(hint));
    panels.hideAllPanelGUI();
    EXPECT_FALSE(findText(L"New"));
}

TEST_F(AircraftWindows, ALongChecklistItemIsReadToItsEnd) {
    Aircraft& aircraft = *aircrafts.getAircraft(0);
    aircraft.getCheckList(aircraft.createCheckList())->items = {
        "Fuel selector: fullest tank, quantity checked and enough for the flight", "Flaps"};
    showOnly(checkListPanel);
    // With the full width each item fits into one row.
    EXPECT_EQ(getRows(1).size(), 2u);

    IniFile settings(home.path("data/config.ini"));
    // At 0.6 of the width the long item takes two rows. The second is indented, which tells it
    // from an item of its own.
    settings.set("P0", "ViewPortTX", "0.6");
    panels.OnScreenChanged(settings);
    EXPECT_THAT(
        getRows(1),
        ElementsAre(testing::StartsWith(L"Fuel selector"),
                    testing::AllOf(testing::StartsWith(L"  "), testing::EndsWith(L" flight")), L"Flaps"));
}

TEST_F(AircraftWindows, LongNamesAreReadToTheirEnds) {
    Aircraft& aircraft = *aircrafts.getAircraft(0);
    aircraft.Name = "The club's old two-seater with the long wings and the new engine D-KABC";
    for (const char* name : {"Engine failure right after the take-off", "Landing"})
        *aircraft.getCheckList(aircraft.createCheckList()) = {name, {name}};
    showOnly(checkListPanel);
    const auto names = getRows(0);
    ASSERT_GT(names.size(), 2u);
    // Landing takes the last row, so the one before it must hold the end of the long name.
    EXPECT_THAT(names[names.size() - 2], testing::EndsWith(L"take-off"));

    const auto tapRow = [this](std::size_t row) {
        // The middle of a row: for row 1 this is 3/2 of the row height.
        const s32 y = static_cast<s32>(2 * row + 1) * context.getRecommendedButtonHeight() / 2;
        tap(findAll<IGUIListBox>().at(0)->getAbsolutePosition().UpperLeftCorner + core::position2di(20, y));
    };
    tapRow(names.size() - 1);
    EXPECT_THAT(getRows(1), ElementsAre(L"Landing"));
    // Row 1 is a continuation of the first name. Tapping it must choose the whole checklist, which
    // is then the one removed.
    tapRow(1);
    tapText(L"Remove");
    tapText(L"Yes");
    EXPECT_THAT(getRows(0), ElementsAre(L"Landing"));

    IGUIComboBox* const box = findAll<IGUIComboBox>().at(0);
    // A name too long for the closed box is shortened in its middle, so that both the beginning
    // and the registration at the end can be read.
    EXPECT_THAT(std::wstring(findAll<IGUIStaticText>(box).at(0)->getText()),
                testing::AllOf(testing::StartsWith(L"The club"), testing::EndsWith(L"D-KABC"),
                               testing::SizeIs(testing::Lt(aircraft.Name.size()))));
    tap(box);
    // Opened, the list may be wider than the box, so that the name fits, but must not reach beyond
    // the screen.
    const core::recti opened = findAll<IGUIListBox>(box).at(0)->getAbsolutePosition();
    EXPECT_GT(opened.getWidth(),
              static_cast<s32>(window.gui.getSkin()->getFont()->getDimension(box->getText()).Width));
    EXPECT_LE(opened.LowerRightCorner.X, context.getScreenWidth());
}
