#pragma once

#include <functional>

#include "foundation/irrlicht.h"

/// A knob on a level track. It jumps to a tap anywhere on the element, and follows a finger that draws it
/// along. Make it with new; it belongs to its parent.
class Slider final : public irr::gui::IGUIElement {
public:
    /// Positions go from 0 on the left to 1. `onMoved` is called when the user has set one.
    Slider(irr::gui::IGUIEnvironment& environment, irr::gui::IGUIElement& parent,
           const irr::core::recti& place, std::function<void(float position)> onMoved);

    /// Ignored while a finger holds the knob.
    void setPosition(float position);

    bool OnEvent(const irr::SEvent& event) override;
    void draw() override;

private:
    /// The part of the element that the middle of the knob moves along.
    irr::core::recti getTrack() const;

    void moveTo(irr::s32 x);

    const std::function<void(float)> onMoved_;
    float position_ = 0;
    bool isHeld_ = false;
    bool isDrawn_ = false;  // by that finger, which has moved along the track
    irr::core::position2di pressPlace_;
};
