/*
 * Hands drawing, events and the step after rendering to functions given at construction, and skips
 * those that are unset.
 */
#include "gui/toolkit/CallbackInsertGUIElement.h"

#include "foundation/Counted.h"

using namespace irr;
using namespace gui;

// Takes the parent's size once, so the parent must not be null.
CallbackInsertGUIElement::CallbackInsertGUIElement(IGUIEnvironment* environment, IGUIElement* parent,
                                                   Callbacks callbacks)
    : CallbackInsertGUIElement(
          environment, {.parent = parent, .rectangle = {{0, 0}, parent->getRelativePosition().getSize()}},
          std::move(callbacks)) {}

bool CallbackInsertGUIElement::OnEvent(const SEvent& event) {
    // The callback may remove this element, which the base class still needs when the event was
    // not handled.
    const auto self = hold(this);
    return (callbacks_.onEvent && callbacks_.onEvent(event)) || IAggregatableGUIElement::OnEvent(event);
}

void CallbackInsertGUIElement::OnPostRender(u32 timeMs) {
    if (callbacks_.onPostRender) callbacks_.onPostRender(timeMs);
    IAggregatableGUIElement::OnPostRender(timeMs);
}

void CallbackInsertGUIElement::drawContent() {
    if (callbacks_.draw) callbacks_.draw();
}
