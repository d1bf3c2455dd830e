/*
 * Builds Irrlicht mouse events from a kind, a place and the buttons held, and leaves the posting
 * to the caller.
 */
#pragma once

#include "graphics/engine.h"

inline irr::SEvent mouseEvent(irr::EMOUSE_INPUT_EVENT kind, irr::core::position2di place, irr::u32 buttons) {
    irr::SEvent event = engine::zeroEvent(irr::EET_MOUSE_INPUT_EVENT);
    event.MouseInput.Event = kind;
    event.MouseInput.X = place.X;
    event.MouseInput.Y = place.Y;
    event.MouseInput.ButtonStates = buttons;
    return event;
}

/// The left button is down until the finger is lifted.
inline irr::SEvent fingerEvent(irr::EMOUSE_INPUT_EVENT kind, irr::core::position2di place) {
    // The button states are those after the event, so lifting carries none, while pressing and
    // moving carry the left button.
    return mouseEvent(kind, place, kind == irr::EMIE_LMOUSE_LEFT_UP ? 0 : irr::EMBSM_LEFT);
}
