/*
 * Lets the pilot try out installation angles and start a gyro calibration, then has the fusion
 * source save or revert the angles. The three edit boxes hold the angles being edited; taps,
 * typing and takeTilt change them and set isEdited_. On its next pass, update sends them to the
 * source through sendAngles, and render turns the tablet model by the same boxes. The buttons that
 * end the screen only set ending_; run acts on it after the loop.
 */
#include "ahrs/screens/CalibrationScreen.h"

#include <cmath>

#include "foundation/clock.h"
#include "foundation/files/Logger.h"
#include "foundation/math/rects.h"
#include "foundation/text/strings.h"
#include "graphics/fonts/textLayout.h"
#include "graphics/skin/Skin.h"
#include "graphics/skin/looks.h"
#include "sensors/records/Acceleration_Data.h"
#include "shell/Context.h"
#include "shell/EventReceiver.h"
#include "shell/IScreen.h"
#include "shell/modalLoop.h"

using namespace irr;
using namespace gui;

namespace {

// A tap on the button called id adds changeDeg to the number in editBox. The skin turns style into
// the id that is given to the button.
struct AngleButton {
    const char* id;
    const char* style;
    const char* editBox;
    double changeDeg;
};
constexpr AngleButton angleButtons[] = {
    {"rollMinus", "roll_leftNormal", "rollEdit", -1},    {"rollPlus", "roll_rightNormal", "rollEdit", 1},
    {"pitchMinus", "pitch_downNormal", "pitchEdit", -1}, {"pitchPlus", "pitch_upNormal", "pitchEdit", 1},
    {"yawMinus", "yaw_rightNormal", "yawEdit", -1},      {"yawPlus", "yaw_leftNormal", "yawEdit", 1},
};

constexpr wchar_t calibrationAdvice[] =
    L"For best accuracy you should align the sensors with the aircraft or do the installation calibration, "
    L"which defines the rotation of the sensors inside the cockpit.\n"
    L"It is also strongly recommended to do the gyro rate calibration (top button).\n"
    L"For more informations please click on \"Help\")";
constexpr wchar_t gyroCalibrationQuestion[] =
    L"The gyro rate calibration needs ~15 seconds. During that time the tablet must not be touched, moved "
    L"or rotated. The gyro rate calibration must not be performed in flight. If your aircraft's engine is "
    L"running, it is strongly recommended to turn it off. (The gyro rate calibration is recommended for "
    L"enhanced precision. It is usually not necessary to perform the gyro rate calibration more than once "
    L"in a day.)\nDo you whish to calibrate?";

// Only its address counts: it tells the screen whose message is set or removed.
constexpr char tiltMessageOwner = 0;

}  // namespace

// The three places are computed from layout_, so that has to stay declared before them in the
// class. The compass gets a source that never has a value.
CalibrationScreen::CalibrationScreen(Context& context, ISensorFusion& source)
    : context_(context),
      source_(source),
      layout_(context, "calibration"),
      attitudePlace_(makeQuadratic(layout_.getSpecialRectangle("attPort"))),
      compassPlace_(makeQuadratic(layout_.getSpecialRectangle("compPort"))),
      tabletPlace_(makeXic(layout_.getSpecialRectangle("tabletView"), 4.f / 3)),
      attitude_(context),
      compass_(context, [] { return std::optional<double>(); }),
      tablet_(context) {
    fillIn();
}

void CalibrationScreen::fillIn() {
    const Skin& skin = *context_.skin;
    for (const AngleButton& button : angleButtons)
        layout_.get(button.id).setID(skin.getButtonStyle(button.style));
    for (const char* id : {"gyroRateBut", "takeBut", "okBut"}) layout_.get(id).setID(looks::Confirmation);
    layout_.get("cancelBut").setID(looks::Cancellation);

    breakGUIElementText(layout_.get("takeBut"), *skin.getFont(), 0.05f, true);
    layout_.get("explainText").setText(calibrationAdvice);

    const video::SColor corners = skin.getColor(EGDC_3D_HIGH_LIGHT),
                        outline = skin.getColor(EGDC_BUTTON_TEXT);
    attitude_.setStyle(corners, &outline);
    compass_.setStyle(corners, &outline);
}

void CalibrationScreen::run() {
    // Fills the boxes and tilt_ before the first event can use them.
    update();
    if (layout_.isDamaged()) return;
    context_.eventReceiver->setBackButton(&layout_.get("cancelBut"));
    // The focus goes to the window and not to an edit box, since update keeps sending the angles
    // as long as a box has it.
    context_.device->getGUIEnvironment()->setFocus(&layout_.getWindow());
    runModalLoop(context_, {.isOpen = [this] { return ending_ == Ending::None; },
                            .processEvent = [this](const SEvent& event) { processEvent(event); },
                            .update = [this] { update(); },
                            .render = [this] { render(); }});
    // The error message is set for 30 seconds and could otherwise outlast the screen.
    context_.screen->removeMessage(&tiltMessageOwner);
    gyroQuestion_.withdraw();

    if (ending_ == Ending::Save) {
        // A tap may have changed a box after the last update. SAVE_INSTALLATION_ANGLES carries no
        // angles, so such a change has to be sent first.
        if (isEdited_) sendAngles();
        source_.OnCalibrationEvent(ISensorFusion::SAVE_INSTALLATION_ANGLES, {});
    } else {
        // Cancel and Help both come here, and so does a loop that ended without a choice. The
        // angles sent on trial are given up.
        source_.OnCalibrationEvent(ISensorFusion::REVERT_INSTALLATION_ANGLES, {});
    }
    if (ending_ == Ending::Help) context_.showHelpPage("Calibration.hti");
}

void CalibrationScreen::processEvent(const SEvent& event) {
    if (event.EventType != EET_GUI_EVENT) return;
    const EGUI_EVENT_TYPE type = event.GUIEvent.EventType;
    if (type == EGET_BUTTON_CLICKED) OnClick(event.GUIEvent.Caller);
    if (type == EGET_EDITBOX_CHANGED) isEdited_ = true;
}

void CalibrationScreen::OnClick(const IGUIElement* button) {
    const auto isClicked = [&](const char* id) { return button == &layout_.get(id); };
    for (const AngleButton& step : angleButtons) {
        if (!isClicked(step.id)) continue;
        // The step starts from the text in the box, typed or not: "2.5" becomes 1.5 after
        // rollMinus. The new text reaches the source with the next update.
        showAngle(step.editBox,
                  convertWStringTo<double>(layout_.get(step.editBox).getText()) + step.changeDeg);
        isEdited_ = true;
    }
    if (isClicked("takeBut")) takeTilt();
    if (isClicked("gyroRateBut")) askForGyroCalibration();
    if (isClicked("cancelBut")) ending_ = Ending::Cancel;
    if (isClicked("helpBut")) ending_ = Ending::Help;
    if (isClicked("okBut")) ending_ = Ending::Save;
}

// The source hears of it only through the callback given to ask. While the question is open,
// render draws nothing.
void CalibrationScreen::askForGyroCalibration() {
    gyroQuestion_.ask(*context_.device, {gyroCalibrationQuestion},
                      [this] { source_.OnCalibrationEvent(ISensorFusion::GYRO_RATE_CALIBRATION, {}); });
}

void CalibrationScreen::takeTilt() {
    constexpr int errorMs = 30000, successMs = 1000;
    // Uses the reading of the last update. If the device is moving, the boxes stay as they are and
    // the values behind the refusal go to the log.
    if (!tilt_.isAtRest()) {
        context_.screen->setMessage(
            &tiltMessageOwner,
            L"Pitch/Roll calibration error:\nPlease make sure your device is at rest.\n"
            L"You may also perform a gyro rate calibration.",
            IScreen::RED, errorMs);
        writeLog("ERROR: Automatic Roll/Pitch Offsets: gStrength: " + convertToString(tilt_.gStrength) +
                 " g: " + convertToString(tilt_.down.X) + ", " + convertToString(tilt_.down.Y) + ", " +
                 convertToString(tilt_.down.Z) + "\n");
        return;
    }
    context_.screen->setMessage(&tiltMessageOwner, L"Pitch/Roll calibrated", IScreen::GREEN, successMs);
    // Yaw is left alone, because the direction of gravity says nothing about it.
    showAngle("rollEdit", tilt_.rollDeg);
    showAngle("pitchEdit", tilt_.pitchDeg);
    isEdited_ = true;
}

void CalibrationScreen::update() {
    // Read before anything is sent, so the tilt meter below gets the angles the source had at the
    // start of this pass, even if sendAngles follows.
    const InstallationAngles angles = source_.getInstallationCalibration();
    const IGUIElement* const focus = context_.device->getGUIEnvironment()->getFocus();
    const auto hasFocus = [&](const char* id) { return focus == &layout_.get(id); };
    // While a box has the focus, its angles are sent at every pass and nothing overwrites the text
    // being typed. Otherwise the boxes follow the source, but only until angles are first sent:
    // arePilots_ never goes back to false.
    if (isEdited_ || hasFocus("pitchEdit") || hasFocus("yawEdit") || hasFocus("rollEdit")) {
        sendAngles();
    } else if (!arePilots_) {
        showAngle("pitchEdit", angles.pitch);
        showAngle("yawEdit", angles.yaw);
        showAngle("rollEdit", angles.roll);
    }

    // Starts as zero and stays so when the source has no acceleration, since dynamic_cast turns a
    // null pointer into null.
    core::vector3d<double> acceleration;
    if (const auto* record =
            dynamic_cast<const Acceleration_Data*>(source_.getData(ISensorData::ACCELERATION)))
        acceleration.set(record->X, record->Y, record->Z);
    tilt_ = tiltMeter_.add(acceleration, angles, getSecs());
    const auto degrees = [](double angle) { return convertStringToWString(roundToString(angle, 1)) + L"°"; };
    layout_.get("accText").setText(
        (L"Acc.: Pitch:" + degrees(tilt_.pitchDeg) + L" Roll:" + degrees(tilt_.rollDeg)).c_str());
}

void CalibrationScreen::render() {
    if (gyroQuestion_.isOpen()) return;  // it would be covered
    // Takes the angles from the boxes and not from the source, so the model shows an edit even
    // before it is sent.
    tablet_.render(tabletPlace_, createInstallationMatrix(getEditedAngles()));
    attitude_.render(attitudePlace_);
    compass_.render(compassPlace_);
}

InstallationAngles CalibrationScreen::getEditedAngles() const {
    const auto read = [this](const char* id) { return convertWStringTo<double>(layout_.get(id).getText()); };
    return {.pitch = read("pitchEdit"), .yaw = read("yawEdit"), .roll = read("rollEdit")};
}

void CalibrationScreen::showAngle(const char* editBox, double degrees) {
    // 1.237 becomes 124 / 100 = 1.24. For -0.004 the rounding gives -0.0, and adding 0.0 makes
    // that a positive zero.
    const double rounded = std::round(degrees * 100) / 100 + 0.0;  // never "-0"
    layout_.get(editBox).setText(convertToWString(rounded).c_str());
}

void CalibrationScreen::sendAngles() {
    const InstallationAngles angles = getEditedAngles();
    // The array carries no names, so the order pitch, yaw, roll has to be kept.
    source_.OnCalibrationEvent(ISensorFusion::SET_INSTALLATION_ANGLES,
                               std::array{angles.pitch, angles.yaw, angles.roll});
    isEdited_ = false;
    arePilots_ = true;
}
