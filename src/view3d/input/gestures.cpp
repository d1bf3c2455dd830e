#include "view3d/input/gestures.h"

#include <cmath>

#include "map2d/view/pixels.h"
#include "view3d/scene/Viewpoint.h"

using namespace irr;

namespace view3d {

void ViewPinch::processTouch(const engine::Touch& touch, const core::recti& panel) {
    constexpr double closestFingers = 4;  // pixels
    if (touch.finger >= down_.size()) return;
    if (touch.kind == engine::Touch::Down) {
        if (!core::recti(panel.UpperLeftCorner, panel.LowerRightCorner - 1).isPointInside(touch.position))
            return;
        points_[touch.finger] = touch.position;
        down_[touch.finger] = true;
        startDistance_ = getDistance();
        viewpoint_.beginPinch();
        ownsPointer_ = isUnderWay();
    } else if (touch.kind == engine::Touch::Up) {
        down_[touch.finger] = false;
        if (!down_[0] && !down_[1]) ownsPointer_ = false;
    } else if (isUnderWay()) {
        points_[touch.finger] = touch.position;
        if (startDistance_ >= closestFingers) viewpoint_.pinch(getDistance() / startDistance_ - 1);
    }
}

void ViewPinch::liftAll() {
    down_ = {};
    ownsPointer_ = false;
}

double ViewPinch::getDistance() const {
    return std::hypot(points_[0].X - points_[1].X, points_[0].Y - points_[1].Y);
}

void OrbitDrag::processMouse(const SEvent::SMouseInput& mouse, core::vector2di point,
                             core::dimension2di panel, bool mayBegin) {
    constexpr float degreesPerPanelWidth = 45, tapPerPanelHeight = 0.02f;
    const auto toDegrees = [&](core::vector2di way) {
        return toFloat(way) * degreesPerPanelWidth / f32(panel.Width);
    };
    if (!isDragging_) {
        isDragging_ = mayBegin && mouse.isLeftPressed();
        unfinished_.set(0, 0);
    } else if (mouse.Event == EMIE_LMOUSE_LEFT_UP) {
        const bool isTap = toFloat(point - start_).getLength() <= tapPerPanelHeight * f32(panel.Height);
        const core::vector2di middle(panel.Width / 2, panel.Height / 2);
        viewpoint_.orbit += toDegrees(isTap && wasDragged_ ? middle - point : point - start_);
        wasDragged_ = true;
        isDragging_ = false;
    } else if (mouse.Event == EMIE_MOUSE_MOVED) {
        isDragging_ = mouse.isLeftPressed();
        viewpoint_.dragOffset = unfinished_ = toDegrees(point - start_);
    } else if (mouse.Event == EMIE_LMOUSE_PRESSED_DOWN) {
        viewpoint_.orbit += unfinished_;
        unfinished_.set(0, 0);
    }
}

void OrbitDrag::cancel() { isDragging_ = wasDragged_ = false; }

}  // namespace view3d
