/*
 * Builds a small window over SensorManager's fallback pressure and its two switches, and keeps it
 * in step with them. open() creates the elements, update() refreshes them while the window is
 * open, and processEvent() turns edits and clicks into settings. The edit box holds whole steps of
 * the pilot's pressure unit, while SensorManager gets and gives mbar, so toSteps() and
 * getMbarPerStep() stand between the two. The element pointers are valid only while window_ holds
 * a window, which is why update() and processEvent() test it first.
 */
#include "app/menu/AltimeterWindow.h"

#include <algorithm>
#include <cmath>

#include "foundation/text/UnitConverter.h"
#include "foundation/text/strings.h"
#include "gui/toolkit/BeautifulCheckBox.h"
#include "gui/toolkit/NumberEditBox.h"
#include "sensors/core/SensorManager.h"
#include "shell/Context.h"

using namespace irr;
using namespace gui;

/// No weather has had another pressure at sea level.
constexpr double lowestPressure = 850, highestPressure = 1100;  // mbar

/// The smallest change that an altimeter in the pilot's unit knows.
static double getMbarPerStep(const units::UnitConverter& units) {
    // The factor is the mbar in one of the pilot's units, and each displayed digit makes the step
    // ten times finer. With a factor of 1 and one digit a step is 0.1 mbar, so toSteps() makes
    // 10132 of 1013.2 mbar.
    return units::UnitConverter::pressureFactors[units::MBAR][units.getDefaultUnit(units::PRESSURE)] /
           std::pow(10, units.getPressureDigits());
}

static s32 toSteps(const units::UnitConverter& units, double mbar) {
    // Rounds to the nearest step, since a cast alone would cut 10131.9999 down to 10131.
    return static_cast<s32>(std::lround(mbar / getMbarPerStep(units)));
}

void AltimeterWindow::open() {
    const MenuWindow& window = window_.emplace(context_, 12, 7, MenuWindow::Place::Middle);
    const auto getRow = [&window](int row) { return window.getCell(row, 0, 1); };
    const SensorManager& sensors = *context_.sensorManager;
    const units::UnitConverter& units = *context_.unitConverter;
    const NumberEditBox::Range range{toSteps(units, lowestPressure), toSteps(units, highestPressure), 1, 10};

    reading_ = window.addText(L"", getRow(0));
    source_ = window.addText(L"", getRow(1));
    window.addText(units.getDefaultUnit(units::PRESSURE) == units::HG ? L"Pressure at sea level [inHg]:"
                                                                      : L"Pressure at sea level [mbar]:",
                   getRow(2));
    pressure_ = addNumberEditBox(*context_.device->getGUIEnvironment(), &window.getElement(), getRow(3),
                                 2 * context_.getRecommendedButtonHeight(), range,
                                 toSteps(units, sensors.getFallbackSeaLevelPressure()));
    usePressure_ = addCheckBox(L"Use this pressure", getRow(4), sensors.getForceAltimeterFallback());
    useGNSS_ = addCheckBox(L"GNSS altitude", getRow(5), sensors.getForceGNSSAltitude());
    close_ = window.addCloseButton(window.getCell(6, 0.3, 0.7));
    // update() calls this only when the value differs from the setting, and here they are equal
    // from the start.
    showPressure();
    update();
}

BeautifulCheckBox* AltimeterWindow::addCheckBox(const wchar_t* caption, const core::recti& place,
                                                bool checked) {
    auto* box = new BeautifulCheckBox(context_.device->getGUIEnvironment(), caption, {.centerV = true},
                                      {.parent = &window_->getElement(), .rectangle = place});
    box->setChecked(checked);
    // Unticking the box that was in force passes null, which clears both and leaves the choice of
    // source to SensorManager.
    box->setOnClickCallback(
        [this, box](IAggregatableGUIElement*) { choose(box->isChecked() ? box : nullptr); });
    return box;
}

static const wchar_t* describeSource(const SensorManager& sensors) {
    if (sensors.getIndicatedAltitudeSource() != ISensorData::ALTITUDE) return L"In force: this pressure";
    // From here on the altitude comes from GNSS. The last two cases tell why: the pilot wants the
    // fallback pressure but it isn't in use, or nothing was forced at all.
    if (sensors.getForceGNSSAltitude()) return L"In force: GNSS altitude";
    return sensors.getForceAltimeterFallback() ? L"In force: GNSS (no pressure sensor)"
                                               : L"In force: GNSS altitude (automatic)";
}

void AltimeterWindow::update() const {
    if (!window_) return;
    const std::optional<double> altitude = context_.sensorManager->getIndicatedAltitude();
    const units::UnitConverter& units = *context_.unitConverter;
    std::wstring text = L"Altitude: ";
    if (!altitude)
        text += L"unknown";
    else
        text +=
            convertToWString(std::lround(units.convertToDefaultUnit(units::ALTITUDE, *altitude, units::M))) +
            L" " + units.getDefaultUnitLabel(units::ALTITUDE);
    text += L" (" + context_.sensorManager->getAltimeterSetting() + L")";
    if (text != reading_->getText()) reading_->setText(text.c_str());
    // The view makes the comparison one of text and not of addresses. Its data() may go to
    // setText() because describeSource() returns literals, which end with a null.
    const std::wstring_view source = describeSource(*context_.sensorManager);
    if (source != source_->getText()) source_->setText(source.data());

    // An autopilot may set it as well.
    const s32 pressure = toSteps(units, context_.sensorManager->getFallbackSeaLevelPressure());
    // Compares steps and not mbar, so a setting that was rounded for display doesn't count as a
    // change. Only the display follows here; going through applyPressure() would also tick "Use
    // this pressure".
    if (pressure == pressure_->getValue()) return;
    pressure_->setValue(pressure);
    showPressure();
}

void AltimeterWindow::processEvent(const SEvent& event) {
    if (!window_ || event.EventType != EET_GUI_EVENT) return;
    if (event.GUIEvent.EventType == EGET_NUMBER_CHANGED && event.GUIEvent.Caller == pressure_)
        applyPressure();
    // Closing comes last, as it destroys the window whose elements the lines above use.
    if (window_->takeClick(event) == close_) close();
}

void AltimeterWindow::applyPressure() const {
    // The inverse of toSteps(): 10132 steps of 0.1 mbar are stored as 1013.2 mbar.
    context_.sensorManager->setFallbackSeaLevelPressure(pressure_->getValue() *
                                                        getMbarPerStep(*context_.unitConverter));
    showPressure();
    // Whoever enters a pressure wants it used, so this ticks its box and thereby ends a forced
    // GNSS altitude.
    choose(usePressure_);
}

void AltimeterWindow::showPressure() const {
    const int digits = context_.unitConverter->getPressureDigits();
    // Puts the decimal point back into the count of steps: with two digits, 2992 is shown as
    // 29.92.
    const std::string text = roundToString(pressure_->getValue() / std::pow(10, digits), digits);
    pressure_->getStaticText()->setText(convertStringToWString(text).c_str());
}

void AltimeterWindow::choose(const BeautifulCheckBox* ticked) const {
    // At most one box stays ticked, so the two switches set below are not both on. With null both
    // go off.
    for (BeautifulCheckBox* box : {usePressure_, useGNSS_}) box->setChecked(box == ticked);
    context_.sensorManager->setForceAltimeterFallback(usePressure_->isChecked());
    context_.sensorManager->setForceGNSSAltitude(useGNSS_->isChecked());
    context_.device->getGUIEnvironment()->setFocus(nullptr);
}
