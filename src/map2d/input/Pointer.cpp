/*
 * Follows one finger from press to lift. The press decides by its place what has been touched and
 * keeps that in the scene's finger; moving and lifting then act on this target alone, wherever the
 * finger has got to. The long press has no event of its own: it is checked once a frame, and
 * opening its menu ends the finger and the free mode.
 */
#include "map2d/input/Pointer.h"

#include <algorithm>
#include <cmath>

#include "map2d/MapParts.h"
#include "map2d/mapSecs.h"
#include "map2d/view/pixels.h"
#include "panels/PanelManager.h"
#include "shell/Context.h"

using namespace irr;
using Mode = MapView::Mode;

constexpr double longPressSecs = 1;
constexpr double longPressReachPerMeasure = 0.02;
constexpr double longestTapSecs = 1;

bool Pointer::processMouse(const SEvent::SMouseInput& mouse) {
    MapScene& scene = parts_.scene;
    const core::recti& panel = scene.view.getPanel();
    const core::vector2di point = core::vector2di(mouse.X, mouse.Y) - panel.UpperLeftCorner;
    const bool isInside =
        point.X >= 0 && point.Y >= 0 && point.X < panel.getWidth() && point.Y < panel.getHeight();
    // While the pinch owns the pointer, no single finger is pressed, moved or lifted here.
    if (parts_.pinch.ownsPointer()) return !isInside;

    if (mouse.Event == EMIE_LMOUSE_PRESSED_DOWN && isInside) press(point);
    // No test for the inside: a finger that came down in the panel is followed beyond its edges.
    if (mouse.Event == EMIE_MOUSE_MOVED && scene.finger) move(point);
    if (isInside || scene.finger) parts_.controls.motion.noteChange();
    if (mouse.Event == EMIE_LMOUSE_LEFT_UP && scene.finger) lift(point);
    return !isInside;
}

/// Picks a leg up, if there is one.
MapFinger::Target Pointer::findTarget(core::vector2di point) {
    const MapView& view = parts_.scene.view;
    if (parts_.corner.isOnCompass(point)) return MapFinger::Compass;
    if (parts_.corner.isOnLock(point)) return MapFinger::Lock;
    // Only one of the two can be touched at a time: the list while the map is free, the zoom strip
    // otherwise.
    if (view.isFree() ? parts_.list.isAt(point) : parts_.zoomWidget.isAt(point))
        return view.isFree() ? MapFinger::List : MapFinger::ZoomStrip;
    const bool mayPick = !view.isTrackUp() && !parts_.controls.motion.isGliding() &&
                         !parts_.scene.context.panelManager->isAccidentalChangeLocked();
    // pick() has an effect, so it must stay behind `mayPick`: a leg isn't picked up while the map
    // is track up or gliding, or while the panels are locked against accidental changes.
    return mayPick && parts_.legDrag.pick(toFloat(point)) ? MapFinger::Leg : MapFinger::Map;
}

void Pointer::press(core::vector2di point) {
    MapScene& scene = parts_.scene;
    MapControls& controls = parts_.controls;
    controls.forgetFinger();  // its release was lost
    // Keeps the mode before a leg sets it to north up below; lift() and forgetFinger() put it
    // back.
    scene.finger = {findTarget(point), point, mapSecs(), scene.view.mode};
    if (scene.finger->target == MapFinger::ZoomStrip) parts_.zoomWidget.press();
    if (scene.finger->target == MapFinger::Leg) {
        scene.view.mode = Mode::NorthUp;
        controls.setButtonsVisibility(false);
    }
    if (scene.finger->target == MapFinger::Map) pressMap();
}

void Pointer::pressMap() {
    MapScene& scene = parts_.scene;
    MapControls& controls = parts_.controls;
    // The press that frees the map disarms the double tap, so its own tap doesn't move the map.
    // Lifting arms it, and the next tap, on a map that is now free, brings its point to the
    // middle.
    if (!scene.view.isFree()) controls.resetMouseStates();
    controls.motion.press();
    if (scene.view.isTrackUp()) return;
    scene.view.mode = Mode::Free;
    parts_.list.selectFirst();
    controls.setButtonsVisibility(true);
}

void Pointer::move(core::vector2di point) {
    MapFinger& finger = *parts_.scene.finger;
    const core::vector2di way = point - finger.start;
    finger.isStroke = true;
    // The greatest distance, not the present one: a finger that strays and comes back no longer
    // counts for a long press.
    finger.farthest = std::max(finger.farthest, std::hypot(way.X, way.Y));
    if (finger.target == MapFinger::ZoomStrip) parts_.zoomWidget.slideTo(point);
    if (finger.target == MapFinger::Leg) parts_.legDrag.moveTo(toFloat(point));
    if (finger.target != MapFinger::Map || parts_.scene.view.isTrackUp()) return;
    parts_.controls.motion.dragBy(way);
    parts_.controls.holdOff();
}

void Pointer::lift(core::vector2di point) {
    MapScene& scene = parts_.scene;
    // The release may bring a new point, which has to be acted on first. A tap that never left its
    // start must not go through move(), which would make it a stroke.
    if (scene.finger->isStroke || point != scene.finger->start) move(point);
    switch (scene.finger->target) {
        case MapFinger::Compass:
            // Counts only if the finger is lifted where it came down; slipping off cancels it. The
            // lock does the same.
            if (parts_.corner.isOnCompass(point)) parts_.controls.toggleTrackUp();
            break;
        case MapFinger::Lock:
            if (parts_.corner.isOnLock(point)) parts_.corner.toggleLock();
            break;
        case MapFinger::ZoomStrip:
            parts_.zoomWidget.lift(point);
            break;
        case MapFinger::List:
            parts_.list.selectAt(scene.finger->start, point);
            break;
        case MapFinger::Leg:
            if (scene.finger->isStroke) parts_.legDrag.drop(toFloat(point));
            // Back before pressMap(), which asks whether the map was free.
            scene.view.mode = scene.finger->formerMode;
            parts_.controls.setButtonsVisibility(scene.view.isFree());
            if (scene.finger->isStroke) break;
            pressMap();  // a tap means the map: it must not change the plan
            liftFromMap();
            break;
        case MapFinger::Map:
            if (!scene.view.isTrackUp()) liftFromMap();
    }
    scene.finger.reset();
}

void Pointer::liftFromMap() {
    const MapFinger& finger = *parts_.scene.finger;
    MapControls& controls = parts_.controls;
    // Comes before bringToMiddle(), so that the new motion starts from a settled view.
    controls.motion.settleDrag();
    const bool isTap = !finger.isStroke && mapSecs() - finger.startSecs < longestTapSecs;
    if (isTap && controls.doubleTapArmed && !controls.motion.isGliding())
        controls.motion.bringToMiddle(finger.start);
    // After a stroke too, so a single tap that follows a drag brings its point to the middle.
    controls.doubleTapArmed = true;
    controls.holdOff();
}

void Pointer::checkLongPress() {
    const MapScene& scene = parts_.scene;
    const std::optional<MapFinger>& finger = scene.finger;
    // Trembling is allowed for: with a measure of 500 the finger may have been up to 10 pixels
    // away, not included, whether or not it counts as a stroke.
    if (!finger || finger->target != MapFinger::Map ||
        finger->farthest >= longPressReachPerMeasure * scene.sizes.measure ||
        mapSecs() - finger->startSecs <= longPressSecs)
        return;
    // Must come before endFreeMode(), which resets the finger that `finger` refers to.
    parts_.longTapMenu.askForDirect(
        scene.view.getProjection().unproject(scene.view.turnBack(toFloat(finger->start))));
    parts_.controls.endFreeMode();
    scene.context.panelManager->hideAllPanelGUI();
}
