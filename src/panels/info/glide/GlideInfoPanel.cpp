#include "panels/info/glide/GlideInfoPanel.h"

#include <cmath>
#include <sstream>

#include "aircraft/AircraftManager.h"
#include "foundation/clock.h"
#include "foundation/geo/geodesy.h"
#include "foundation/text/IniFile.h"
#include "graphics/drawing/Drawer2D.h"
#include "graphics/skin/Skin.h"
#include "gui/EditType.h"
#include "gui/guiUtilities.h"
#include "panels/info/boxColours.h"
#include "procedures/ProcedureManager.h"
#include "sensors/core/SensorManager.h"
#include "sensors/records/Altitude_Data.h"
#include "sensors/records/GroundSpeed_Data.h"
#include "sensors/records/Position_Data.h"
#include "sensors/records/VerticalSpeed_Data.h"
#include "shell/Context.h"
#include "shell/IniEditor.h"

using namespace irr;

namespace {

constexpr char boxPicture[] = "media/onesegment.png";
constexpr wchar_t question[] =
    L"Please enter your inverse glide ratio (e.g. 40 for 1:40) or 0 for your aircraft's default glide ratio:";

}  // namespace

GlideInfoPanel::GlideInfoPanel(Context& context, video::SColor colour)
    : context_(context),
      gui_(*context.device->getGUIEnvironment()),
      colour_(colour),
      box_(*gui_.getVideoDriver(), *context.drawer, context.getPath(boxPicture), 0.4f, 0.1f),
      text_(context),
      ratioButton_(
          gui_.addButton({0, 0, 10, 10}, nullptr, context.skin->getButtonStyle("yellowVis"), L"1:40")),
      input_(addInputWindow(gui_, nullptr, {.title = question, .ok = L"Ok", .text = L"0"})) {
    input_.editBox->setID(INT_EDIT);
    OnHideGUI();
}

GlideInfoPanel::~GlideInfoPanel() {
    hideInputWindow();  // a modal window that can be seen keeps the focus
    removeWithFocus(gui_, *ratioButton_);
    input_.window->remove();
}

void GlideInfoPanel::render(const core::recti& area) {
    info_.update(readInputs(), *context_.unitConverter, getSecs());
    const GlideInfo::Texts& texts = info_.getTexts();

    const auto at = [&area](double x, double y) {
        return core::position2di(static_cast<s32>(area.UpperLeftCorner.X + area.getWidth() * x),
                                 static_cast<s32>(area.UpperLeftCorner.Y + area.getHeight() * y));
    };
    const video::SColor ink = getLabelColour(colour_, colour_);
    box_.drawButton(area, nullptr, colour_);
    text_.draw(L"Glide Ratio / Glide Alt.:", {at(0.05, 0.05), at(0.65, 0.35)}, ink, PanelText::Place::Top);
    text_.draw(L"  Average\nVert. Speed:", {at(0.675, 0.05), at(0.95, 0.65)}, ink, PanelText::Place::Top);
    drawArrival(texts.arrivalAtSetRatio, {at(0.05, 0.65), at(0.35, 0.95)});
    text_.draw(texts.measuredRatio.c_str(), {at(0.35, 0.35), at(0.65, 0.65)}, ink);
    drawArrival(texts.arrivalAtMeasuredRatio, {at(0.35, 0.65), at(0.65, 0.95)});
    text_.draw(texts.verticalSpeed.c_str(), {at(0.65, 0.65), at(0.95, 0.95)}, ink);
    gui_.getVideoDriver()->draw2DLine(at(0.6625, 0.05), at(0.6625, 0.95), ink);

    ratioButton_->setVisible(true);
    ratioButton_->setRelativePosition(core::recti(at(0.05, 0.35), at(0.35, 0.65)));
    if (texts.setRatio != ratioButton_->getText()) ratioButton_->setText(texts.setRatio.c_str());
}

void GlideInfoPanel::drawArrival(const GlideInfo::Arrival& arrival, const core::recti& box) {
    constexpr u32 red = 0xFFFF0000, white = 0xFFFFFFFF;
    if (arrival.isBelowGround) {
        const core::position2di margin = box.getSize() / 12;
        gui_.getVideoDriver()->draw2DRectangle(red,
                                               {box.UpperLeftCorner + margin, box.LowerRightCorner - margin});
    }
    text_.draw(arrival.text.c_str(), box,
               arrival.isBelowGround ? white : getLabelColour(colour_, colour_).color);
}

GlideInfo::Inputs GlideInfoPanel::readInputs() const {
    const SensorManager& sensors = *context_.sensorManager;
    GlideInfo::Inputs inputs{.inverseGlideRatio = getInverseGlideRatio()};

    const ProcedureManager& plan = *context_.procedureManager;
    const auto* const position = sensors.getDefaultData<Position_Data>(ISensorData::POSITION);
    const auto* const altitude = sensors.getDefaultData<Altitude_Data>(ISensorData::ALTITUDE);
    if (position && altitude && plan.getCurrentProcedure() != plan.getNullProcedure()) {
        inputs.distance = calcDistance2(plan.getCurrentProcedure()->getLocationPosition(),
                                        {position->longitude, position->latitude});
        inputs.altitude = altitude->altitude;
        inputs.elevation = plan.findTargetElevation().value_or(0);  // nobody arrives below the sea
    }

    const auto* const speed = sensors.getDefaultData<GroundSpeed_Data>(ISensorData::GROUND_SPEED);
    const auto* const climb = sensors.getDefaultData<VerticalSpeed_Data>(ISensorData::VERTICAL_SPEED);
    if (speed) inputs.groundSpeed = speed->groundSpeed * metresPerNauticalMile / 3600;
    if (climb) inputs.verticalSpeed = climb->verticalSpeed;
    return inputs;
}

int GlideInfoPanel::getInverseGlideRatio() const {
    if (userRatio_ != 0) return userRatio_;
    const AircraftManager& aircrafts = *context_.aircraftManager;
    const Aircraft* const aircraft = aircrafts.getAircraft(aircrafts.getCurrentAircraftIndex());
    return aircraft ? static_cast<int>(std::lround(aircraft->inverseGlideRatio)) : 0;
}

bool GlideInfoPanel::processEvent(const SEvent& event) {
    const gui::IGUIElement* const button = getClickedButton(event);
    if (!button) return true;
    if (button == ratioButton_) showInputWindow();
    if (button == input_.okButton) {
        userRatio_ = 0;
        std::wistringstream(input_.editBox->getText()) >> userRatio_;
    }
    if (button == input_.okButton || button == input_.cancelButton) hideInputWindow();
    return true;
}

/// The window goes too: on another page nobody would answer its buttons.
void GlideInfoPanel::OnHideGUI() {
    ratioButton_->setVisible(false);
    hideInputWindow();
}

void GlideInfoPanel::showInputWindow() {
    input_.window->setVisible(true);
    gui_.setFocus(input_.editBox);
}

void GlideInfoPanel::hideInputWindow() {
    input_.window->setVisible(false);
    if (findGUIElement(input_.window->getParent(), gui_.getFocus())) gui_.setFocus(nullptr);
}

GlideInfoPanelFactory::GlideInfoPanelFactory(Context& context)
    : IPanelFactory(context), preview_(context.getPicture(boxPicture)) {}

void GlideInfoPanelFactory::loadSetupFromIni(const IniFile& ini, const std::string& section) {
    colour_ = readBoxColour(ini, section);
}

bool GlideInfoPanelFactory::setup(IniFile& ini, const std::string& section) {
    IniEditor editor(context_, section, std::vector<IniEntry>{getBoxColourEntry()}, "Details.hti");
    const bool accepted = editor.run(ini);
    ini.set(section, "SensorCount", "0");
    return accepted;
}

void GlideInfoPanelFactory::renderPreview(const core::recti& area) {
    context_.drawer->setColor(colour_);
    context_.drawer->draw(preview_, area);
    context_.drawer->setColor(0xFFFFFFFF);
    static const core::stringw name(L"GlideInfo");
    gui::IGUIFont& font = *context_.skin->getFont();
    const core::dimension2di size(font.getDimension(name.c_str()));
    if (size.Width < area.getWidth() && size.Height < area.getHeight())
        font.draw(name, area, getLabelColour(colour_, colour_), true, true, &area);
}

std::unique_ptr<IPanel> GlideInfoPanelFactory::createPanel() {
    return std::make_unique<GlideInfoPanel>(context_, colour_);
}
