/*
 * Turns the changes that TwoFingers reports into zoom and movement of the map. Both are reckoned
 * from where the pinch began, not from the event before, so errors don't add up. Chart and terrain
 * are made anew only in end().
 */
#include "map2d/input/Pinch.h"

#include <cmath>
#include <utility>

#include "foundation/files/Logger.h"
#include "map2d/MapScene.h"
#include "map2d/input/MapControls.h"

using namespace irr;

constexpr double panStartPerMeasure = 0.1;

void Pinch::processTouch(const engine::Touch& touch) {
    using enum TwoFingers::Change;
    const TwoFingers::Change change = fingers_.processTouch(touch, scene_.view.getPanel());
    if (change == PinchBegan) begin();
    if (change == PinchMoved) move();
    if (change == PinchEnded) end();
    if (change == SingleLifted) controls_.doubleTapArmed = true;
}

void Pinch::liftAll() {
    if (isUnderWay()) end();
    fingers_.liftAll();
}

void Pinch::begin() {
    startMidpoint_ = fingers_.getMidpoint();
    startZoom_ = scene_.view.zoom;
    controls_.forgetFinger();
}

void Pinch::move() {
    // Half of the change counts: a spread of 2 gives 1.5 times the zoom at the start, one of 0.5
    // gives 0.75 times.
    if (const std::optional<double> spread = fingers_.getSpread())
        controls_.modifyZoom(startZoom_ * (1 + (*spread - 1) / 2), false, false);
    if (!scene_.view.isTrackUp()) pan();
    controls_.motion.noteChange();
}

void Pinch::pan() {
    MapView& view = scene_.view;
    const core::vector2di way = fingers_.getMidpoint() - startMidpoint_;
    if (panning_) {
        view.dragOffset = view.toPanOffset(way.X, way.Y);
        controls_.holdOff();
        return;
    }
    panning_ = std::hypot(way.X, way.Y) > panStartPerMeasure * scene_.sizes.measure;
    writeLog(panning_);
    // Moving the start by half the way softens the jump when panning sets in: after 80 pixels the
    // next event drags by about 40.
    if (panning_) startMidpoint_ += way / 2;
    view.dragOffset = PanOffset();
}

void Pinch::end() {
    MapView& view = scene_.view;
    controls_.refresh();
    controls_.resetMouseStates();
    controls_.motion.stop();
    // The drag is cleared as it is added, so the sum of both offsets stays the same.
    if (!view.isTrackUp()) view.settledOffset += std::exchange(view.dragOffset, PanOffset());
    panning_ = false;
}
