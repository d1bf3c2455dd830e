/*
 * Turns presses, moves, lifts and taps into events of the left mouse button, which the derived
 * window delivers through touch(). A tap slips by (2, 1) before the lift, so receivers must put up
 * with that.
 */
#pragma once

#include "foundation/irrlicht.h"

/// How a test touches its window.
class Finger {
protected:
    ~Finger() = default;

    void press(irr::core::position2di place) { touch(irr::EMIE_LMOUSE_PRESSED_DOWN, place); }
    void move(irr::core::position2di place) { touch(irr::EMIE_MOUSE_MOVED, place); }
    void lift(irr::core::position2di place) { touch(irr::EMIE_LMOUSE_LEFT_UP, place); }
    /// A finger comes from nowhere and never stands still.
    void tap(irr::core::position2di place) {
        press(place);
        const irr::core::position2di aside = place + irr::core::position2di(2, 1);
        move(aside);
        lift(aside);
    }
    // Uses the position from the element's last layout.
    void tap(const irr::gui::IGUIElement* element) { tap(element->getAbsolutePosition().getCenter()); }

private:
    virtual void touch(irr::EMOUSE_INPUT_EVENT kind, irr::core::position2di place) = 0;
};
