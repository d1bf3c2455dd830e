/*
 * Lets a finger set a value from 0 to 1 on a horizontal track. A press only takes hold; the value
 * changes once the finger has gone more sideways than up or down, or when it is lifted inside as a
 * tap. moveTo turns the finger's place into the position and reports it through onMoved_. Drawing
 * and touch share getTrack, so the knob's middle appears where the finger points.
 */
#include "gui/toolkit/Slider.h"

#include <algorithm>
#include <cmath>
#include <utility>

using namespace irr;
using namespace gui;

Slider::Slider(IGUIEnvironment& environment, IGUIElement& parent, const core::recti& place,
               std::function<void(float)> onMoved)
    : IGUIElement(EGUIET_ELEMENT, &environment, &parent, -1, place), onMoved_(std::move(onMoved)) {
    drop();  // the parent has a reference
}

void Slider::setPosition(float position) {
    // While the finger holds the slider, values from outside are dropped, so the knob does not
    // jump away from it.
    if (!isHeld_) position_ = std::clamp(position, 0.f, 1.f);
}

core::recti Slider::getTrack() const {
    // The inset is half the knob, which is as wide as the slider is high, so the knob stays within
    // the element at both ends. A height of 40 gives an inset of 20 and a track 10 thick.
    const s32 inset = AbsoluteRect.getHeight() / 2, halfHeight = AbsoluteRect.getHeight() / 8;
    const s32 middle = AbsoluteRect.getCenter().Y;
    return {AbsoluteRect.UpperLeftCorner.X + inset, middle - halfHeight,
            AbsoluteRect.LowerRightCorner.X - inset, middle + halfHeight};
}

bool Slider::OnEvent(const SEvent& event) {
    // The lift may never arrive once the focus is lost, and a slider still held would refuse
    // setPosition.
    if (event.EventType == EET_GUI_EVENT && event.GUIEvent.EventType == EGET_ELEMENT_FOCUS_LOST)
        isHeld_ = false;
    if (event.EventType != EET_MOUSE_INPUT_EVENT) return IGUIElement::OnEvent(event);

    const core::position2di finger(event.MouseInput.X, event.MouseInput.Y);
    const core::vector2di way = finger - pressPlace_;
    switch (event.MouseInput.Event) {
        case EMIE_LMOUSE_PRESSED_DOWN:
            isHeld_ = isEnabled() && isPointInside(finger);
            isDrawn_ = false;
            pressPlace_ = finger;
            return isHeld_;
        case EMIE_MOUSE_MOVED:
            // Stays true until the next press, so a stroke that began sideways may wander up or
            // down.
            isDrawn_ = isDrawn_ || std::abs(way.X) > std::abs(way.Y);
            if (isHeld_ && isDrawn_) moveTo(finger.X);
            return isHeld_;
        case EMIE_LMOUSE_LEFT_UP:
            // Asked before the focus is given up, as losing it clears isHeld_ as well.
            if (!isHeld_) return false;
            Environment->removeFocus(this);  // maps ignore fingers while an element has it
            isHeld_ = false;
            if (!isDrawn_ && isPointInside(finger)) moveTo(finger.X);
            return true;
        default:
            return isHeld_;
    }
}

void Slider::moveTo(s32 x) {
    const core::recti track = getTrack();
    const auto along = static_cast<float>(x - track.UpperLeftCorner.X);
    // On a track from 100 to 300, x = 150 gives 0.25; beyond the ends the result stays 0 or 1. A
    // track without width counts as 1 pixel, to avoid dividing by zero.
    position_ = std::clamp(along / static_cast<float>(std::max(track.getWidth(), 1)), 0.f, 1.f);
    onMoved_(position_);
}

void Slider::draw() {
    if (!IsVisible) return;
    constexpr u32 trackColor = 0xFF909090, passedColor = 0xFF388FFF;
    const core::recti track = getTrack();
    core::recti passed = track;
    passed.LowerRightCorner.X =
        track.UpperLeftCorner.X +
        static_cast<s32>(std::lround(position_ * static_cast<float>(track.getWidth())));
    IGUISkin& skin = *Environment->getSkin();
    skin.draw2DRectangle(this, trackColor, track, &AbsoluteClippingRect);
    skin.draw2DRectangle(this, passedColor, passed, &AbsoluteClippingRect);

    const s32 size = AbsoluteRect.getHeight();
    const core::recti knob({passed.LowerRightCorner.X - size / 2, AbsoluteRect.UpperLeftCorner.Y},
                           core::dimension2di(size, size));
    skin.draw3DButtonPaneStandard(this, knob, &AbsoluteClippingRect);
}
