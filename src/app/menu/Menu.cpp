/*
 * Makes the bar of main buttons around the panels and directs what they open: pop-up menus,
 * windows and dialogs. An event goes from processEvent() to findAction(), which asks the open
 * windows first and the bar last, and the action found is carried out by run(). While it runs,
 * busy_ keeps further events from starting another, which matters because many actions wait for
 * the user. Most actions begin with clearScreen(), so that what they open doesn't share the screen
 * with panel GUI or an earlier window. render() keeps the altimeter and playback windows up to
 * date.
 */
#include "app/menu/Menu.h"

#include <algorithm>
#include <utility>

#include "aircraft/AircraftManager.h"
#include "aircraft/LogbookManager.h"
#include "app/RateMeManager.h"
#include "app/input/HWInputManager.h"
#include "app/menu/LoadSaveSettingsDialog.h"
#include "app/menu/OwnElementsWindow.h"
#include "app/menu/chartVendors.h"
#include "app/menu/generalSetup.h"
#include "foundation/text/IniFile.h"
#include "foundation/text/LanguageManager.h"
#include "graphics/skin/Skin.h"
#include "gui/CMBox.h"
#include "gui/guiUtilities.h"
#include "gui/toolkit/CallbackInsertGUIElement.h"
#include "gui/toolkit/StaticText.h"
#include "panels/PanelManager.h"
#include "panels/WeatherDialog.h"
#include "panels/preferences.h"
#include "procedures/ProcedureManager.h"
#include "sensors/core/SensorManager.h"
#include "shell/Context.h"
#include "shell/ResizeLock.h"
#include "shell/WifiControl.h"
#include "shell/input/ShortcutManager.h"
#include "updates/UpdateManager.h"
#include "updates/userDataSync.h"

using namespace irr;
using namespace gui;

Menu::Menu(Context& context, bool coloredButtons)
    : context_(context),
      bar_(hold<IGUIElement>(
          new CallbackInsertGUIElement(context.device->getGUIEnvironment(), ElementOptions(), {}))),
      popUp_(context),
      altimeter_(context) {
    // Without coloured buttons, all of them get the standard style.
    const auto getStyle = [coloredButtons](const char* color) {
        return coloredButtons ? color : "stdNormal";
    };
    const char* const pageStyle = getStyle("blueNormal");
    const char* const routeStyle = getStyle("magentaVis");
    const char* const setUpStyle = getStyle("greenNormal");
    PanelManager& panels = *context.panelManager;
    addPagePicture(addButton(PreviousPage, L"", pageStyle, [&panels] { panels.previousPage(); }), L"<", -1);
    addPagePicture(addButton(NextPage, L"", pageStyle, [&panels] { panels.nextPage(); }), L">", 1);
    addButton(Procedure, L"Go to", routeStyle, [this] { chooseProcedure(); });
    addButton(Plan, L"Plan", routeStyle, [this] { openFlightPlan(); });
    addButton(Altimeter, L"Altimeter", "stdNormal", [this] { showAltimeterSettings(); });
    addButton(Weather, L"Weather", "stdNormal", [this] { openWeather(); });
    addButton(Sensors, L"Sensors", "stdNormal", [this] { chooseSensors(); });
    // Kept apart from the others because OnSensorChanged() changes its caption and render() tests
    // whether it is covered.
    calibration_ = &addButton(Calibration, L"", "stdNormal", [this] { calibrate(); });
    addButton(Data, L"Data", setUpStyle, [this] { openData(); });
    addButton(SetUp, L"Setup", setUpStyle, [this] { openSetUp(); });
    // Irrlicht draws siblings in the order in which they were added, so this has to be added after
    // the last button.
    new CallbackInsertGUIElement(context.device->getGUIEnvironment(), {.parent = bar_.get()},
                                 {.draw = [this] { dimUnreachable(); }});  // over the buttons
    // Named with its class, as a virtual call from a constructor wouldn't reach a derived class
    // anyway. It gives the calibration button its first caption.
    Menu::OnSensorChanged();  // the sensors are loaded before the menu is made
}

Menu::~Menu() {
    hideMenuWindows();
    bar_->remove();
}

// The buttons

core::recti Menu::getPlace(Position position) const {
    const core::recti panels = context_.getPanelArea();
    const bool twoBands = context_.isPortrait();
    // An upright screen has half of the buttons above the panels and half below. With ten
    // positions, position 7 is then column 2 of the lower band; on a wide screen it is column 7 of
    // the only band, which is below.
    const int perBand = twoBands ? PositionCount / 2 : PositionCount;
    const int column = position % perBand, width = context_.getScreenWidth();
    const bool upper = twoBands && position < perBand;
    // Multiplies before it divides, so that neighbours share an edge and rounding leaves no gap:
    // of 1003 pixels in ten columns, column 2 ends at 300 and column 3 begins there.
    return {width * column / perBand, upper ? 0 : panels.LowerRightCorner.Y, width * (column + 1) / perBand,
            upper ? panels.UpperLeftCorner.Y : context_.getScreenHeight()};
}

IGUIButton& Menu::addButton(Position position, const wchar_t* caption, const char* style, Action action) {
    IGUIButton* button = context_.device->getGUIEnvironment()->addButton(
        getPlace(position), bar_.get(), context_.skin->getButtonStyle(style), caption);
    button->setNotClipped(true);
    // The function keys follow the positions: position 0 has F1, position 2 has F3. Reordering the
    // positions therefore moves the keys, too.
    context_.shortcutManager->addShortcut({static_cast<EKEY_CODE>(KEY_F1 + int{position})}, *button);
    buttons_.push_back({button, std::move(action)});
    return *button;
}

/// The picture lies at the inner end of the button, the arrow at the outer one. It is wide on an upright
/// screen, too, where it would else be too narrow to show anything.
void Menu::addPagePicture(IGUIButton& button, const wchar_t* arrow, int offset) {
    const core::recti place = button.getAbsolutePosition();
    const s32 width = place.getWidth(), height = place.getHeight(), margin = height / 8;
    // A button of 200 by 80 has a margin of 10 and a picture of min(60 * 5 / 3, 120) = 100 pixels,
    // which leaves 80 for the arrow. The previous page has its arrow at 0 to 80 and its picture at
    // 80 to 180; the next page mirrors that with the picture at 20 to 120 and the arrow at 120 to
    // 200. On a button of 120 by 80 the second limit applies, and the picture is 40 wide.
    const s32 pictureWidth = std::min((height - 2 * margin) * 5 / 3, width - height);
    const s32 arrowWidth = width - pictureWidth - 2 * margin;
    const s32 arrowLeft = offset < 0 ? 0 : width - arrowWidth;
    const s32 pictureLeft = offset < 0 ? arrowWidth : 2 * margin;
    addText(*context_.device->getGUIEnvironment(), arrow, {arrowLeft, 0, arrowLeft + arrowWidth, height},
            &button)
        ->setTextAlignment(EGUIA_CENTER, EGUIA_CENTER);
    const core::recti picture(pictureLeft, margin, pictureLeft + pictureWidth, height - margin);
    // The rectangle is relative to the button, but drawing needs screen coordinates, so the
    // button's corner is added. That corner is taken once, here; a button that moved later would
    // leave its picture behind.
    new CallbackInsertGUIElement(
        context_.device->getGUIEnvironment(), {.parent = &button, .rectangle = picture},
        {.draw = [=, this] { renderInMenuPreview(picture + place.UpperLeftCorner, offset); }});
}

void Menu::renderInMenuPreview(const core::recti& area, int offset) const {
    video::IVideoDriver& driver = *context_.device->getVideoDriver();
    // Without frame and ground, few panels on a page would look like dirt on the button.
    const core::position2di frame(1, 1);
    // One pixel less on each side lets the rectangle in the text colour show as a frame. The
    // ground has to be drawn between that and the panels.
    const core::recti page(area.UpperLeftCorner + frame, area.LowerRightCorner - frame);
    driver.draw2DRectangle(context_.skin->getColor(EGDC_BUTTON_TEXT), area);
    driver.draw2DRectangle(context_.skin->getBackgroundColor(), page);
    context_.panelManager->renderPagePreview(page, offset);
}

void Menu::OnSensorChanged() {
    const ISensor* attitude = context_.sensorManager->getDefaultSensor(ISensorData::ATTITUDE);
    // There may be no attitude sensor, or one without a label of its own; both end in the standard
    // caption.
    const std::wstring ownLabel = attitude ? attitude->getCalibLabelOverride() : L"";
    calibration_->setText(ownLabel.empty() ? L"Calib." : ownLabel.c_str());
}

void Menu::render() {
    altimeter_.update();
    playback_.update();
    // Doesn't ask while something lies over the calibration button, as the pop-up would then get
    // in the way of what the pilot is doing.
    if (isReachable(*calibration_) && context_.rateMeManager->shallAsk()) askForRating();
}

// What they do

bool Menu::processEvent(const SEvent& event) {
    // A copy of the action, which stays alive even if it closes the window or pop-up that it came
    // from. The answer is false if an action was run and true otherwise, also for events that the
    // altimeter or playback window has dealt with on the spot.
    const Action action = findAction(event);
    if (!action) return true;
    run(action);
    return false;
}

void Menu::run(const Action& action) {
    context_.device->getGUIEnvironment()->setFocus(nullptr);  // panels ignore fingers while a button has it
    // An action may wait for the user and let events in meanwhile; findAction() turns them away
    // until it is done. As busy_ is written again afterwards, this menu has to outlive the action.
    busy_ = true;
    action();
    busy_ = false;
}

Menu::Action Menu::findAction(const SEvent& event) {
    if (busy_ || event.EventType != EET_GUI_EVENT) return {};
    // The first window that has an action for the event wins, and the buttons of the bar come
    // last.
    if (Action action = popUp_.processEvent(event)) return action;
    if (Action action = forwarding_.processEvent(event)) return action;
    if (Action action = flightPlan_.processEvent(event)) return action;
    altimeter_.processEvent(event);
    playback_.processEvent(event);

    const SEvent::SGUIEvent& gui = event.GUIEvent;
    if (gui.EventType != EGET_BUTTON_CLICKED) return {};
    // A second press closes the pop-up instead of opening it again. This comes before the test for
    // reachability, so the function key works even if the pop-up covers its button. The language
    // list opened from Setup closes with the Setup button, too, as rows of a pop-up don't change
    // lastPressed_.
    if (popUp_.isOpen() && gui.Caller == lastPressed_) return [this] { popUp_.close(); };
    for (const Button& button : buttons_) {
        // A click that gets here by key is ignored while the button is covered.
        if (button.element != gui.Caller || !isReachable(*button.element)) continue;
        lastPressed_ = button.element;
        return button.action;
    }
    return {};
}

/// A function key presses its button also when something lies over that.
bool Menu::isReachable(const IGUIElement& button) const {
    IGUIElement* root = context_.device->getGUIEnvironment()->getRootGUIElement();
    // Asks which element is on top at the button's centre. That can be a child of the button: on
    // the page buttons the picture usually lies there, so comparing with the button alone wouldn't
    // do.
    return findGUIElement(&button, root->getElementFromPoint(button.getAbsolutePosition().getCenter()));
}

/// Buttons that do nothing, as something else has the screen, look so. They aren't disabled: a key still
/// closes what its button has popped up.
void Menu::dimUnreachable() const {
    // Black with an alpha of 128 out of 255, which takes about half of the brightness of what is
    // below.
    constexpr u32 halfAsBright = 0x80000000;
    for (const Button& button : buttons_)
        if (busy_ || !isReachable(*button.element))
            context_.device->getVideoDriver()->draw2DRectangle(halfAsBright,
                                                               button.element->getAbsolutePosition());
}

// A new window of the menu has to be closed here as well, or it would stay open behind whatever
// clearScreen() makes room for.
void Menu::hideMenuWindows() {
    popUp_.close();
    altimeter_.close();
    playback_.close();
    forwarding_.close();
    flightPlan_.close();
    question_.withdraw();
}

void Menu::clearScreen() {
    context_.panelManager->hideAllPanelGUI();
    hideMenuWindows();
}

void Menu::showAltimeterSettings() {
    clearScreen();
    altimeter_.open();
}

void Menu::showPlaybackGUI() {
    clearScreen();
    playback_.open();
}

void Menu::chooseProcedure() {
    clearScreen();
    const ResizeLock lock(context_);  // this menu has to outlive the dialog
    context_.procedureManager->newProcedure(nullptr, 0, false);
}

void Menu::openFlightPlan() {
    clearScreen();
    flightPlan_.open();
}

void Menu::openWeather() {
    clearScreen();
    context_.panelManager->getWeatherDialog().OnShowWeatherDialog();
}

void Menu::chooseSensors() {
    clearScreen();
    // Read from the file each time, so the dialog starts with what was last saved.
    IniFile settings(context_.getPath("data/config.ini"));
    context_.sensorManager->loadSensorSettingsFromIni(settings, true);
}

void Menu::calibrate() {
    clearScreen();
    // True means that the sensor has taken care of it; the message is for the others.
    if (context_.sensorManager->OnCalibrationButtonPressed()) return;
    showMessageBox(*context_.device, L"The sensor currently in use does not support calibration.");
}

void Menu::openData() {
    clearScreen();
    // The rows only store their actions. A chosen one comes back through findAction() and is run
    // like that of a button.
    std::vector<PopUpMenu::Row> rows;
    rows.push_back({L"Packages", [this] { context_.updateManager->showPackages(); }});

    // What the pilot keeps
    rows.push_back({L"User data", [this] {
                        // Clears once more, because the panels may have shown their GUI again
                        // while the pop-up was open.
                        clearScreen();
                        runUserDataSync(context_, context_.updateManager->getAccount());
                    }});
    rows.push_back({L"Logbook", [this] { context_.logbookManager->showLogbook(); }});
    rows.push_back({L"Aircraft", [this] { context_.aircraftManager->setSetupVisible(context_); }});

    // Charts
    rows.push_back({L"Own elements", [this] { OwnElementsWindow(context_, *context_.chart).run(); }});
    rows.push_back({L"Chart vendor", [this] { openChartVendors(context_, popUp_); }});

    popUp_.open(L"Data", std::move(rows));
}

void Menu::openSetUp() {
    clearScreen();
    popUp_.open(L"Setup", {{L"General Setup", [this] { runGeneralSetup(context_); }},
                           {L"Panels", [this] { editPanels(); }},
                           {L"Forwarding", [this] { forwarding_.open(); }},
                           {L"Preferences", [this] { startPreferenceDialog(context_, false, false); }},
                           {L"Settings Profiles", [this] { openSettingsProfiles(); }},
                           {L"Hardware Buttons", [this] { context_.hwInputManager->edit(); }},
                           {L"Language", [this] { openLanguages(); }},
                           {L"Wi-Fi", [this] { WifiControl(*context_.device).gotoWifiSettings(); }},
                           {L"Help", [this] { openHelp(); }},
                           {L"Feedback", [this] { context_.rateMeManager->askFeedback(); }},
                           {L"Exit", [this] {
                                // Only the answer sets the flag for leaving; the action itself
                                // ends with asking.
                                question_.ask(*context_.device,
                                              {L"Do you really want to exit?", L"Exit", L"Cancel"},
                                              [this] { context_.setShallExit(true); });
                            }}});
}

void Menu::editPanels() {
    clearScreen();  // the panels have shown their GUI again behind the pop-up
    context_.panelManager->selectPanelSettings();
}

void Menu::openLanguages() {
    std::vector<PopUpMenu::Row> rows;
    for (unsigned i = 0; i < lmgr->getLanguageCount(); ++i)
        rows.push_back({lmgr->getLanguageName(i), [this, i] {
                            // If the language can't be changed, nobody is told of a change.
                            if (!lmgr->changeLanguage(i)) return;
                            context_.OnLanguageChanged();
                            context_.aircraftManager->OnLanguageChanged();
                        }});
    popUp_.open(L"Language", std::move(rows));
}

void Menu::openSettingsProfiles() {
    constexpr auto getPhrase = &LoadSaveSettingsDialog::getPhrase;
    // The rows outlive this function, so each holds a copy of this object and not a reference to
    // it.
    const LoadSaveSettingsDialog profiles(context_);
    popUp_.open(getPhrase(L"TITLE"),
                {{getPhrase(L"SAVE"), [profiles] { profiles.save(); }},
                 {getPhrase(L"LOAD"), [profiles] { profiles.load(); }},
                 {getPhrase(L"RESET"), [this, profiles] {
                      question_.ask(*context_.device,
                                    {getPhrase(L"CONFIRM_RESET"), getPhrase(L"RESET"), getPhrase(L"CANCEL")},
                                    [this, profiles] { run([&profiles] { profiles.reset(); }); });
                  }}});
}

void Menu::askForRating() {
    RateMeManager& ratings = *context_.rateMeManager;
    constexpr auto getPhrase = &RateMeManager::getPhrase;
    // "Later" has a function that does nothing, and not an empty one, since findAction() takes an
    // empty action as none and would go on looking.
    popUp_.open(getPhrase(L"TITLE"), {{getPhrase(L"RATE"), [&ratings] { ratings.rate(); }},
                                      {getPhrase(L"FEEDBACK"), [&ratings] { ratings.askFeedback(); }},
                                      {getPhrase(L"LATER"), [] {}},
                                      {getPhrase(L"NEVER"), [&ratings] { ratings.end(); }}});
}

void Menu::openHelp() {
    // Chooses the page before the manual appears, so that it opens at the index.
    context_.panelManager->gotoManualPage("index.hti");
    context_.panelManager->setManualVisible();
}
