/*
 * Shows which sensors the device has and asks for the source of attitude data. The constructor
 * prepares the report and hasAllSensors_; run waits until processEvent has put something other
 * than None into choice_. Nodrix has to connect first and the internal sensors have to be
 * complete, while GNSS alone is accepted at once. The remaining buttons leave the choice open.
 */
#include "ahrs/screens/SensorChoiceScreen.h"

#include "foundation/text/strings.h"
#include "graphics/skin/looks.h"
#include "gui/CMBox.h"
#include "net/web/serverSettings.h"
#include "shell/Context.h"
#include "shell/EventReceiver.h"
#include "shell/WifiControl.h"
#include "shell/modalLoop.h"
#include "shell/system/builtInSensors.h"

using namespace irr;
using namespace gui;

static std::wstring describeInternalSensors(const InternalSensors& sensors) {
    const auto line = [](const std::wstring& name, bool isAvailable) {
        // Both variants are three characters long, which keeps the line length the same.
        return name + (isAvailable ? L"   " : L"not") + L" available";
    };
    // The condition covers both parts: the line starts with "Raw " if the gyroscope is missing or
    // isRawGyro() holds.
    return (!sensors.gyroscope || isRawGyro() ? L"Raw " : L"") + line(L"Gyroscope:     ", sensors.gyroscope) +
           line(L"\nRaw Accelerometer: ", sensors.accelerometer) +
           line(L"\nRaw Magnetometer:  ", sensors.magnetometer) + line(L"\nGPS / GNSS:    ", sensors.gnss);
}

SensorChoiceScreen::SensorChoiceScreen(Context& context, const InternalSensors& sensors,
                                       std::function<bool()> connectToNodrix)
    : context_(context),
      hasAllSensors_(sensors.gyroscope && sensors.accelerometer && sensors.magnetometer && sensors.gnss),
      connectToNodrix_(std::move(connectToNodrix)),
      cover_(context),
      layout_(context, "sensorchoose", cover_.getLayoutOptions()) {
    cover_.get().addChild(&layout_.getWindow());
    for (const char* id : {"butNodrix", "butInternal", "butGPS"}) layout_.get(id).setID(looks::Confirmation);
    auto& report = layout_.get<IGUIStaticText>("testResult");
    report.setText(describeInternalSensors(sensors).c_str());
    // Green needs all four sensors; a single missing one makes the whole report red.
    report.setOverrideColor(hasAllSensors_ ? 0xFF00FF00 : 0xFFFF0000);
    report.setBackgroundColor(0xFF000000);  // neither colour can be read on every skin
}

SensorChoiceScreen::Choice SensorChoiceScreen::run() {
    if (layout_.isDamaged()) return GnssOnly;  // without a choice the next frame would ask again
    // The back button stands for the internal sensors, so it too leads to chooseInternal and its
    // check.
    context_.eventReceiver->setBackButton(&layout_.get("butInternal"));
    runModalLoop(context_, {.isOpen = [this] { return choice_ == None; },
                            .processEvent = [this](const SEvent& event) { processEvent(event); }});
    return choice_;
}

void SensorChoiceScreen::processEvent(const SEvent& event) {
    if (event.EventType != EET_GUI_EVENT) return;
    layout_.Update(event.GUIEvent);
    if (event.GUIEvent.EventType != EGET_BUTTON_CLICKED) return;
    const auto isClicked = [&](const char* id) { return event.GUIEvent.Caller == &layout_.get(id); };
    // The connection is tried only after a tap on this button. If it fails, choice_ stays None and
    // the screen remains open.
    if (isClicked("butNodrix") && connectToNodrix_()) choice_ = Nodrix;
    if (isClicked("butInternal")) chooseInternal();
    if (isClicked("butGPS")) choice_ = GnssOnly;
    if (isClicked("butHelp")) context_.showHelpPage("Accuracy.hti");
    if (isClicked("wifi")) WifiControl(*context_.device).gotoWifiSettings();
    if (isClicked("bbuy")) openProductPage();
}

void SensorChoiceScreen::chooseInternal() {
    if (hasAllSensors_) {
        choice_ = Internal;
    } else {
        // No choice is made here, so the user can still pick another source after this message.
        new CMBox(*context_.device, L"Error: Your device does not have the required sensors for AHRS.", 0.5f,
                  0.5f, L"OK");
    }
}

void SensorChoiceScreen::openProductPage() {
    const std::string page = getNodrixProductPage(context_);
    // Without a configured server there is no page to open, and the user gets a message instead.
    if (isServerSet(page)) {
        context_.gotoURL(page);
    } else {
        new CMBox(*context_.device, convertStringToWString(noServerMessage), 0.5f, 0.5f, L"OK");
    }
}
