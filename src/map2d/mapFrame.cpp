/*
 * Draws one frame of a map in layers, from the bottom up. Gestures, sensors and windows are
 * brought up to date first, then come the background, terrain and chart, and on top of them the
 * aircraft, traffic and controls. Towards the end it decides whether a map left alone should leave
 * free mode or drop its offset, which shows from the next frame on. The order of the calls is the
 * order of the layers.
 */
#include "map2d/mapFrame.h"

#include "graphics/drawing/Drawer2D.h"
#include "graphics/engine.h"
#include "gui/guiUtilities.h"
#include "map2d/MapParts.h"
#include "map2d/chart/NoMipMapsScope.h"
#include "panels/PanelManager.h"
#include "panels/drawingNotice.h"
#include "procedures/ProcedureManager.h"
#include "procedures/ownAircraft.h"
#include "sensors/core/Trust.h"
#include "shell/Context.h"
#include "shell/EventReceiver.h"

using namespace irr;

namespace {

// Of 255, so about a sixteenth of the background's colour is left.
constexpr u32 transparentBackgroundAlpha = 0x10;
constexpr u32 separatorColour = 0x80000000;

// Comes before any drawing, so that all layers of the frame share one state of the view.
void updateView(MapParts& parts, const core::recti& panel) {
    const gui::IGUIElement& gui = *parts.scene.context.device->getGUIEnvironment()->getRootGUIElement();
    parts.controls.motion.update(parts.scene.isFingerOn(MapFinger::Map),
                                 isOverlayedByGUIElements(gui, panel.getCenter()));
    parts.ownship.readSensors(parts.controls.motion);
    parts.chart.setPanel(panel);
    parts.pointer.checkLongPress();
    parts.longTapMenu.show();
    parts.creationWindow.update();
    parts.terrain.keepViewCovered();
}

void renderBackgroundAndTerrain(MapParts& parts) {
    const MapScene& scene = parts.scene;
    video::SColor background = scene.getStyle().background;
    if (scene.setup.transparentChart) background.setAlpha(transparentBackgroundAlpha);
    scene.fill({0, 0, scene.view.getWidth(), scene.view.getHeight()}, background);
    // Beneath pictures that hide all of it, it would take half as long again, for nothing.
    const bool isSeenThroughGaps = parts.background.hasGaps();
    if (isSeenThroughGaps) parts.terrain.render(false);
    const bool rasterDrawn = parts.background.render();
    // Terrain is drawn below where there are gaps, and again above once a raster was drawn. If no
    // gaps were reported but no raster came either, this is its only turn, so it isn't lost.
    if (rasterDrawn || !isSeenThroughGaps) parts.terrain.render(rasterDrawn);
}

void drawChart(MapParts& parts) {
    const MapScene& scene = parts.scene;
    if (parts.chart.advance()) {
        // The chart has changed, so what the list has found in it may no longer hold.
        parts.list.invalidate();
        if (scene.view.isFree() && parts.chart.usesRenderTargets()) parts.controls.motion.noteChange();
    }

    renderBackgroundAndTerrain(parts);
    parts.chart.render(parts.pinch.isUnderWay());

    // Knobs show only where legs can be dragged: on a map that isn't track up, with the lock open.
    // While an existing leg is dragged, its procedure is passed along.
    if (!scene.view.isTrackUp() && !scene.context.panelManager->isAccidentalChangeLocked())
        parts.route.drawKnobs(parts.legDrag.isExistingLeg() ? parts.legDrag.getProcedure() : nullptr);
    // The label solver takes all boxes at once, so it has to wait until the chart has queued the
    // last of them.
    if (parts.chart.isComplete()) parts.labels.render();
}

/// Highlights the selected element under the cross, and fits the buttons to it.
void showSelection(MapParts& parts) {
    parts.list.update();
    // While a restart is requested nothing counts as selected. The buttons are still set below, so
    // an earlier offer of procedures is withdrawn.
    const int id = parts.chart.isRestartRequested() ? noChartElement : parts.list.getSelected();
    bool offersProcedures = false;
    if (id != noChartElement) {
        parts.scene.highlight(id);
        const ProcedureManager* const plan = parts.scene.context.procedureManager;
        IChartElement* const element = parts.scene.load(id).element;
        offersProcedures = plan && element && plan->areProceduresPossible(element);
    }
    parts.buttons.setOffersProcedures(offersProcedures);
    parts.controls.setButtonsVisibility(true);
}

/// Outside the panel, or under what lies at its edges. It is seen through the strip that zooms.
bool isAircraftHidden(const MapParts& parts) {
    if (!parts.controls.motion.hasAircraft()) return false;
    const core::recti place = parts.ownship.getPlace();
    const core::vector2di middle = place.getCenter();
    // A symbol that is covered or cut off even in part counts as hidden, whereas for the corner
    // buttons its middle decides.
    return parts.scene.clipToUncovered(place) != place || parts.corner.isOnCompass(middle) ||
           parts.corner.isOnLock(middle);
}

constexpr double longestLookAsideSecs = 30;

/// In flight, a map that follows from afar would pass for the land below. But he may look at a place far
/// away, and open windows there.
void keepAircraftInSight(MapParts& parts) {
    const bool isHeld = parts.scene.finger || parts.pinch.isUnderWay();
    const Context& context = parts.scene.context;
    // All of this must hold together: no touch, half a minute without use, the aircraft out of
    // sight, a known position, and possibly in flight. On the ground the map stays where it was
    // put.
    if (!isHeld && parts.controls.motion.isLeftAlone(longestLookAsideSecs) && isAircraftHidden(parts) &&
        findOwnPosition(*context.sensorManager) && context.procedureManager->mayBeFlying())
        parts.controls.motion.dropOffset();
}

void drawFreeModeTools(MapParts& parts) {
    parts.freeModeTools.render(parts.list.getCount() > 0);
    parts.list.render(parts.buttons.getPlace(MapButtons::Next));
    constexpr double idleSecs = 5;
    if (parts.scene.context.eventReceiver->isFingerDown() || !parts.controls.motion.isIdle(idleSecs)) return;
    // Without a position the user may be reading the map by hand, far from where it was lost.
    const bool isLost = !isLive(getTrust(*parts.scene.context.sensorManager, ISensorData::POSITION));
    // Free mode survives the idle time in one case: the position is lost and the aircraft is
    // hidden. If it is lost but still in view, the mode ends as usual.
    if (!isLost || !isAircraftHidden(parts)) parts.controls.endFreeMode();
}

void drawOverChart(MapParts& parts) {
    // Read once, because drawFreeModeTools() may end free mode halfway. The rest of the frame then
    // still treats the map as free.
    const bool isFree = parts.scene.view.isFree();
    parts.ownship.renderNose();
    parts.nearObstacles.render();
    if (isFree) showSelection(parts);
    parts.ownship.render();
    parts.traffic.render();
    parts.ownship.renderFaintly();
    if (parts.chart.isRestartRequested() || !parts.chart.isComplete())
        drawDrawingNotice(parts.scene.context, parts.text,
                          {parts.scene.view.getWidth() / 2, parts.scene.view.getHeight() / 4});

    // Has to come before the checks for a hidden aircraft below, which ask where the corner
    // buttons are. In free mode they are lifted above the tools.
    parts.corner.render(isFree ? parts.freeModeTools.getHeight() : 0);
    if (isFree && !parts.chart.isRestartRequested()) drawFreeModeTools(parts);
    if (isFree) return;
    if (!parts.legDrag.getProcedure()) parts.zoomWidget.render();
    keepAircraftInSight(parts);
}

/// False when nothing of the area is on the screen.
bool drawPanel(MapParts& parts, const core::recti& area) {
    const MapScene& scene = parts.scene;
    const engine::ViewportScope viewport(scene.driver, area);
    if (!viewport) return false;
    const NoMipMapsScope noMipMaps(scene.driver);
    // Transforms now last from one drawing call to the next. The early return above comes before
    // this, so there is nothing to restore there.
    scene.drawer.setAutoResetTransformEnabled(false);
    // Takes the area of the viewport, which may differ from the one asked for.
    updateView(parts, viewport.area);
    drawChart(parts);
    drawOverChart(parts);
    scene.drawer.setAutoResetTransformEnabled(true);
    scene.drawer.reset2DTransforms();
    return true;
}

}  // namespace

void renderMapFrame(MapParts& parts, const core::recti& area) {
    // Drawn once the viewport and mipmap scopes of drawPanel() have ended, and across the whole
    // area.
    if (drawPanel(parts, area)) parts.scene.context.panelManager->drawPanelSeperator(area, separatorColour);
}
