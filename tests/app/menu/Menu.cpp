/*
 * Works the main menu by taps, keys and turns of the screen, and checks its place, its lists and
 * windows, and the pages and settings they change. MainMenu loads three pages with one panel each,
 * named 0, 1 and 2, whose notes tell when a panel was hidden or deleted. Taps and keys act on the
 * gui, but pixels are right only after a frame is drawn, so the tests call frame() before they
 * look at colours. The EndOfTheProgram tests leave something open on purpose, so that the program
 * has to end around it.
 */
#include "app/menu/Menu.h"

#include <gmock/gmock.h>

#include "foundation/text/LanguageManager.h"
#include "foundation/text/UnitConverter.h"
#include "panels/TestPanels.h"
#include "panels/reloadPanels.h"
#include "sensors/core/SensorManager.h"
#include "sensors/core/TestSensor.h"
#include "support/reading.h"

using namespace irr;
using testing::Contains;
using testing::Not;

class MainMenu : public TestPanels {
protected:
    MainMenu() {
        for (const int page : {0, 1, 2}) addPanel(std::to_string(page), page, "0 0 1 1");
        load();
    }
};

TEST_F(MainMenu, LeavesThePanelsTheirArea) {
    // Ten buttons of 80 pixels share one row of 31 at the bottom, so the panels end at 449 of 480.
    // Upright there are two rows of five buttons, 96 wide, one at the top and one at the bottom,
    // which leaves the panels 31 to 769.
    EXPECT_EQ(context.getPanelArea(), core::recti(0, 0, 800, 449));
    EXPECT_EQ(findText(L"Setup")->getAbsolutePosition(), core::recti(720, 449, 800, 480));
    window.resize({480, 800});
    while (context.yieldAndUpdate() != 1) {
    }
    EXPECT_EQ(context.getPanelArea(), core::recti(0, 31, 480, 769));
    EXPECT_EQ(findText(L"Setup")->getAbsolutePosition(), core::recti(384, 769, 480, 800));
    EXPECT_EQ(findText(L">")->getParent()->getAbsolutePosition(), core::recti(96, 0, 192, 31));
}

TEST_F(MainMenu, TurnsPages) {
    // The left arrow wraps round from page 0 to the last page, 2, and the right arrow leads from
    // there back to 0.
    tap({40, 465});
    EXPECT_EQ(panels.getCurrentPage(), 2);
    // A button that kept the focus would be offered the F2 below before anything else.
    EXPECT_EQ(window.gui.getFocus(), nullptr);
    tap({120, 465});
    EXPECT_EQ(panels.getCurrentPage(), 0);
    type(KEY_F2);
    EXPECT_EQ(panels.getCurrentPage(), 1);

    frame();
    // The two arrow buttons span 0 to 80 and 80 to 160, and each shows a preview beside its arrow.
    EXPECT_EQ(window.pixel(50, 465), previewColor);
    EXPECT_EQ(window.pixel(110, 465), previewColor);
    EXPECT_NE(window.pixel(15, 465), previewColor);  // the arrow
}

TEST_F(MainMenu, NamesItsButtonsInWordsThatFit) {
    for (const wchar_t* caption :
         {L"Go to", L"Plan", L"Altimeter", L"Weather", L"Sensors", L"Calib.", L"Data", L"Setup"}) {
        const gui::IGUIElement* button = findText(caption);
        ASSERT_TRUE(button);
        // On a button of 80 pixels the caption must be narrower than 74. The cast keeps the
        // comparison signed, since the font returns an unsigned width.
        EXPECT_LT(int(context.skin->getFont()->getDimension(caption).Width),
                  button->getAbsolutePosition().getWidth() - 6);
    }
}

TEST_F(MainMenu, LeavesMessagesRoomBesideItsWindows) {
    struct Case {
        std::vector<std::wstring> way;
        const wchar_t* inside;
    };
    panels.setMessage(this, L"Traffic\nMore traffic", PanelManager::YELLOW, -1);
    for (const Case& it : {Case{{L"Plan"}, L"Saved plans"}, Case{{L"Altimeter"}, L"Use this pressure"},
                           Case{{L"Setup"}, L"General Setup"}, Case{{L"Setup", L"Exit"}, L"Cancel"}}) {
        for (const std::wstring& caption : it.way) tapText(caption);
        const gui::IGUIElement* element = findText(it.inside);
        ASSERT_TRUE(element);
        while (element->getType() != gui::EGUIET_WINDOW) element = element->getParent();
        for (int i = 0; i < 2; ++i) frame();  // messages wait until the window has come to rest
        int beside = 0, over = 0;
        // Looks at every fifth pixel of the panels' area, 160 by 90 points, and counts the yellow
        // ones apart by whether they lie inside the window. More than 40 points beside it stand
        // for about 1000 yellow pixels, so the message is really drawn there and not merely absent
        // from the window.
        for (int x = 0; x < 800; x += 5)
            for (int y = 0; y < 449; y += 5) {
                const video::SColor color = window.pixel(x, y);
                // White also has much red and green but fails on its blue, so light text and
                // frames do not count as message.
                const bool isYellow =
                    std::min(color.getRed(), color.getGreen()) > 190 && color.getBlue() < 70;
                (element->getAbsolutePosition().isPointInside({x, y}) ? over : beside) += isYellow;
            }
        EXPECT_GT(beside, 40) << std::string(it.way.back().begin(), it.way.back().end());
        EXPECT_EQ(over, 0) << std::string(it.way.back().begin(), it.way.back().end());
        // Closes the window, so that the next case finds the menu's buttons within reach again.
        type(KEY_ESCAPE);
    }
}

TEST_F(MainMenu, CannotBeReachedUnderADialog) {
    gui::IGUIWindow* dialog = window.gui.addWindow({0, 0, 800, 480});
    type(KEY_F2);
    type(KEY_F10);
    EXPECT_EQ(panels.getCurrentPage(), 0);
    EXPECT_FALSE(findText(L"General Setup"));
    frame();
    EXPECT_NE(window.pixel(50, 465), previewColor);

    dialog->remove();
    // The second argument makes the window modal: it covers only 100 by 100 pixels and the menu
    // stays in sight, yet no key may reach it.
    window.gui.addWindow({100, 100, 200, 200}, true);
    type(KEY_F2);
    EXPECT_EQ(panels.getCurrentPage(), 0);
    frame();
    // Red and blue are halved from FF to 7F, while the alpha value stays full.
    constexpr u32 dimmedPreviewColor = 0xFF7F007F;
    EXPECT_TRUE(isNear(window.pixel(50, 465), dimmedPreviewColor)) << "it can still be seen";
}

TEST_F(MainMenu, IsDimmedWhileItDoesNothing) {
    // This point lies just inside the corner of the Setup button, which begins at 720, 449, so
    // that it shows the button's ground and not its caption.
    const auto getBrightness = [this] { return window.pixel(725, 455).getLuminance(); };
    frame();
    const float bright = getBrightness();
    const auto expectDimmed = [&] { EXPECT_LT(getBrightness(), 0.7f * bright); };
    tapText(L"Setup");
    frame();
    expectDimmed();
    type(KEY_ESCAPE);

    for (const auto& [list, row] : {std::pair(L"Data", L"User data"), {L"Setup", L"Panels"}}) {
        tapPlacesInDialog(window,
                          {[frames = 0, cancel = after(expectDimmed, placeOf(window, L"Cancel"))]() mutable {
                              // The first four calls give no place to tap, so several frames pass
                              // with the dialog open. Only then does expectDimmed measure the
                              // button, just before Cancel is tapped. The lambda is mutable
                              // because it keeps the count itself.
                              return ++frames > 4 ? cancel() : std::nullopt;
                          }});
        tapText(list);
        tapText(row);
        frame();
        EXPECT_EQ(getBrightness(), bright);
    }
}

TEST_F(MainMenu, OpensAndClosesItsLists) {
    // The second round shows that closing a list leaves the menu fit to open it again.
    for (int i = 0; i < 2; ++i) {
        tapText(L"Setup");
        EXPECT_TRUE(findText(L"Exit"));
        EXPECT_THAT(takeNotes(), Contains("0 hide"));
        tap({10, 10});
        EXPECT_FALSE(findText(L"Exit"));
    }
    tapText(L"Setup");
    panels.OnScreenChanged(layout);
    EXPECT_FALSE(findText(L"Exit"));
}

TEST_F(MainMenu, ClosesItsListsByKeys) {
    // F10 opens the list and, in the last round, has to close it as well.
    for (const EKEY_CODE key : {KEY_ESCAPE, engine::KeyBrowserBack, KEY_F10}) {
        type(KEY_F10);
        frame();
        ASSERT_TRUE(findText(L"General Setup"));
        type(key);
        EXPECT_FALSE(findText(L"General Setup")) << key;
    }
}

TEST_F(MainMenu, KeepsOneWindowOpen) {
    type(KEY_F5);
    EXPECT_TRUE(findText(L"Use this pressure"));
    tapText(L"Setup");
    EXPECT_FALSE(findText(L"Use this pressure"));
}

TEST_F(MainMenu, SurvivesATurnOfTheScreenWhateverIsOpen) {
    using Way = std::vector<std::wstring>;
    const Way ways[] = {{L"General Setup"},
                        {L"Panels"},
                        {L"Forwarding"},
                        {L"Forwarding", L"Add LogFile"},
                        {L"Settings Profiles", L"Save"},
                        {L"Settings Profiles", L"Load"},
                        {L"Settings Profiles", L"Reset to defaults"},
                        {L"Hardware Buttons"},
                        {L"Language"},
                        {L"Wi-Fi"},
                        {L"Help"},
                        {L"Exit"}};
    for (const Way& way : ways) {
        SCOPED_TRACE(std::string(way.back().begin(), way.back().end()));
        tapText(L"Setup");
        if (way.size() > 1) tapText(way.front());
        // Taken anew in each round, so the screen turns from 800 by 480 to 480 by 800 and back
        // again in the next.
        const core::dimension2du turned(context.getScreenHeight(), context.getScreenWidth());
        const auto turn = [&, frames = 0](u32) mutable {
            if (++frames == 2) window.resize(turned);  // the first one is that before the tap
        };
        // The turn has to come from within the drawing: some rows run a dialog inside tapText, and
        // until that returns no later line of the test could resize the window.
        auto* user = new CallbackInsertGUIElement(&window.gui, ElementOptions{}, {.onPostRender = turn});
        tapText(way.back());
        // Draws at least once, so that the second frame and with it the turn also come for rows
        // whose tap returns at once.
        do frame();
        while (context.yieldAndUpdate() != 1);
        // The callback refers to variables of this round and must not be called after it.
        user->remove();

        EXPECT_EQ(context.getScreenWidth(), static_cast<int>(turned.Width));
        // A dialog that held off the resize has to give up its lock when it closes, or later turns
        // would have no effect.
        EXPECT_FALSE(context.isResizeLocked());
        frame();
        gui::IGUIElement* setUp = findText(L"Setup");
        ASSERT_TRUE(setUp);
        const core::position2di middle = setUp->getAbsolutePosition().getCenter();
        // Anything still open above the menu, even if invisible, would be found here in place of
        // the button.
        EXPECT_EQ(window.gui.getRootGUIElement()->getElementFromPoint(middle), setUp);
    }
}

TEST_F(MainMenu, AsksBeforeTheExit) {
    panels.setMessage(this, L"This must not lie over the last row", PanelManager::GREY, -1);
    // Cancel comes first, because a wish to exit left by the other round would hide a failure. The
    // first tap on Exit hits the row of the list and only brings up the question; the second one
    // answers it.
    for (const bool exit : {false, true}) {
        tapText(L"Setup");
        tapText(L"Exit");
        EXPECT_FALSE(context.shallExit());
        tapText(exit ? L"Exit" : L"Cancel");
        EXPECT_EQ(context.shallExit(), exit);
    }
}

TEST_F(MainMenu, ChangesTheLanguage) {
    EXPECT_EQ(lmgr->getCurrentLanguageIndex(), 0u);
    tapText(L"Setup");
    tapText(L"Language");
    tapText(L"Deutsch");
    EXPECT_EQ(lmgr->getCurrentLanguageIndex(), 1u);
    EXPECT_FALSE(findText(L"Deutsch"));
    tapText(L"Setup");
    tapText(L"Settings Profiles");  // the menu stays English
    EXPECT_TRUE(findText(L"Speichern"));
    type(KEY_ESCAPE);
    EXPECT_FALSE(findText(L"Speichern"));
}

TEST_F(MainMenu, CalibratesSensors) {
    struct Sensor : TestSensor {
        using TestSensor::TestSensor;
        std::wstring getCalibLabelOverride() const override { return L"Level"; }
    };
    struct Factory : TestSensorFactory {
        std::unique_ptr<ISensor> Create() override {
            auto sensor = std::make_unique<Sensor>("");
            // The count is raised before it is compared: the first calibration gives 1 > 1 and
            // fails, the second 2 > 1 and succeeds. The sensor counts in its factory, so the
            // factory must outlive it.
            sensor->onCalibrate = [this] { return ++calibrations > 1; };
            return sensor;
        }
        int calibrations = 0;
    };
    auto owned = std::make_unique<Factory>();
    // Stays valid after the move below, which hands over the pointer but leaves the object where
    // it is.
    Factory& factory = *owned;
    SensorManager& sensors = *context.sensorManager;
    // Has to be read before the factory is added: with eight factories at positions 0 to 7, the
    // new one comes to stand at 8.
    const std::string position = std::to_string(sensors.getSensorFactories().size());
    sensors.addSensorFactory(std::move(owned));

    frame();
    EXPECT_TRUE(findText(L"Calib."));
    IniFile settings;
    // Sections count from S0, so a sensor in S1 needs a count of 2. The entry made of D and the
    // type's number then names sensor 1 as the source of the attitude.
    settings.set("", "SensorCount", "2");
    settings.set("S1", "FactoryIndex", position);
    settings.set("", "D" + std::to_string(ISensorData::ATTITUDE), "1");
    sensors.loadSensorSettingsFromIni(settings);

    const std::wstring refusal = L"The sensor currently in use does not support calibration.";
    tapText(L"Level");
    EXPECT_EQ(factory.calibrations, 1);
    EXPECT_TRUE(findText(refusal));
    tapText(L"OK");
    tapText(L"Level");
    EXPECT_EQ(factory.calibrations, 2);
    EXPECT_FALSE(findText(refusal));

    reloadPanels(context);
    EXPECT_TRUE(findText(L"Level")) << "a new menu asks the sensors that are there";

    sensors.unload();
    panels.OnSensorChanged();
    EXPECT_TRUE(findText(L"Calib."));
}

TEST_F(MainMenu, ComesBackWhenNobodyHidesItAnyMore) {
    // Only the addresses matter, as they tell the two hiders apart. One of them lets go, and the
    // menu still has to stay away, even over a reload, until the other does too.
    const int dialog = 0, page = 0;
    panels.setMenuHidden(&dialog, true);
    panels.setMenuHidden(&page, true);
    panels.setMenuHidden(&page, false);
    reloadPanels(context);
    EXPECT_FALSE(findText(L"Setup"));
    panels.setMenuHidden(&dialog, false);
    EXPECT_TRUE(findText(L"Setup"));
}

TEST_F(MainMenu, OpensWhatIsSetUpElsewhere) {
    const std::pair<const wchar_t*, const wchar_t*> rows[] = {{L"Hardware Buttons", L"Cancel"},
                                                              {L"Wi-Fi", L"OK"}};
    for (const auto& [row, answer] : rows) {
        tapText(L"Setup");
        tapText(row);
        // The list has to be gone while the dialog is up, not just after the answer.
        EXPECT_FALSE(findText(row));
        tapText(answer);
        frame();
        EXPECT_FALSE(findText(answer));
    }
}

TEST_F(MainMenu, AppliesTheGeneralSetup) {
    const std::string file = home.path("data/config.ini");
    layout.setFromString("major = 3\nminor = 1\ndrawFPS = 1\n");
    ASSERT_TRUE(layout.save(file));
    const std::string before = readBytes(file);
    const auto open = [this](const wchar_t* answer) {
        // The answer is queued first, because the tap on the row opens a dialog that waits for it.
        tapInDialog({answer});
        tapText(L"Setup");
        tapText(L"General Setup");
    };
    open(L"Cancel");
    EXPECT_EQ(readBytes(file), before);
    EXPECT_FALSE(panels.isFrameRateShown());

    takeNotes();
    // Leaves page 0, so that the check at the end can tell a kept page from one that was reset.
    panels.nextPage();
    // Only the address is kept: if it is the same after the changes, the sensors were not built
    // anew.
    const ISensor* const sensor = &context.sensorManager->getSensorInterface(0);
    open(L"Ok");
    EXPECT_TRUE(panels.isFrameRateShown());
    // Ok without a change fills up the file with the values in force but does not rebuild the
    // panels; only the new unit further down does that.
    EXPECT_THAT(takeNotes(), Not(Contains("0 deleted")));
    EXPECT_TRUE(panels.isAcceptMessagesEnabled());
    const IniFile saved(file);
    EXPECT_EQ(saved.get("", "TEMPERATURE"), "Fahrenheit");  // as it was, though nothing was stored
    EXPECT_EQ(saved.get("", "trafficWarningAlitude"), "10000");
    EXPECT_EQ(saved.get("P0", "name"), "0");

    // Gives no place until the dialog has its boxes, then selects the second entry of the first
    // box, metres for distances, and only afterwards hands out the place of Ok.
    const Place chooseMetres = [this]() -> std::optional<core::position2di> {
        const auto boxes = findVisible<gui::IGUIComboBox>(*window.gui.getRootGUIElement());
        if (boxes.empty()) return {};
        boxes.front()->setSelected(1);
        return placeOf(window, L"Ok")();
    };
    tapPlacesInDialog(window, {chooseMetres});
    tapText(L"Setup");
    tapText(L"General Setup");
    EXPECT_EQ(context.unitConverter->getDefaultUnit(units::DISTANCE), units::M);
    EXPECT_THAT(takeNotes(), Contains("0 deleted"));
    EXPECT_EQ(panels.getCurrentPage(), 1);
    EXPECT_EQ(&context.sensorManager->getSensorInterface(0), sensor) << "a recording would end";
}

class EndOfTheProgram : public RunningProgram {};

TEST_F(EndOfTheProgram, ClosesTheAltimeterWindow) {
    type(KEY_F5);
    EXPECT_TRUE(findText(L"Use this pressure"));
}

TEST_F(EndOfTheProgram, ClosesTheListOfTheMenu) {
    type(KEY_F10);
    EXPECT_TRUE(findText(L"General Setup"));
}

TEST_F(EndOfTheProgram, ClosesTheManual) {
    type(KEY_F10);
    tapText(L"Help");
    EXPECT_TRUE(panels.isManualVisible());
}
