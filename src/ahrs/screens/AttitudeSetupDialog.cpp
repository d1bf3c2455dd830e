/*
 * Edits the fusion settings of one ini section with boxes, a mode list and a filter checkbox, and
 * writes them back once the user presses Ok. The constructor builds the controls to fit the
 * screen. Then run fills them through load, waits in the modal loop until processEvent has set
 * isConfirmed_, and calls store only after a confirmation. The ini key also finds the edit box in
 * fields_, so the same name links setting and box in both directions.
 */
#include "ahrs/screens/AttitudeSetupDialog.h"

#include <algorithm>

#include "foundation/text/IniFile.h"
#include "foundation/text/strings.h"
#include "foundation/text/utf8.h"
#include "graphics/skin/looks.h"
#include "gui/EditType.h"
#include "gui/comboBox.h"
#include "gui/toolkit/StaticText.h"
#include "shell/Context.h"
#include "shell/EventReceiver.h"
#include "shell/modalLoop.h"

using namespace irr;
using namespace gui;

namespace {

// The 65 in getSetupRowHeight is eleven gaps of 5 and one margin of 10, so it has to change
// together with these two.
constexpr int setupMargin = 10;
constexpr int setupGap = 5;

/// The keys with an edit box, and what it shows when they are missing.
constexpr std::pair<std::string_view, const char*> setupDefaults[] = {
    {"timeout", "2000"},
    {"AccSigma", "0.33"},
    {"MagSigma", "0.33"},
    {"AngularSigma", "1.5"},
    {"restAccThreshhold", ".1"},
    {"restGyrThreshhold", ".24"},
    {"FallbackSpeed", "120"},
    {"slerpPerSecond", "0.7"},
    {"RollContribution", "0.25"},
    {"MaxAcc", "1.0"},
    {"gpsK", "1.0"},
    {"autoCalibFactor", "0.4"},
    {"autoCalibRecoveryTime", "36000"},
};

/// Eleven rows and their gaps have to fit.
int getSetupRowHeight(const Context& context) {
    // With a recommended button height of 40 on a screen 600 high, this is min(60, 48) = 48. Row 8
    // then ends at 525, and the buttons at the bottom start at 542.
    return std::min(context.getRecommendedButtonHeight() * 3 / 2, (context.getScreenHeight() - 65) / 11);
}

}  // namespace

AttitudeSetupDialog::AttitudeSetupDialog(Context& context, const RotationEstimationFactories& estimators)
    : context_(context),
      gui_(*context.device->getGUIEnvironment()),
      window_(context),
      rowHeight_(getSetupRowHeight(context)) {
    const core::recti title(setupMargin, setupMargin, context.getScreenWidth() - setupMargin,
                            rowHeight_ + setupMargin);
    addText(gui_, L"Settings for internal sensors (do not apply if external sensors are in use):", title,
            &window_.get());
    // Has to come before addModes, which fills the combo box made here.
    addControls();
    addModes(estimators);
    cancel_ = addButton(L"Cancel", 1, looks::Cancellation);
    help_ = addButton(L"Help", 3, -1);
    ok_ = addButton(L"Ok", 5, looks::Confirmation);
}

core::recti AttitudeSetupDialog::getPlace(int row, double left, double right) const {
    // With rows 48 high, row 1 takes 106 to 154, while the title ends at 58. Fractions of a pixel
    // in x are cut off.
    const int top = (row + 1) * (rowHeight_ + setupGap);
    return {static_cast<int>(left), top, static_cast<int>(right), top + rowHeight_};
}

void AttitudeSetupDialog::addLabel(const wchar_t* text, const core::recti& place, EGUI_ALIGNMENT alignment) {
    addText(gui_, text, place, &window_.get())->setTextAlignment(alignment, EGUIA_CENTER);
}

void AttitudeSetupDialog::addField(std::string_view key, const core::recti& place) {
    const bool isWhole = key == "timeout" || key == "FallbackSpeed";
    // The map keeps only a view of the key, so the characters have to outlive the dialog, as those
    // of string literals do.
    fields_[key] = gui_.addEditBox(L"", place, true, &window_.get(), isWhole ? INT_EDIT : DOUBLE_EDIT);
}

// Places are fractions of the screen width: at 1280 the timeout box spans 240 to 480. A key added
// here needs an entry in setupDefaults as well, since load fills the boxes from that table. A key
// that is only in the table makes fields_.at throw.
void AttitudeSetupDialog::addControls() {
    constexpr EGUI_ALIGNMENT right = EGUIA_LOWERRIGHT, centred = EGUIA_CENTER;
    constexpr int first = setupMargin, gap = setupGap;
    const double w = context_.getScreenWidth(), last = w - setupMargin;

    addLabel(L"TimeOut [ms]: ", getPlace(1, first, 0.1875 * w), right);
    addField("timeout", getPlace(1, 0.1875 * w, 0.375 * w));
    addLabel(L"Mode: ", getPlace(1, 0.375 * w + setupMargin, w / 2), right);
    modes_ = addIndentedComboBox(gui_, getPlace(1, w / 2, last), &window_.get());

    // These headings serve both the sigmas in row 3 and the rest thresholds in row 4, which has no
    // box for the magnetic field.
    addLabel(L"Acceleration:", getPlace(2, w / 4, w / 2), centred);
    addLabel(L"Magnetic Field:", getPlace(2, w / 2, 0.75 * w), centred);
    addLabel(L"Angular Velocity:", getPlace(2, 0.75 * w, last), centred);
    addLabel(L"Sigma [s] (Low pass):", getPlace(3, first, w / 4), centred);
    addField("AccSigma", getPlace(3, w / 4 + gap, w / 2 - gap));
    addField("MagSigma", getPlace(3, w / 2 + gap, 0.75 * w - gap));
    addField("AngularSigma", getPlace(3, 0.75 * w + gap, last));
    addLabel(L"Rest threshholds:", getPlace(4, first, w / 4), centred);
    addField("restAccThreshhold", getPlace(4, w / 4 + gap, w / 2 - gap));
    addField("restGyrThreshhold", getPlace(4, 0.75 * w + gap, last));

    addLabel(L"Fallback Cruising Speed [knots]: ", getPlace(5, first, 0.375 * w), right);
    addField("FallbackSpeed", getPlace(5, 0.375 * w + gap, w / 2));
    addLabel(L"Gyro recovery [0,1]=[fast,slow]: ", getPlace(6, first, 0.375 * w), right);
    addField("slerpPerSecond", getPlace(6, 0.375 * w + gap, w / 2));
    addLabel(L"RollRate->TurnRate contrib. [0,1]: ", getPlace(6, w / 2 + setupMargin, 0.875 * w), right);
    addField("RollContribution", getPlace(6, 0.875 * w, last));

    useFilter_ = gui_.addCheckBox(true, getPlace(7, first, 3 * w / 10), &window_.get(), -1, L"GPS Filter:");
    addLabel(L"Max. acc. [g]: ", getPlace(7, w / 4, 2 * w / 5), right);
    addField("MaxAcc", getPlace(7, 2 * w / 5, 3 * w / 5));
    addLabel(L"GPS Sigma/T: ", getPlace(7, 3 * w / 5, 4 * w / 5), right);
    addField("gpsK", getPlace(7, 4 * w / 5, last));

    addLabel(L"AutoCalib factor:", getPlace(8, first, w / 4 - gap), centred);
    addField("autoCalibFactor", getPlace(8, w / 4 + gap, w / 2 - gap));
    addLabel(L"AutoCalib min time [s]:", getPlace(8, w / 2 + gap, 0.75 * w - gap), centred);
    addField("autoCalibRecoveryTime", getPlace(8, 0.75 * w + gap, last));
}

/// The settings hold the position in this list.
void AttitudeSetupDialog::addModes(const RotationEstimationFactories& estimators) {
    // With two estimators, 0 is automatic, 1 and 2 are the gyro combinations, 3 and 4 the
    // estimators alone, and 5 to 7 the fixed modes. A change in the number or order of entries
    // gives a stored position another meaning.
    modes_->addItem(L"automatic");
    for (const auto& estimator : estimators)
        modes_->addItem(convertUtf8ToWString("gyro+(" + estimator->getName() + ")").c_str());
    for (const auto& estimator : estimators)
        modes_->addItem(convertUtf8ToWString(estimator->getName()).c_str());
    for (const wchar_t* mode :
         {L"Particle-like filter", L"GPS, Gyro DeltaRotations combi.", L"Particle Deltarotations"})
        modes_->addItem(mode);
}

IGUIButton* AttitudeSetupDialog::addButton(const wchar_t* caption, int column, int style) {
    constexpr int columns = 7;
    const int width = context_.getScreenWidth(), bottom = context_.getScreenHeight() - setupMargin;
    // At a width of 1400 the columns 1, 3 and 5 start at 200, 600 and 1000, each 200 wide with as
    // much space between them.
    const core::recti place(column * width / columns, bottom - rowHeight_, (column + 1) * width / columns,
                            bottom);
    return gui_.addButton(place, &window_.get(), style, caption);
}

bool AttitudeSetupDialog::run(IniFile& ini, const std::string& section) {
    load(ini, section);
    context_.eventReceiver->setBackButton(cancel_);
    runModalLoop(context_, {.isOpen = [this] { return !isConfirmed_.has_value(); },
                            .processEvent = [this](const SEvent& event) { processEvent(event); }});
    // The value is still empty if the loop ended without Ok or Cancel. That counts as cancelled,
    // and ini keeps its old values.
    if (!isConfirmed_.value_or(false)) return false;
    store(ini, section);
    return true;
}

void AttitudeSetupDialog::load(const IniFile& ini, const std::string& section) {
    for (const auto& [key, byDefault] : setupDefaults) {
        std::string text = ini.get(section, key, byDefault);
        // A stored value goes through a double and so appears in the format that store writes. A
        // default is shown just as it stands in the table.
        if ((key == "MaxAcc" || key == "gpsK") && ini.isAvailable(section, key))
            text = convertToString(convertStringTo<double>(text));
        fields_.at(key)->setText(convertUtf8ToWString(text).c_str());
    }
    modes_->setSelected(ini.getInt(section, "lmodeSelected"));
    // A missing entry means that the filter is on, and so does any whole number but 0.
    useFilter_->setChecked(convertStringTo<int>(ini.get(section, "UseGPSFilter", "1")) != 0);
    followFilterBox();
}

void AttitudeSetupDialog::store(IniFile& ini, const std::string& section) const {
    // The timeout is written as a whole number, the others as doubles, even FallbackSpeed. A
    // disabled box is stored too.
    for (const auto& [key, field] : fields_)
        ini.set(section, key,
                key == "timeout" ? std::to_string(convertWStringTo<int>(field->getText()))
                                 : convertToString(convertWStringTo<double>(field->getText())));
    ini.set(section, "lmodeSelected", std::to_string(modes_->getSelected()));
    ini.set(section, "UseGPSFilter", useFilter_->isChecked() ? "1" : "0");
}

void AttitudeSetupDialog::processEvent(const SEvent& event) {
    if (event.EventType != EET_GUI_EVENT) return;
    if (event.GUIEvent.EventType == EGET_CHECKBOX_CHANGED) followFilterBox();
    if (event.GUIEvent.EventType != EGET_BUTTON_CLICKED) return;
    if (event.GUIEvent.Caller == ok_) isConfirmed_ = true;
    if (event.GUIEvent.Caller == cancel_) isConfirmed_ = false;
    // Help leaves isConfirmed_ empty, so the dialog stays open.
    if (event.GUIEvent.Caller == help_) context_.showHelpPage("Accuracy.hti");
}

// The limit can be edited only while the filter is on. As setChecked raises no event, load calls
// this itself after setting the box.
void AttitudeSetupDialog::followFilterBox() { fields_.at("MaxAcc")->setEnabled(useFilter_->isChecked()); }
