#include "view3d/input/gestures.h"

#include <utility>

#include "map2d/view/pixels.h"
#include "view3d/scene/Viewpoint.h"

using namespace irr;

void ViewPinch::processTouch(const engine::Touch& touch, const core::recti& panel) {
    const TwoFingers::Change change = fingers_.processTouch(touch, panel);
    if (change == TwoFingers::Change::PinchBegan) viewpoint_.beginPinch();
    if (change != TwoFingers::Change::PinchMoved) return;
    if (const std::optional<double> spread = fingers_.getSpread()) viewpoint_.pinch(*spread - 1);
}

void OrbitDrag::press(core::vector2di point) {
    start_ = point;
    isUnderWay_ = true;
}

static core::vector2df toDegrees(core::vector2di way, core::dimension2di panel) {
    constexpr float degreesPerPanelWidth = 45;
    return toFloat(way) * degreesPerPanelWidth / f32(panel.Width);
}

void OrbitDrag::moveTo(core::vector2di point, core::dimension2di panel) {
    if (isUnderWay_) viewpoint_.dragOffset = toDegrees(point - start_, panel);
}

void OrbitDrag::lift(core::vector2di point, core::dimension2di panel) {
    if (!isUnderWay_) return;
    const bool isTap = point == start_;
    const core::vector2di middle(panel.Width / 2, panel.Height / 2);
    viewpoint_.dragOffset = toDegrees(isTap && wasDragged_ ? middle - point : point - start_, panel);
    end();
    wasDragged_ = true;
}

void OrbitDrag::end() {
    viewpoint_.orbit += std::exchange(viewpoint_.dragOffset, core::vector2df());
    isUnderWay_ = wasDragged_ = false;
}
