#include "panels/TapWatch.h"

#include <utility>

#include "shell/Context.h"

using namespace irr;

bool TapWatch::follow(const SEvent::SMouseInput& mouse, bool isInside) {
    const core::position2di place(mouse.X, mouse.Y);
    if (mouse.Event == EMIE_LMOUSE_PRESSED_DOWN) {
        start_ = place;
        mayBeTap_ = true;
    }
    mayBeTap_ =
        mayBeTap_ && isInside && place.getDistanceFrom(start_) < context_.getRecommendedButtonHeight();
    return mouse.Event == EMIE_LMOUSE_LEFT_UP && std::exchange(mayBeTap_, false);
}

bool TapWatch::processEvent(const SEvent& event, const core::recti& area,
                            const std::function<void()>& OnTap) {
    if (event.EventType != EET_MOUSE_INPUT_EVENT) return true;
    const bool isInside = area.getArea() > 0 && area.isPointInside({event.MouseInput.X, event.MouseInput.Y});
    if (follow(event.MouseInput, isInside)) OnTap();
    return !isInside || event.MouseInput.Event != EMIE_LMOUSE_PRESSED_DOWN;
}
