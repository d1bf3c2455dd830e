#pragma once

#include "foundation/irrlicht.h"

/// A way to type on the touch screen, such as a keyboard. It posts key events, which reach the focused edit
/// box like those of a real keyboard.
class IInput {
public:
    virtual ~IInput() = default;

    /// True lets the event go on its way, false keeps it.
    virtual bool processEvent(const irr::SEvent& event) = 0;
    virtual void render() = 0;

    virtual void OnSelect() = 0;
    virtual void OnDeSelect() = 0;

    /// What it leaves of the screen.
    virtual irr::core::recti getFreeArea() const = 0;

    virtual void setColor(irr::video::SColor color) = 0;

    /// Whether it suits edit boxes with this id, see EditType.
    virtual bool isPreferredInput(int inputId) const = 0;
};
