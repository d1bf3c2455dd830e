#include "app/menu/AltimeterWindow.h"

#include <algorithm>
#include <cmath>

#include "foundation/text/UnitConverter.h"
#include "foundation/text/strings.h"
#include "gui/guiUtilities.h"
#include "gui/toolkit/BeautifulCheckBox.h"
#include "gui/toolkit/NumberEditBox.h"
#include "panels/PanelManager.h"
#include "sensors/core/SensorManager.h"
#include "shell/Context.h"
#include "shell/EventReceiver.h"
#include "shell/input/ShortcutManager.h"

using namespace irr;
using namespace gui;

/// No weather has had another pressure at sea level.
constexpr double lowestPressure = 850, highestPressure = 1100;  // mbar

/// The smallest change that an altimeter of that unit knows.
struct PressureUnit {
    const wchar_t* prompt;
    double mbarPerStep;
    int digits;  // after the decimal point
};

static PressureUnit getPressureUnit(const Context& context) {
    if (context.unitConverter->getDefaultUnit(units::PRESSURE) == units::MBAR)
        return {L"Pressure at sea level [mbar]:", 1, 0};
    return {L"Pressure at sea level [inHg]:",
            units::UnitConverter::pressureFactors[units::MBAR][units::HG] / 100, 2};
}

AltimeterWindow::AltimeterWindow(Context& context) : context_(context), panels_(*context.panelManager) {}

void AltimeterWindow::open() {
    close();
    const core::recti panels = context_.getPanelArea();
    const s32 row = context_.getRecommendedButtonHeight(), margin = row / 3;
    constexpr int rows = 7;
    const core::dimension2di size(std::min(12 * row, panels.getWidth()), rows * (row + margin) + margin);
    const core::position2di corner = panels.getCenter() - core::position2di(size.Width / 2, size.Height / 2);
    const core::recti place(corner, size);

    IGUIEnvironment& gui = *context_.device->getGUIEnvironment();
    window_ = hold(gui.addWindow(place));
    window_->getCloseButton()->setVisible(false);
    window_->setDrawTitlebar(false);
    window_->setDraggable(false);
    addControls(size, margin, row);
    showPressure();
    update();

    context_.eventReceiver->setBackButton(close_);
    panels_.updateNonMessageYArea(place.UpperLeftCorner.Y, place.LowerRightCorner.Y);
}

void AltimeterWindow::addControls(core::dimension2di size, s32 margin, s32 row) {
    IGUIEnvironment& gui = *context_.device->getGUIEnvironment();
    auto getRow = [&, top = margin]() mutable {
        const core::recti place(margin, top, size.Width - margin, top + row);
        top += row + margin;
        return place;
    };
    const SensorManager& sensors = *context_.sensorManager;
    const PressureUnit unit = getPressureUnit(context_);

    reading_ = gui.addStaticText(L"", getRow(), false, false, window_.get());
    reading_->setTextAlignment(EGUIA_CENTER, EGUIA_CENTER);
    source_ = gui.addStaticText(L"", getRow(), false, false, window_.get());
    source_->setTextAlignment(EGUIA_CENTER, EGUIA_CENTER);
    gui.addStaticText(unit.prompt, getRow(), false, false, window_.get())
        ->setTextAlignment(EGUIA_UPPERLEFT, EGUIA_CENTER);

    const auto toSteps = [&unit](double mbar) {
        return static_cast<s32>(std::lround(mbar / unit.mbarPerStep));
    };
    const NumberEditBox::Range range{toSteps(lowestPressure), toSteps(highestPressure), 1, 10};
    pressure_ = addNumberEditBox(gui, window_.get(), getRow(), 2 * row, range,
                                 toSteps(sensors.getFallbackSeaLevelPressure()));
    usePressure_ = addCheckBox(L"Use this pressure", getRow(), sensors.getForceAltimeterFallback());
    useGNSS_ = addCheckBox(L"GNSS altitude", getRow(), sensors.getForceGNSSAltitude());

    core::recti place = getRow();
    const s32 halfWidth = context_.getRecommendedButtonWidth() / 2, middle = size.Width / 2;
    place.UpperLeftCorner.X = middle - halfWidth;
    place.LowerRightCorner.X = middle + halfWidth;
    close_ = gui.addButton(place, window_.get(), -1, L"Close");
    context_.shortcutManager->addShortcut({KEY_ESCAPE}, *close_);
}

BeautifulCheckBox* AltimeterWindow::addCheckBox(const wchar_t* caption, const core::recti& place,
                                                bool checked) {
    auto* box = new BeautifulCheckBox(context_.device->getGUIEnvironment(), caption, {.centerV = true},
                                      {.parent = window_.get(), .rectangle = place});
    box->setChecked(checked);
    box->setOnClickCallback(
        [this, box](IAggregatableGUIElement*) { choose(box->isChecked() ? box : nullptr); });
    return box;
}

void AltimeterWindow::close() {
    if (!window_) return;
    removeWithFocus(*context_.device->getGUIEnvironment(), *window_);
    window_.reset();
    context_.eventReceiver->setBackButton(nullptr);
    panels_.clearNonMessageYArea();
}

static const wchar_t* describeSource(const SensorManager& sensors) {
    if (sensors.getIndicatedAltitudeSource() != ISensorData::ALTITUDE) return L"In force: this pressure";
    const bool wantsPressure = sensors.getForceAltimeterFallback() && !sensors.getForceGNSSAltitude();
    return wantsPressure ? L"In force: GNSS (no pressure sensor)" : L"In force: GNSS altitude";
}

void AltimeterWindow::update() const {
    if (!window_) return;
    const double altitude = context_.sensorManager->getIndicatedAltitude();  // metres
    const units::UnitConverter& units = *context_.unitConverter;
    std::wstring text = L"Altitude: ";
    if (altitude == -1)
        text += L"unknown";
    else
        text +=
            convertToWString(std::lround(units.convertToDefaultUnit(units::ALTITUDE, altitude, units::M))) +
            L" " + units.getDefaultUnitLabel(units::ALTITUDE);
    text += L" (" + context_.sensorManager->getAltimeterSetting() + L")";
    if (text != reading_->getText()) reading_->setText(text.c_str());
    const std::wstring_view source = describeSource(*context_.sensorManager);
    if (source != source_->getText()) source_->setText(source.data());
}

void AltimeterWindow::processEvent(const SEvent& event) {
    if (!window_ || event.EventType != EET_GUI_EVENT) return;
    const IGUIElement* const caller = event.GUIEvent.Caller;
    if (event.GUIEvent.EventType == EGET_NUMBER_CHANGED && caller == pressure_) applyPressure();
    if (event.GUIEvent.EventType != EGET_BUTTON_CLICKED || !findGUIElement(window_.get(), caller)) return;
    context_.device->getGUIEnvironment()->setFocus(nullptr);  // maps ignore fingers while a button has it
    if (caller == close_) close();
}

void AltimeterWindow::applyPressure() const {
    context_.sensorManager->setFallbackSeaLevelPressure(pressure_->getValue() *
                                                        getPressureUnit(context_).mbarPerStep);
    showPressure();
    choose(usePressure_);
}

void AltimeterWindow::showPressure() const {
    const int digits = getPressureUnit(context_).digits;
    const std::string text = roundToString(pressure_->getValue() / std::pow(10, digits), digits);
    pressure_->getStaticText()->setText(convertStringToWString(text).c_str());
}

void AltimeterWindow::choose(const BeautifulCheckBox* ticked) const {
    for (BeautifulCheckBox* box : {usePressure_, useGNSS_}) box->setChecked(box == ticked);
    context_.sensorManager->setForceAltimeterFallback(usePressure_->isChecked());
    context_.sensorManager->setForceGNSSAltitude(useGNSS_->isChecked());
    context_.device->getGUIEnvironment()->setFocus(nullptr);
}
