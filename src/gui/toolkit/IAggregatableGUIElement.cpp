/*
 * Handles the taps, long taps and selection of an element that a strip holds. OnEvent lets
 * handleTouch follow the finger and then passes the event on to the parent, whatever the touch
 * did. A press sets pressed_, and leaving the pressed place, a long tap or cancelPress clears it,
 * after which lifting the finger is no tap. Long taps have no timer: draw looks for them, so they
 * need the element to be drawn.
 */
#include "gui/toolkit/IAggregatableGUIElement.h"

#include "foundation/Counted.h"
#include "graphics/engine.h"
#include "graphics/skin/IAggregatableSkinExtension.h"
#include "gui/toolkit/toolkitSecs.h"

using namespace irr;
using namespace gui;

IAggregatableGUIElement::IAggregatableGUIElement(IGUIEnvironment* environment, const ElementOptions& options)
    : IGUIElement(EGUIET_ELEMENT, environment,
                  options.parent ? options.parent : environment->getRootGUIElement(), options.id,
                  options.rectangle),
      space_(options.space),
      aspectRatio_(options.aspectRatio),
      activeSpace_(options.activeSpace.value_or(options.space)),
      activeAspectRatio_(options.activeAspectRatio.value_or(options.aspectRatio)),
      maintainAspectRatio_(options.maintainAspectRatio),
      activable_(options.activable),
      data_(options.data) {
    Name = "IAggregatableGUIElement";
    MinSize = {0, 0};  // an element without space takes none
    drop();            // the parent has a reference
}

float IAggregatableGUIElement::getOtherSpaceForAspectRatio(Axis strip, float length, float otherSpace) const {
    if (!maintainAspectRatio_) return otherSpace;
    const float space = getThisSpace(length);
    // The ratio is width by height. With a length of 800, a space of 0.25 and a ratio of 2, a
    // horizontal strip gets 200 / 2 = 100 pixels of height, a vertical one 200 * 2 = 400 of width.
    return strip == Axis::Horizontal ? space / getAspectRatio() : space * getAspectRatio();
}

void IAggregatableGUIElement::setActive(bool active, bool notify) {
    const bool changed = active != active_;
    active_ = active;
    if (!notify || !changed || !Parent) return;
    SEvent event = engine::zeroEvent(EET_GUI_EVENT);
    event.GUIEvent.Caller = this;
    event.GUIEvent.Element = Parent;
    event.GUIEvent.EventType = EGET_ACTIVATION_CHANGED;
    // Comes last, with active_ already set: the parent sees the new state, and may remove the
    // element.
    Parent->OnEvent(event);
}

void IAggregatableGUIElement::setLongTapCallback(Callback callback, double delaySecs) {
    longTapCallback_ = std::move(callback);
    longTapDelay_ = delaySecs;
}

IAggregatableSkinExtension* IAggregatableGUIElement::getLook() const {
    const IGUISkin* skin = Environment->getSkin();
    // The static_cast below is valid only for a skin that passes this test.
    if (!isExtendableSkin(skin)) return nullptr;
    return static_cast<IAggregatableSkinExtension*>(static_cast<const IExtendableSkin*>(skin)->getExtension(
        aggregatableSkinExtensionName, static_cast<unsigned>(ID)));
}

void IAggregatableGUIElement::draw() {
    if (!IsVisible) return;
    if (IAggregatableSkinExtension* look = getLook()) {
        if (active_)
            look->drawHighlight(this, AbsoluteRect, &AbsoluteClippingRect);
        else if (pressed_)
            look->drawPressedHighlight(this, AbsoluteRect, &AbsoluteClippingRect);
    }
    drawContent();
    IGUIElement::draw();

    if (pressed_ && longTapCallback_ && toolkitSecs() - pressTime_ > longTapDelay_) {
        // Cleared before the call, so the long tap comes once per press and the later lift is no
        // tap.
        pressed_ = false;
        const Callback callback = longTapCallback_;  // which may set another one
        callback(this);
    }
}

bool IAggregatableGUIElement::OnEvent(const SEvent& event) {
    // A callback may remove the element, and its strip still has to see the finger lifted.
    const auto self = hold(this);
    // Removal clears Parent, so the old one is kept to receive the event.
    const auto formerParent = hold(Parent);
    if (event.EventType == EET_MOUSE_INPUT_EVENT) handleTouch(event);
    IGUIElement* parent = Parent ? Parent : formerParent.get();
    return parent && parent->OnEvent(event);
}

void IAggregatableGUIElement::handleTouch(const SEvent& event) {
    switch (event.MouseInput.Event) {
        case EMIE_LMOUSE_PRESSED_DOWN:
            // Kept because a strip may move the element under the finger: isInside wants the point
            // in both the old and the present rectangle.
            pressRect_ = AbsoluteClippingRect;
            pressed_ = isInside(event.MouseInput);
            pressTime_ = toolkitSecs();
            break;
        case EMIE_MOUSE_MOVED:
            // Coming back does not restore the press; only a new one does.
            pressed_ = pressed_ && isInside(event.MouseInput);
            break;
        case EMIE_LMOUSE_LEFT_UP: {
            // Asked before pressed_ is cleared, since isTap reads it.
            const bool tapped = isTap(event);
            pressed_ = false;
            if (!tapped) break;
            if (activable_ && !activationLock_) setActive(!active_, true);
            // The copy keeps the function alive if the callback sets another one.
            if (const Callback callback = onClickCallback_) callback(this);
            break;
        }
        default:
            break;
    }
}

bool IAggregatableGUIElement::isTap(const SEvent& event) const {
    return event.EventType == EET_MOUSE_INPUT_EVENT && event.MouseInput.Event == EMIE_LMOUSE_LEFT_UP &&
           pressed_ && isInside(event.MouseInput) && isEnabled() && engine::isTrulyVisible(this);
}

bool IAggregatableGUIElement::isInside(const SEvent::SMouseInput& mouse) const {
    const core::position2di point(mouse.X, mouse.Y);
    return AbsoluteClippingRect.isPointInside(point) && pressRect_.isPointInside(point);
}
