#pragma once

#include <array>
#include <optional>

#include "graphics/engine.h"

/// Follows the first two fingers that touch a panel. Points are pixels of the window.
class TwoFingers {
public:
    enum class Change { None, PinchBegan, PinchMoved, PinchEnded, SingleLifted };

    /// A finger counts when it comes down inside the panel, and then wherever it goes.
    Change processTouch(const engine::Touch& touch, const irr::core::recti& panel);
    /// Forgets fingers whose lifting will not be told.
    void liftAll() { *this = {}; }

    bool isPinching() const { return down_[0] && down_[1]; }
    /// A touch screen also reports its first finger as a mouse. That doesn't count until both are up again.
    bool ownsPointer() const { return ownsPointer_; }

    /// Their distance in multiples of that at the pinch's beginning. None while either is next to nothing.
    std::optional<double> getSpread() const;
    irr::core::vector2di getMidpoint() const { return (points_[0] + points_[1]) / 2; }

private:
    double getDistance() const;

    std::array<bool, 2> down_{};
    std::array<irr::core::vector2di, 2> points_;
    double startDistance_ = 0;
    bool ownsPointer_ = false;
};
