#include "view3d/input/gestures.h"

#include "map2d/view/pixels.h"
#include "view3d/scene/Viewpoint.h"

using namespace irr;

namespace view3d {

void ViewPinch::processTouch(const engine::Touch& touch, const core::recti& panel) {
    const TwoFingers::Change change = fingers_.processTouch(touch, panel);
    if (change == TwoFingers::Change::PinchBegan) viewpoint_.beginPinch();
    if (change != TwoFingers::Change::PinchMoved) return;
    if (const std::optional<double> spread = fingers_.getSpread()) viewpoint_.pinch(*spread - 1);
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
