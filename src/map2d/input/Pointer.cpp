#include "map2d/input/Pointer.h"

#include <utility>

#include "map2d/MapParts.h"
#include "map2d/mapSecs.h"
#include "map2d/view/pixels.h"
#include "panels/PanelManager.h"
#include "shell/Context.h"

using namespace irr;
using Mode = MapView::Mode;

constexpr double longPressSecs = 1;
constexpr double longPressReachPerMeasure = 0.02;

void Pointer::processMouse(const SEvent::SMouseInput& mouse, bool blocked) {
    MapView& view = parts_.scene.view;
    const Action action{mouse.Event, mouse.isLeftPressed(),
                        core::vector2di(mouse.X, mouse.Y) - view.getPanel().UpperLeftCorner};
    if (action.kind == EMIE_LMOUSE_LEFT_UP) parts_.controls.longPress.reset();  // wherever that is
    if (action.kind == EMIE_LMOUSE_PRESSED_DOWN || (action.kind == EMIE_MOUSE_MOVED && !action.held))
        parts_.controls.motion.settleAbandonedDrag();
    if (useInstruments(mouse, action) || blocked) return;

    if (action.kind == EMIE_LMOUSE_PRESSED_DOWN) press(action.point);
    view.dragOffset = PanOffset();
    if (parts_.legDrag.getProcedure()) return dragLeg(action);
    if (!view.isTrackUp() && (view.isFree() || action.kind == EMIE_LMOUSE_PRESSED_DOWN)) moveMap(action);
    watchTap(action);
}

/// True when the action was for one of them. A dragged leg passes over them.
bool Pointer::useInstruments(const SEvent::SMouseInput& mouse, const Action& action) {
    if (parts_.legDrag.getProcedure()) return false;
    const bool onCompass = parts_.corner.isOnCompass(action.point);
    const bool onLock = parts_.corner.isOnLock(action.point);
    const bool onWidget = parts_.zoomWidget.processMouse(mouse, action.point);
    if (action.kind == EMIE_LMOUSE_LEFT_UP) {
        if (onCompass)
            parts_.controls.toggleTrackUp();
        else if (onLock)
            parts_.corner.toggleLock();
    }
    return onCompass || onLock || onWidget;
}

bool Pointer::isOnMap(core::vector2di point) const {
    const MapView& view = parts_.scene.view;
    return point.X > 0 && point.Y > 0 && point.X < view.getWidth() && point.Y < view.getHeight() &&
           !parts_.buttons.isAt(MapButtons::Next, point);
}

/// Picks up a leg, or else notes where a drag of the map would begin.
void Pointer::press(core::vector2di point) {
    MapView& view = parts_.scene.view;
    MapControls& controls = parts_.controls;
    const bool mayPick = (view.mode == Mode::Free || view.mode == Mode::NorthUp) && isOnMap(point) &&
                         !controls.motion.isGliding() &&
                         !parts_.scene.context.panelManager->isAccidentalChangeLocked();
    if (mayPick && parts_.legDrag.pick(toFloat(point))) {
        modeBeforeLegDrag_ = std::exchange(view.mode, Mode::NorthUp);
        controls.setButtonsVisibility(false);
        return;
    }
    parts_.legDrag.cancel();
    if (view.mode != Mode::Free) controls.resetMouseStates();
    controls.motion.press(point);
}

void Pointer::dragLeg(const Action& action) {
    if (action.kind == EMIE_MOUSE_MOVED) parts_.legDrag.moveTo(toFloat(action.point));
    if (action.kind != EMIE_LMOUSE_LEFT_UP) return;
    parts_.legDrag.drop(toFloat(action.point));
    parts_.scene.view.mode = modeBeforeLegDrag_;
    parts_.controls.setButtonsVisibility(parts_.scene.view.isFree());
}

void Pointer::moveMap(const Action& action) {
    MapView& view = parts_.scene.view;
    const bool onMap = isOnMap(action.point);
    if (onMap) {
        if (view.mode == Mode::NorthUp) view.mode = Mode::Free;
        parts_.controls.motion.noteChange();
        parts_.controls.setButtonsVisibility(true);
    }
    if (view.mode == Mode::Dragging) {
        dragMap(action);
    } else if (onMap && action.held && !parts_.list.isAt(action.point) &&
               !parts_.buttons.isAnyAt(action.point)) {
        view.mode = Mode::Dragging;
        parts_.list.selectFirst();
    }
}

void Pointer::dragMap(const Action& action) {
    MapControls& controls = parts_.controls;
    MapMotion& motion = controls.motion;
    if (action.kind == EMIE_MOUSE_MOVED) {
        motion.dragTo(action.point);
        controls.holdOff();
    } else if (action.kind == EMIE_LMOUSE_LEFT_UP) {
        if (!motion.isTap(action.point))
            motion.settleDrag(action.point);
        else if (controls.doubleTapArmed && !motion.isGliding())
            motion.bringToMiddle(action.point);
        else
            motion.stop();
        controls.doubleTapArmed = true;
        parts_.scene.view.mode = Mode::Free;
        controls.holdOff();
    }
}

/// For a long press, and for a tap on the list under the cross.
void Pointer::watchTap(const Action& action) {
    std::optional<MapControls::LongPress>& longPress = parts_.controls.longPress;
    if (action.kind == EMIE_LMOUSE_PRESSED_DOWN && isOnMap(action.point)) {
        // A button that has just appeared under the finger keeps its lifting from the map.
        if (!parts_.buttons.isAnyAt(action.point)) longPress = {action.point, mapSecs()};
    } else if (action.kind == EMIE_MOUSE_MOVED && longPress) {
        if (toFloat(action.point).getDistanceFrom(toFloat(longPress->point)) >=
            longPressReachPerMeasure * parts_.scene.sizes.measure)
            longPress.reset();
    } else if (action.kind == EMIE_LMOUSE_LEFT_UP && parts_.scene.view.mode == Mode::Free) {
        parts_.list.selectAt(action.point);
    }
}

void Pointer::checkLongPress() {
    MapControls& controls = parts_.controls;
    if (!controls.longPress || mapSecs() - controls.longPress->startSecs <= longPressSecs) return;
    const MapView& view = parts_.scene.view;
    parts_.longTapMenu.askForDirect(
        view.getProjection().unproject(view.turnBack(toFloat(controls.longPress->point))));
    parts_.legDrag.cancel();
    controls.endFreeMode();
    parts_.scene.context.panelManager->hideAllPanelGUI();
}
