/*
 * Opens the manual from the menu, from a settings form and straight through the panels, then
 * checks what is drawn and who gets the input while it is open and once it is closed. Where the
 * form's run blocks the test, a callback after each rendered frame does the pressing instead.
 * Pictures are judged by single pixels, so a frame has to be drawn before they are read.
 */
#include "panels/HelpManual.h"

#include <gmock/gmock.h>

#include "panels/TestPanels.h"
#include "shell/IniEditor.h"

using namespace irr;
using testing::AnyOf, testing::Contains, testing::Each;

class Manual : public TestPanels {
protected:
    Manual() {
        addPanel("map", 0, "0 0 1 1");
        load();
    }

    void openFromMenu() {
        tapText(L"Setup");
        tapText(L"Help");
    }

    void pressText(const wchar_t* caption) {
        // Does nothing while no such text is there, so a callback may try it in each frame until
        // the button has appeared.
        if (gui::IGUIElement* button = findText(caption)) engine::pressButton(*button);
    }

    void finishTurning() {
        // The turn is worked off over several updates if need be; checks made before this returns
        // could still meet the old screen.
        while (context.yieldAndUpdate() != 1) {
        }
    }

    /// Also in those of dialogs.
    void inEachFrame(std::function<void()> action) {
        new CallbackInsertGUIElement(&window.gui, ElementOptions{},
                                     {.onPostRender = [action = std::move(action)](u32) { action(); }});
    }
};

TEST_F(Manual, HidesPanelsAndMenuUntilItIsClosed) {
    openFromMenu();
    ASSERT_TRUE(panels.isManualVisible());
    // Empties the notes, so that the check below sees just what follows. A render note of the map
    // would fail it, no note at all would pass.
    takeNotes();
    frame();
    tap({400, 200});
    type(KEY_F2);
    EXPECT_THAT(takeNotes(), Each(AnyOf("map event", "map back")));  // of the key
    EXPECT_TRUE(panels.isManualVisible());

    tapText(L"Ok");
    EXPECT_FALSE(panels.isManualVisible());
    EXPECT_EQ(window.gui.getFocus(), nullptr);
    takeNotes();
    frame();
    EXPECT_THAT(takeNotes(), Contains("map render 0 0 800 449"));
}

TEST_F(Manual, IsClosedByTheBackKeyWhichThenWorksAsBefore) {
    gui::IGUIElement* before = window.gui.addButton({0, 0, 10, 10});
    context.eventReceiver->setBackButton(before);
    panels.setManualVisible();
    // Opening it twice must not make the manual's own button the one to be restored, or the check
    // for the earlier button would fail.
    panels.setManualVisible();
    type(engine::KeyBrowserBack);
    EXPECT_FALSE(panels.isManualVisible());
    EXPECT_EQ(context.eventReceiver->getBackButton(), before);

    // The earlier button is gone before the manual opens, so closing must leave no back button at
    // all, and the key has to cope with that.
    before->remove();  // with its dialog
    panels.setManualVisible();
    tapText(L"Ok");
    EXPECT_FALSE(panels.isManualVisible());
    type(engine::KeyBrowserBack);
    EXPECT_EQ(context.eventReceiver->getBackButton(), nullptr);
}

TEST_F(Manual, OpensFromSettingsAndLeadsBackToThem) {
    IniEditor editor(context, "S", L"i,Number:,12,INT;", "GeneralSetup.hti");
    bool shown = false;
    // Goes on by one step per frame: Help opens the manual, its back button closes it, and Cancel
    // then ends the form, which makes run return false.
    inEachFrame([&] {
        if (!panels.isManualVisible()) {
            pressText(shown ? L"Cancel" : L"Help");
            return;
        }
        shown = true;
        EXPECT_FALSE(panels.isAcceptMessagesEnabled());
        engine::pressButton(*context.eventReceiver->getBackButton());
    });
    IniFile settings;
    EXPECT_FALSE(editor.run(settings));
    EXPECT_TRUE(shown);
    EXPECT_FALSE(panels.isManualVisible());
    EXPECT_TRUE(panels.isAcceptMessagesEnabled());
}

TEST_F(Manual, ClosesWithTheFormWhenTheScreenIsTurned) {
    IniEditor editor(context, "S", L"i,Number:,12,INT;", "GeneralSetup.hti");
    bool turned = false;
    inEachFrame([&] {
        if (!panels.isManualVisible())
            pressText(L"Help");
        else if (!std::exchange(turned, true))
            window.resize({480, 800});
    });
    IniFile settings;
    EXPECT_FALSE(editor.run(settings));
    EXPECT_TRUE(turned);
    finishTurning();
    EXPECT_FALSE(panels.isManualVisible());
}

TEST_F(Manual, FitsEachScreen) {
    openFromMenu();
    window.resize({480, 800});
    finishTurning();
    EXPECT_FALSE(panels.isManualVisible());
    panels.setManualVisible();
    frame();
    // Centred on the new width, as (201 + 279) / 2 = 240, and ending 10 above the lower edge of
    // 800.
    EXPECT_EQ(findText(L"Ok")->getAbsolutePosition(), core::recti(201, 759, 279, 790));
    tapText(L"Ok");
    EXPECT_FALSE(panels.isManualVisible());
}

TEST_F(Manual, CanBeReadInAllColors) {
    for (const char* mode : {"Light", "Dark"}) {
        layout.set("", "skinMode", mode);
        panels.loadPanelSettingsFromIni(layout, nullptr, false, false);
        panels.setManualVisible();
        frame();
        const video::SColor paper = window.pixel(30, 400);
        int letters = 0;  // pixels that stand out from the paper
        for (s32 x = 20; x < 400; ++x) {
            for (s32 y = 50; y < 100; ++y) {
                const video::SColor pixel = window.pixel(x, y);
                // The averages are made signed before they are subtracted, as letters may be
                // darker or lighter than the paper depending on the mode.
                if (std::abs(int(pixel.getAverage()) - int(paper.getAverage())) > 100) ++letters;
            }
        }
        EXPECT_GT(letters, 100) << mode;
    }
}

TEST_F(Manual, KeepsItsTextClearOfFrameAndInstruments) {
    panels.gotoManualPage("TouchScreen.hti");
    panels.setManualVisible();
    const auto hasLetters = [this](const core::recti& place) {
        frame();
        // The upper left pixel serves as paper, so each place has to begin on a spot without
        // letters. Not every pixel is looked at, which is enough to hit a line of text.
        const video::SColor paper = window.pixel(place.UpperLeftCorner.X, place.UpperLeftCorner.Y);
        for (s32 x = place.UpperLeftCorner.X; x < place.LowerRightCorner.X; x += 2)
            for (s32 y = place.UpperLeftCorner.Y; y < place.LowerRightCorner.Y; y += 3)
                if (!isNear(window.pixel(x, y), paper)) return true;
        return false;
    };
    // The large instruments begin at x 519, and the text stays left of that even below them. Small
    // ones begin at x 652, which frees this place.
    const core::recti belowInstruments(519, 200, 600, 400);
    EXPECT_FALSE(hasLetters({16, 60, 22, 400}));
    EXPECT_FALSE(hasLetters(belowInstruments));
    tap({700, 100});  // which makes them smaller
    EXPECT_TRUE(hasLetters(belowInstruments));
}

TEST_F(Manual, GoesBackToItsStartWhenMemoryRunsShort) {
    const auto getPicture = [this] {
        frame();
        std::vector<u32> pixels;
        // One row of pixels is enough to tell the two pages apart.
        for (s32 x = 20; x < 400; ++x) pixels.push_back(window.pixel(x, 60).color);
        return pixels;
    };
    panels.setManualVisible();
    const auto start = getPicture();
    panels.gotoManualPage("TouchScreen.hti");
    EXPECT_NE(getPicture(), start);

    SEvent event = engine::zeroEvent(EET_USER_EVENT);
    event.UserEvent.UserData1 = EventReceiver::MustFreeMemory;
    window.device.postEventFromUser(event);
    EXPECT_EQ(getPicture(), start);
}

TEST_F(Manual, ShowsOtherPagesInABox) {
    panels.gotoAMLManualPage("missing.aml");
    // This button says OK in capitals, unlike the Ok of the manual.
    tapText(L"OK");
    EXPECT_FALSE(findText(L"OK"));
}
