#include "view3d/input/ViewOptionsWindow.h"

#include "graphics/skin/looks.h"
#include "gui/guiUtilities.h"
#include "shell/Context.h"
#include "shell/EventReceiver.h"
#include "shell/LayoutWindow.h"

using namespace irr::gui;

constexpr std::pair<const char*, bool ViewOptions::*> checkBoxes[] = {
    {"cterrain", &ViewOptions::terrain},
    {"clowObstacles", &ViewOptions::lowObstacles},
    {"cprivateAirports", &ViewOptions::privateAirports},
    {"cheliports", &ViewOptions::heliports},
    {"cglider", &ViewOptions::glider},
    {"cclosed", &ViewOptions::closed},
    {"clowIFR", &ViewOptions::lowIFR},
    {"chighIFR", &ViewOptions::highIFR},
    {"cstandAlone", &ViewOptions::standAlone},
    {"crenderTrueMagHeading", &ViewOptions::renderTrueMagHeading},
    {"ctrueairspeed", &ViewOptions::renderTrueAirspeed},
};

ViewOptionsWindow::ViewOptionsWindow(Context& context) : context_(context) {}
ViewOptionsWindow::~ViewOptionsWindow() = default;

void ViewOptionsWindow::build() {
    layout_ = std::make_unique<LayoutWindow>(
        context_, "3dmapoptions", LayoutWindow::Options{.area = context_.getPanelArea(), .keepRatio = true});
    layout_->get("boptCancel").setID(looks::Cancellation);
    for (const char* id : {"boptOk", "bapplyall"}) layout_->get(id).setID(looks::Confirmation);
}

void ViewOptionsWindow::open(const ViewOptions& options) {
    if (!layout_ || layout_->isDamaged()) build();
    for (const auto& [id, value] : checkBoxes) layout_->get<IGUICheckBox>(id).setChecked(options.*value);
    if (layout_->isDamaged()) return;
    IGUIWindow& window = layout_->getWindow();
    window.setVisible(true);
    context_.eventReceiver->setBackButton(&layout_->get("boptCancel"));
    context_.device->getGUIEnvironment()->setFocus(&window);
}

bool ViewOptionsWindow::isOpen() const { return layout_ && layout_->getWindow().isVisible(); }

void ViewOptionsWindow::hide() {
    if (!layout_) return;
    layout_->getWindow().setVisible(false);
    IGUIEnvironment& gui = *context_.device->getGUIEnvironment();
    if (findGUIElement(&layout_->getWindow(), gui.getFocus())) gui.setFocus(nullptr);
}

ViewOptionsWindow::Answer ViewOptionsWindow::OnClick(const IGUIElement* button) {
    if (!isOpen()) return None;
    const auto is = [&](const char* id) { return button == &layout_->get(id); };
    const Answer answer = is("boptOk") ? ForThisView : is("bapplyall") ? ForAllViews : None;
    if (answer != None || is("boptCancel"))
        hide();
    else if (is("boptHelp"))
        context_.showHelpPage("Map3DOptions.hti");
    return answer;
}

ViewOptions ViewOptionsWindow::getOptions() const {
    ViewOptions options;
    for (const auto& [id, value] : checkBoxes) options.*value = layout_->get<IGUICheckBox>(id).isChecked();
    return options;
}
