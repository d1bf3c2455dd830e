#include "devices/gdl90/GDL90TrimScreen.h"

#include "devices/sensorProfiles.h"
#include "foundation/Member.h"
#include "foundation/math/rects.h"
#include "foundation/text/strings.h"
#include "graphics/skin/Skin.h"
#include "graphics/skin/looks.h"
#include "net/web/serverSettings.h"
#include "shell/Context.h"
#include "shell/EventReceiver.h"
#include "shell/IScreen.h"
#include "shell/modalLoop.h"

using namespace irr;
using namespace gui;

namespace {

struct TrimButton {
    const char* id;
    const char* style;
    Member<GDL90Trim, double> angle;
    const char* editBox;
    double change;  // degrees
};
constexpr TrimButton trimButtons[] = {
    {"brollplus", "roll_leftNormal", &GDL90Trim::roll, "eroll", 1},
    {"brollminus", "roll_rightNormal", &GDL90Trim::roll, "eroll", -1},
    {"bpitchplus", "pitch_downNormal", &GDL90Trim::pitch, "epitch", 1},
    {"bpitchminus", "pitch_upNormal", &GDL90Trim::pitch, "epitch", -1},
};

/// In the order of GDL90Trim::AltitudeInterpretation.
constexpr const wchar_t* interpretationLabels[] = {L"Auto", L"MSL", L"WGS84 Ellipsoid"};

void putInEditBox(IGUIElement& box, double value) {
    box.setText(convertStringToWString(roundToString(value, 1)).c_str());
}

}  // namespace

GDL90TrimScreen::GDL90TrimScreen(Context& context, GDL90Flavor flavor, GDL90Trim& trim)
    : context_(context), trim_(trim), layout_(context, "gdl90Calib") {
    fillIn(flavor);
}

void GDL90TrimScreen::fillIn(GDL90Flavor flavor) {
    const Skin& skin = *context_.skin;
    for (const TrimButton& button : trimButtons)
        layout_.get(button.id).setID(skin.getButtonStyle(button.style));
    layout_.get("bcancel").setID(looks::Cancellation);
    layout_.get("bok").setID(looks::Confirmation);

    putInEditBox(layout_.get("eroll"), trim_.roll);
    putInEditBox(layout_.get("epitch"), trim_.pitch);
    auto& interpretations = layout_.get<IGUIComboBox>("calt");
    for (const wchar_t* label : interpretationLabels) interpretations.addItem(label);
    interpretations.setSelected(trim_.altitude);

    if (flavor == GDL90Flavor::Talos)
        layout_.get("thint").setText(L"Please use the free Talos A-EFIS app for calibration.");
    const bool hasAttitudeSensor = flavor == GDL90Flavor::Talos || flavor == GDL90Flavor::Levil;
    const bool isProductShown = !hasAttitudeSensor && isServerSet(getNodrixProductPage(context_));
    for (const char* id : {"tad", "bgetonline"}) layout_.get(id).setVisible(isProductShown);
}

void GDL90TrimScreen::run() {
    const GDL90Trim before = trim_;
    running_ = true;
    confirmed_ = false;
    const core::recti attitude = makeQuadratic(layout_.getSpecialRectangle("sattitude"));
    if (layout_.isDamaged()) return;
    context_.screen->setAttitudeIndicatorOverlay(true, &attitude);
    context_.eventReceiver->setBackButton(&layout_.get("bcancel"));
    context_.device->getGUIEnvironment()->setFocus(&layout_.getWindow());
    runModalLoop(context_, {.isOpen = [this] { return running_; },
                            .processEvent = [this](const SEvent& event) { processEvent(event); }});
    context_.screen->setAttitudeIndicatorOverlay(false, nullptr);
    if (!confirmed_) trim_ = before;
}

void GDL90TrimScreen::processEvent(const SEvent& event) {
    if (event.EventType != EET_GUI_EVENT || !event.GUIEvent.Caller) return;
    const IGUIElement* caller = event.GUIEvent.Caller;
    switch (event.GUIEvent.EventType) {
        case EGET_BUTTON_CLICKED:
            OnClick(caller);
            break;
        case EGET_COMBO_BOX_CHANGED:
            if (caller == &layout_.get<IGUIComboBox>("calt"))
                trim_.altitude = static_cast<GDL90Trim::AltitudeInterpretation>(
                    layout_.get<IGUIComboBox>("calt").getSelected());
            break;
        case EGET_EDITBOX_CHANGED:
            if (caller == &layout_.get("eroll")) trim_.roll = convertWStringTo<double>(caller->getText());
            if (caller == &layout_.get("epitch")) trim_.pitch = convertWStringTo<double>(caller->getText());
            break;
        default:
            break;
    }
}

void GDL90TrimScreen::OnClick(const IGUIElement* button) {
    for (const TrimButton& trimButton : trimButtons) {
        if (button != &layout_.get(trimButton.id)) continue;
        double& angle = trim_.*trimButton.angle;
        angle += trimButton.change;
        putInEditBox(layout_.get(trimButton.editBox), angle);
    }
    if (button == &layout_.get("bgetonline")) openProductPage();
    confirmed_ = button == &layout_.get("bok");
    if (confirmed_ || button == &layout_.get("bcancel")) running_ = false;
}

void GDL90TrimScreen::openProductPage() {
    context_.screen->setMessage(&trim_, L"Browser starting...", IScreen::GREY, 5000);
    context_.gotoURL(getNodrixProductPage(context_));
}
