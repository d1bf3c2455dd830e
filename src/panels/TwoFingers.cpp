/*
 * Each touch event updates one finger's point and flag, and the returned value tells the caller
 * which stage of a pinch it caused.
 */
#include "panels/TwoFingers.h"

#include <algorithm>
#include <cmath>

using namespace irr;

TwoFingers::Change TwoFingers::processTouch(const engine::Touch& touch, const core::recti& panel) {
    if (touch.finger >= down_.size()) return Change::None;
    if (touch.kind == engine::Touch::Down) {
        // Irrlicht's isPointInside counts the lower right edge as inside, so a pixel is taken off
        // to keep neighbouring panels from both claiming a finger.
        if (!core::recti(panel.UpperLeftCorner, panel.LowerRightCorner - 1).isPointInside(touch.position))
            return Change::None;
        points_[touch.finger] = touch.position;
        down_[touch.finger] = true;
        startDistance_ = getDistance();
        ownsPointer_ = isPinching();
        return isPinching() ? Change::PinchBegan : Change::None;
    }
    if (!down_[touch.finger]) return Change::None;
    const bool wasPinching = isPinching();
    if (touch.kind == engine::Touch::Move) {
        points_[touch.finger] = touch.position;
        return wasPinching ? Change::PinchMoved : Change::None;
    }
    down_[touch.finger] = false;
    // The first lift after a pinch leaves ownership as it is; the second finds one finger down and
    // gives it up.
    if (!wasPinching) ownsPointer_ = false;
    return wasPinching ? Change::PinchEnded : Change::SingleLifted;
}

std::optional<double> TwoFingers::getSpread() const {
    constexpr double leastPixels = 4;
    if (std::min(startDistance_, getDistance()) < leastPixels) return std::nullopt;
    return getDistance() / startDistance_;
}

double TwoFingers::getDistance() const {
    return std::hypot(points_[0].X - points_[1].X, points_[0].Y - points_[1].Y);
}
