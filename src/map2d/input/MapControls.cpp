/*
 * Passes a change of the map on to all that depends on it: the view, its motion, chart and
 * terrain, the list and the buttons. A zoom can be split for gestures: they call modifyZoom()
 * without `announce` again and again, which changes the view alone, and refresh() once at their
 * end.
 */
#include "map2d/input/MapControls.h"

#include <iostream>

#include "map2d/chart/ChartLayer.h"
#include "map2d/chart/TerrainLayer.h"
#include "map2d/overlays/ElementList.h"
#include "map2d/overlays/MapButtons.h"
#include "shell/Context.h"
#include "shell/IScreen.h"

MapControls::MapControls(MapScene& scene, ChartLayer& chart, TerrainLayer& terrain, MapButtons& buttons,
                         ElementList& list)
    : motion(scene.view, scene.sizes.measure),
      scene_(scene),
      chart_(chart),
      terrain_(terrain),
      buttons_(buttons),
      list_(list) {}

void MapControls::modifyZoom(double value, bool announce, bool relative) {
    const double zoom = relative ? value * scene_.view.zoom : value;
    // Put this way round, the test refuses NaN too. Nothing is clamped: at 1.0 pixels per metre
    // zoomIn() asks for 1.5, and the zoom stays at 1.0.
    if (!(zoom >= leastZoom && zoom <= mostZoom)) return;
    scene_.view.zoom = zoom;
    scene_.view.recalculate();
    if (!announce) return;
    refresh();
    motion.noteChange();
}

void MapControls::refresh() {
    chart_.setChartChanged(true);
    terrain_.requestTerrainImage();
    holdOff();
}

void MapControls::holdOff() { chart_.holdOff(); }

void MapControls::toggleTrackUp() {
    if (!chart_.usesRenderTargets()) return;  // only tiles can be turned: the chart would stay north up
    motion.toggleTrackUp();
    // Asked after the toggle, so this is for a map that has just been turned track up.
    if (scene_.view.isTrackUp()) {
        list_.selectFirst();
        holdOff();
        setButtonsVisibility(false);
    }
    scene_.view.recalculate();
    terrain_.requestTerrainImage();
}

void MapControls::gotoPosition(ChartPosition position) {
    std::cout << "pos: " << position.longitude << ", " << position.latitude << '\n';
    motion.jumpTo(position);
    motion.noteChange();
    scene_.context.screen->setInterestingPoint(&position);
}

void MapControls::center() {
    motion.returnToAircraft();
    list_.selectFirst();
    holdOff();
}

void MapControls::setButtonsVisibility(bool show) {
    buttons_.setButtonsVisibility(show, list_.getCount());
    if (!show) scene_.context.screen->setInterestingPoint(nullptr);
}

void MapControls::resetMouseStates() {
    list_.selectFirst();
    doubleTapArmed = false;
}

void MapControls::forgetFinger() {
    if (scene_.isFingerOn(MapFinger::Map)) {
        motion.settleDrag();
        motion.stop();
    }
    if (scene_.isFingerOn(MapFinger::ZoomStrip)) refresh();
    if (scene_.isFingerOn(MapFinger::Leg)) scene_.view.mode = scene_.finger->formerMode;
    // Comes last, since the checks above and the former mode need the finger.
    scene_.finger.reset();
}

void MapControls::endFreeMode() {
    // The finger goes first: forgetting it may still settle a drag and write the view's mode,
    // which must not happen after follow().
    forgetFinger();
    motion.follow();
    setButtonsVisibility(false);
    resetMouseStates();
}
