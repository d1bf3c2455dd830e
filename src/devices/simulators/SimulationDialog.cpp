#include "devices/simulators/SimulationDialog.h"

#include <cmath>
#include <utility>

#include "charts/IChart.h"
#include "foundation/math/angles.h"
#include "foundation/text/UnitConverter.h"
#include "foundation/text/strings.h"
#include "graphics/skin/looks.h"
#include "gui/CMBox.h"
#include "shell/Context.h"
#include "shell/EventReceiver.h"
#include "shell/modalLoop.h"

using namespace irr;
using namespace gui;

std::optional<SimulationDialog::Location> SimulationDialog::run() {
    if (!context_.chart || context_.chart->getStaticElementCount() == 0) {
        showError(L"Error: No chart data installed.\nYou need to install chart data to use a location.");
        return {};
    }
    chosen_.reset();
    show();
    runModalLoop(context_, {.isOpen = [this] { return isOpen_; },
                            .processEvent = [this](const SEvent& event) { processEvent(event); },
                            .OnScreenChanged = [this] { show(); }});
    context_.eventReceiver->setBackButton(nullptr);
    context_.device->getGUIEnvironment()->setFocus(nullptr);
    window_->getWindow().setVisible(false);
    return chosen_;
}

/// The window covers the menu, which could otherwise take this sensor away.
void SimulationDialog::initScreenRelated() {
    const LayoutWindow& window = window_.emplace(context_, "simulation");
    window.get<IGUIListBox>("ldest").setItemHeight(context_.getRecommendedButtonHeight());
    window.get("bstop").setID(looks::Cancellation);
    window.get("bstart").setID(looks::Confirmation);
    altitudeCaption_ = window.get("textaltitude").getText();
    altitudeUnit_ = context_.unitConverter->getDefaultUnit(units::ALTITUDE);
    search_.init(nullptr, 0,
                 {.edit = &window.get<IGUIEditBox>("edest"),
                  .results = &window.get<IGUIListBox>("ldest"),
                  .recent = &window.get<IGUIButton>("brecent")},
                 true);
}

void SimulationDialog::show() {
    if (!window_) initScreenRelated();
    isOpen_ = !window_->isDamaged();
    if (!isOpen_) return;
    showAltitudeUnit();
    window_->getWindow().setVisible(true);
    focusTargetBox(*context_.device, &window_->get("edest"));
    context_.eventReceiver->setBackButton(&window_->get("bstop"));
}

/// The user may have chosen another one since the last time. The altitude that was entered stays the same.
void SimulationDialog::showAltitudeUnit() {
    const units::UnitConverter& converter = *context_.unitConverter;
    const std::wstring caption =
        altitudeCaption_ + L" [" + converter.getDefaultUnitLabel(units::ALTITUDE) + L"]:";
    window_->get("textaltitude").setText(caption.c_str());
    const int lastUnit = std::exchange(altitudeUnit_, converter.getDefaultUnit(units::ALTITUDE));
    if (lastUnit == altitudeUnit_) return;
    const double altitude =
        converter.convertToDefaultUnit(units::ALTITUDE, readNumber("ealtitude"), lastUnit);
    window_->get("ealtitude").setText(std::to_wstring(std::lround(altitude)).c_str());
}

void SimulationDialog::processEvent(const SEvent& event) {
    search_.processEvent(event);
    if (event.EventType != EET_GUI_EVENT) return;
    window_->Update(event.GUIEvent);
    if (event.GUIEvent.EventType != EGET_BUTTON_CLICKED) return;
    if (event.GUIEvent.Caller == &window_->get("bstart")) start();
    if (event.GUIEvent.Caller == &window_->get("bstop")) isOpen_ = false;
}

void SimulationDialog::start() {
    const int id = search_.getSelectedChartElement();
    const IChartElement* const element = id == noChartElement ? nullptr : context_.chart->getChartElement(id);
    if (!element) return showError(L"Error: No location selected.");

    const double altitude =
        readNumber("ealtitude") * units::UnitConverter::lengthFactors[units::M][altitudeUnit_];
    chosen_ = {element->getPosition(), static_cast<int>(Angle0to360(readNumber("eheading"))),
               static_cast<int>(std::lround(altitude))};
    search_.finish();
    isOpen_ = false;
}

int SimulationDialog::readNumber(const char* id) const {
    return convertWStringTo<int>(window_->get(id).getText());
}

void SimulationDialog::showError(const wchar_t* text) const { showMessageBox(*context_.device, text); }
