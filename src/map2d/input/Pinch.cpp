#include "map2d/input/Pinch.h"

#include <cmath>
#include <utility>

#include "foundation/files/Logger.h"
#include "map2d/input/MapControls.h"
#include "map2d/route/LegDrag.h"

using namespace irr;

constexpr double panStartPerMeasure = 0.1;

void Pinch::processTouch(const engine::Touch& touch) {
    if (touch.finger >= down_.size()) return;
    if (touch.kind == engine::Touch::Down) {
        OnDown(touch.finger, touch.position);
    } else if (touch.kind == engine::Touch::Up) {
        OnLifted(touch.finger);
    } else if (down_[touch.finger]) {
        points_[touch.finger] = touch.position;
        if (isUnderWay()) OnMoved();
    }
}

void Pinch::liftAll() {
    for (std::size_t finger = 0; finger < down_.size(); ++finger) OnLifted(finger);
}

double Pinch::getDistance() const {
    return std::hypot(points_[0].X - points_[1].X, points_[0].Y - points_[1].Y);
}

void Pinch::OnDown(std::size_t finger, core::vector2di point) {
    core::recti panel = scene_.view.getPanel();
    panel.LowerRightCorner -= 1;
    if (!panel.isPointInside(point)) return;
    points_[finger] = point;
    down_[finger] = true;
    startMidpoint_ = getMidpoint();
    startDistance_ = getDistance();
    startZoom_ = scene_.view.zoom;
    ownsPointer_ = isUnderWay();
    if (!isUnderWay()) return;
    legDrag_.cancel();
    controls_.longPress.reset();
}

void Pinch::OnMoved() {
    if (startDistance_ > 0)
        controls_.modifyZoom(startZoom_ * (1 + (getDistance() / startDistance_ - 1) / 2), false, false);
    if (!scene_.view.isTrackUp()) pan();
    controls_.motion.noteChange();
}

void Pinch::pan() {
    MapView& view = scene_.view;
    const core::vector2di way = getMidpoint() - startMidpoint_;
    if (panning_) {
        view.dragOffset = view.toPanOffset(way.X, way.Y);
        controls_.holdOff();
        return;
    }
    panning_ = std::hypot(way.X, way.Y) > panStartPerMeasure * scene_.sizes.measure;
    writeLog(panning_);
    if (panning_) startMidpoint_ += way / 2;
    view.dragOffset = PanOffset();
}

void Pinch::OnLifted(std::size_t finger) {
    MapView& view = scene_.view;
    if (isUnderWay()) {
        controls_.refresh();
        controls_.resetMouseStates();
        controls_.motion.stop();
        if (!view.isTrackUp()) view.settledOffset += std::exchange(view.dragOffset, PanOffset());
        panning_ = false;
    } else if (down_[finger]) {
        controls_.doubleTapArmed = true;
    }
    down_[finger] = false;
    if (!down_[0] && !down_[1]) ownsPointer_ = false;
}
