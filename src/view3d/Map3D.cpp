#include "view3d/Map3D.h"

#include "panels/PanelManager.h"
#include "panels/preferences.h"
#include "shell/Context.h"
#include "view3d/ViewParts.h"

using namespace irr;

Map3D::Map3D(Context& context, const ViewSetup& setup)
    : parts_(std::make_unique<ViewParts>(context, *this, setup)) {
    OnProcedureMeshExchanged();
}

Map3D::~Map3D() = default;

void Map3D::render(const core::recti& area) {
    renderFrame(*parts_, area);
    parts_->controls.update(area);
    parts_->context.panelManager->drawPanelSeperator(area, 0x80000000);
}

bool Map3D::processEvent(const SEvent& event) { return parts_->controls.processEvent(event); }

void Map3D::OnPageChange() { parts_->controls.OnPageChange(); }
void Map3D::OnHideGUI() { parts_->controls.hide(); }
void Map3D::OnFingerLost() { parts_->controls.OnFingerLost(); }
void Map3D::OnProcedureNodesDelete() { parts_->route.dropMesh(); }
void Map3D::OnProcedureMeshExchanged() { parts_->route.takeMesh(); }

// Options

const ViewOptions& Map3D::getOptions() const { return parts_->setup.options; }

void Map3D::applyCurrentConfiguration(IniFile& ini, const std::string& section) {
    getOptions().write(ini, section);
    parts_->configured = getOptions();
}

void Map3D::applyOptimizedSettings(OptimizedSettings settings) {
    ViewSwitches& active = parts_->setup.options;
    if (settings == Default) active = parts_->configured;
    active.applyPreset(settings);
}

std::any Map3D::getChoices() const { return parts_->viewpoint; }
void Map3D::setChoices(const std::any& choices) { parts_->viewpoint = std::any_cast<Viewpoint>(choices); }

void Map3D::saveOptions(const ViewOptions& options, bool forAllViews) {
    parts_->configured = parts_->setup.options = options;
    saveAsCustomProfile(parts_->context, *this, forAllViews);
}

// For the renderers

double Map3D::getViewRange() const { return parts_->setup.viewRange; }
const ChartPosition& Map3D::getPosition() const { return parts_->flight.position; }
const double& Map3D::getAltitude() const { return parts_->flight.altitude; }
bool Map3D::isInside(ChartPosition position) const { return parts_->area.isInside(position); }

void Map3D::renderNode(scene::ISceneNode& node) const { ::renderNode(parts_->context, node); }

void Map3D::renderLabel(std::string_view text, ChartPosition position, double labelAltitude,
                        double stemAltitude, int verticalOffset, bool withStem,
                        const video::SColor* textColor, bool withBox, const video::SColor* boxColor,
                        double distance) {
    parts_->labels.add(text, {position, labelAltitude, stemAltitude, verticalOffset, withStem,
                              textColor ? *textColor : parts_->setup.foregroundColor, withBox,
                              boxColor ? std::optional(*boxColor) : std::nullopt, distance});
}
