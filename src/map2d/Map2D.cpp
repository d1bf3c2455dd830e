/*
 * Passes the panel manager's calls and the chart renderers' requests on to the objects in
 * MapParts, and keeps no state of its own. Input is split by kind: GUI events go to the button
 * actions, touches to the pinch, mouse events to the pointer. Notices about changed data mostly
 * end in renewPicture(), which marks the chart as changed rather than drawing it at once.
 * Conversions between positions and pixels all go through getProjection(), which picks the tile's
 * projection or the panel's.
 */
#include "map2d/Map2D.h"

#include <iostream>

#include "foundation/text/strings.h"
#include "map2d/MapParts.h"
#include "map2d/input/buttonActions.h"
#include "map2d/mapFrame.h"
#include "map2d/view/pixels.h"
#include "panels/PanelManager.h"
#include "shell/Context.h"

using namespace irr;

// The parts get a reference to this map while it is still being constructed, with parts_ not yet
// set. Their constructors may keep it, but must not call methods that use parts_.
Map2D::Map2D(Context& context, const MapSetup& setup)
    : parts_(std::make_unique<MapParts>(context, *this, setup)) {}
// Defined here because the header only declares MapParts, and the unique_ptr needs the whole type
// to delete it.
Map2D::~Map2D() = default;

// As a panel

void Map2D::render(const core::recti& area) { renderMapFrame(*parts_, area); }

bool Map2D::renderOnTop(int pass, const core::recti&) {
    if (pass == 1) parts_->legDragOverlay.render();
    return true;
}

bool Map2D::processEvent(const SEvent& event) {
    // Comes before the check for a panel, so buttons and windows work even when the chart has none
    // yet.
    if (event.EventType == EET_GUI_EVENT) return processGUIEvent(*parts_, event.GUIEvent);
    if (!parts_->chart.hasPanel()) return true;
    if (const std::optional<engine::Touch> touch = engine::asTouch(event)) {
        // A dialog is in use. Hidden elements may keep the focus as well.
        const bool blocked =
            engine::isTrulyVisible(parts_->scene.context.device->getGUIEnvironment()->getFocus());
        // A lifted finger is passed on even when blocked. Otherwise a finger that was down when
        // the dialog opened would still count as down for the pinch.
        if (!blocked || touch->kind == engine::Touch::Up) parts_->pinch.processTouch(*touch);
    }
    // A touch goes on to this line too; only for mouse events does the pointer decide the result.
    return event.EventType != EET_MOUSE_INPUT_EVENT || parts_->pointer.processMouse(event.MouseInput);
}

void Map2D::processPanelEvent(const std::string& event, const EventParameters& parameters) {
    // In track up mode the request is dropped, as is one that lacks either coordinate.
    if (event != "gotoPos" || getView().isTrackUp()) return;
    const auto longitude = parameters.find("longitude"), latitude = parameters.find("latitude");
    if (longitude == parameters.end() || latitude == parameters.end()) return;
    parts_->controls.gotoPosition(
        {convertStringTo<double>(longitude->second), convertStringTo<double>(latitude->second)});
}

void Map2D::OnPageChange() {
    // Lets go of all fingers first, so that no gesture begun on the old page goes on in the new
    // one.
    parts_->pinch.liftAll();
    parts_->controls.motion.OnPageChange();
    OnHideGUI();
    parts_->chart.requestRestart();  // a map of another page may draw into the same tiles
}

void Map2D::OnHideGUI() {
    parts_->controls.endFreeMode();
    parts_->optionsWindow.hide();
    parts_->creationWindow.hide();
    parts_->longTapMenu.makeRoom();
}

void Map2D::OnFingerLost() { parts_->controls.forgetFinger(); }

void Map2D::OnChartChanged() {
    parts_->longTapMenu.removeLongTapWin();
    renewPicture();
}

void Map2D::OnChartStyleChanged() {
    // The terrain has to be renewed by itself; marking the chart as changed, as other notices do,
    // is not enough here.
    parts_->terrain.renew();
    renewPicture();
}

void Map2D::renewPicture() { parts_->chart.setChartChanged(true); }

void Map2D::OnFISDataChanged(bool newReport) {
    if (newReport) renewPicture();  // others are read in every frame
}

void Map2D::OnTerrainImageResult(const ChartPosition& northWest, const ChartPosition& southEast,
                                 video::IImage* image, bool undefined, float lowest, float average,
                                 float highest) {
    parts_->terrain.OnTerrainImageResult({northWest, southEast, undefined, lowest, average, highest}, image);
}

void Map2D::applyCurrentConfiguration(IniFile& ini, const std::string& section) {
    getOptions().write(ini, section);
    // Remembers what was written, so that applyOptimizedSettings(Default) can come back to it
    // after other presets.
    parts_->configured = getOptions();
}

void Map2D::applyOptimizedSettings(OptimizedSettings settings) {
    std::cout << "applyOptimizedSettings: " << settings << '\n';
    MapOptions& options = parts_->scene.options;
    // Only the switches are put back; the cast leaves alone what MapOptions holds beyond
    // MapSwitches. It must come before applyPreset(), whose keys would otherwise be overwritten.
    if (settings == Default) static_cast<MapSwitches&>(options) = parts_->configured;
    options.applyPreset(settings, parts_->scene.context.getStyle2D());
    renewPicture();
}

namespace {

// What getChoices() hands out inside a std::any. The type is known in this file only, so others
// can carry the value but not read it.
struct Look {
    bool trackUp;
    double zoom;
};

}  // namespace

std::any Map2D::getChoices() const { return Look{getView().isTrackUp(), getView().zoom}; }

void Map2D::setChoices(const std::any& choices) {
    // Throws std::bad_any_cast for anything that did not come from getChoices() of a Map2D, an
    // empty std::any included.
    const auto look = std::any_cast<Look>(choices);
    parts_->scene.view.zoom = look.zoom;
    // A look that was not track up leaves the mode as it is, so that part is restored in one
    // direction only.
    if (look.trackUp) parts_->scene.view.mode = MapView::Mode::TrackUp;
}

// What is shown

const MapOptions& Map2D::getOptions() const { return parts_->scene.options; }
const MapView& Map2D::getView() const { return parts_->scene.view; }
double Map2D::getAltitude() const { return parts_->scene.getAltitude(); }
double Map2D::getChartAltitude() const { return parts_->chart.getPass().getKnownAltitude(); }
int Map2D::getSymbolSize() const { return parts_->scene.sizes.symbol; }

// Positions and pixels

const Projection& Map2D::getProjection(bool grid) const {
    // Both projections give pixels, but of different areas: a point got with one value of `grid`
    // must be turned back with the same value.
    return grid ? parts_->chart.getTileProjection() : getView().getProjection();
}

core::vector2df Map2D::calcScreenCoordinatesf32(ChartPosition position, bool grid) const {
    return getProjection(grid).project(position);
}

core::vector2di Map2D::calcScreenCoordinates(ChartPosition position, bool grid) const {
    // Rounds only at the end. Callers that go on calculating should take the f32 version, which
    // keeps the fractions.
    return roundToPixel(calcScreenCoordinatesf32(position, grid));
}

ChartPosition Map2D::calcChartPositionFromScreenCoordinates(core::vector2df point, bool grid) const {
    return getProjection(grid).unproject(point);
}

core::vector2df Map2D::calcClosestVisibleScreenCoordinates(ChartPosition target, ChartPosition from,
                                                           bool grid) const {
    return getProjection(grid).projectTowards(target, from);
}

bool Map2D::isInside(ChartPosition position, double marginLon, double marginLat, bool grid) const {
    // The bounds are already extended beyond the visible area; the margins are added to that.
    return getProjection(grid).getExtendedBounds().contains(position, marginLon, marginLat);
}

bool Map2D::isMouseOverLine(const core::line2df& line, core::vector2di point) const {
    return parts_->painter.isMouseOverLine(line, point);
}

// Drawing

void Map2D::drawSingleMapElement(video::ITexture* texture, ChartPosition position, bool grid, float factor,
                                 std::optional<core::dimension2di> aspect) const {
    parts_->painter.drawSymbol(texture, calcScreenCoordinatesf32(position, grid), factor, aspect);
}

void Map2D::drawLine(const core::line2df& line, video::ITexture* texture, video::SColor colour, float anchor,
                     int thickness, bool arrow) const {
    parts_->painter.drawLine(line, texture, colour, anchor, thickness, arrow);
}

void Map2D::drawText(const std::string& text, core::vector2di point, video::SColor colour,
                     core::vector2df alignment, std::optional<video::SColor> background) {
    parts_->painter.drawText(text, point, colour, alignment, background);
}

// Labels

bool Map2D::handleOneTimeRenderLock(int id, bool alreadyLocked) {
    // The lock belongs to the chart's current pass, so an id is free again when a new drawing
    // begins.
    return parts_->chart.getPass().handleOneTimeRenderLock(id, alreadyLocked);
}

void Map2D::addRGDText(const std::wstring& text, const LabelPlace& place, const LabelLook& look) {
    parts_->labels.addRGDText(text, place, look);
}

void Map2D::addRGDCallback(IRGDCallback& callback, long long elementId, const LabelPlace& place,
                           core::dimension2du size) {
    parts_->labels.addRGDCallback(callback, elementId, place, size);
}

core::recti Map2D::calcFinalRGDContentRect(const RGDContent& box) const {
    return parts_->labels.calcFinalRGDContentRect(box);
}
