#include "gui/toolkit/FingerOnGUI.h"

#include <cstdlib>
#include <utility>

#include "gui/toolkit/AggregateGUIElement.h"

using namespace irr;
using namespace gui;

static core::position2di placeOf(const SEvent& event) { return {event.MouseInput.X, event.MouseInput.Y}; }

/// The innermost strip around an element for which that holds, or null.
template <class Condition>
static AggregateGUIElement* findStrip(IGUIElement* element, Condition isMeant) {
    for (; element; element = element->getParent()) {
        auto* const strip = dynamic_cast<AggregateGUIElement*>(element);
        if (strip && isMeant(*strip)) return strip;
    }
    return nullptr;
}

void FingerOnGUI::follow(const SEvent& event) {
    switch (event.MouseInput.Event) {
        case EMIE_LMOUSE_PRESSED_DOWN:
            return press(event);
        case EMIE_MOUSE_MOVED:
            return move(event);
        case EMIE_LMOUSE_LEFT_UP:
            return lift(event);
        default:
            return;
    }
}

void FingerOnGUI::press(const SEvent& event) {
    press_ = event;
    list_.reset();
    IGUIElement* const element = gui_.getRootGUIElement()->getElementFromPoint(placeOf(event));
    const auto isCoasting = [](const AggregateGUIElement& strip) { return strip.isCoasting(); };
    if (AggregateGUIElement* const strip = findStrip(element, isCoasting)) {
        giveTo(*strip, event);  // stops it, and means no control
    } else if (element && element->getType() == EGUIET_LIST_BOX && element->isEnabled()) {
        list_ = std::make_unique<engine::FingerOnList>(static_cast<IGUIListBox&>(*element), placeOf(event));
        touched_ = hold(element);
        gui_.setFocus(element);
    } else {
        gui_.postEventFromUser(event);  // to what lies there, which gets the focus
        touched_ = hold(gui_.getFocus());
    }
}

void FingerOnGUI::giveTo(AggregateGUIElement& strip, const SEvent& press) {
    touched_ = hold<IGUIElement>(&strip);
    gui_.setFocus(&strip);  // a pressed button lets go without it
    strip.OnEvent(press);
}

void FingerOnGUI::move(const SEvent& event) {
    if (!isTouchedPresent()) return;
    if (list_) {
        list_->move(placeOf(event));
        return;
    }
    const core::vector2di way = placeOf(event) - placeOf(press_);
    const Axis axis = std::abs(way.X) > std::abs(way.Y) ? Axis::Horizontal : Axis::Vertical;
    AggregateGUIElement* const strip = findStrip(touched_.get(), [axis](const AggregateGUIElement& each) {
        return each.getAxis() == axis && each.getScrollStepSize() > 0;
    });
    // Irrlicht's own controls keep a press to themselves; all others pass it on to their strips.
    if (strip && !strip->isDragged()) giveTo(*strip, press_);
    hold(touched_.get())->OnEvent(event);
}

void FingerOnGUI::lift(const SEvent& event) {
    const bool isPresent = isTouchedPresent();
    // Whatever is chosen now may wait for the next finger in a loop of its own.
    const auto touched = std::move(touched_);
    const auto list = std::move(list_);
    if (!isPresent) return;
    if (list)
        list->lift(placeOf(event));
    else
        touched->OnEvent(event);
}

/// It may have been removed meanwhile.
bool FingerOnGUI::isTouchedPresent() const { return gui_.getRootGUIElement()->isMyChild(touched_.get()); }
