/*
 * Turns a tap on a strip into a click event for the parent, and draws a button pane beneath the
 * strip's elements.
 */
#include "gui/toolkit/BeautifulGUIButton.h"

#include "foundation/Counted.h"
#include "graphics/engine.h"

using namespace irr;
using namespace gui;

bool BeautifulGUIButton::OnEvent(const SEvent& event) {
    // Handling the event may remove the button, and its members are still read after that.
    const auto self = hold(this);
    const bool tapped = isTap(event);
    const bool handled = AggregateGUIElement::OnEvent(event);
    if (!tapped || !Parent) return handled;

    SEvent click = engine::zeroEvent(EET_GUI_EVENT);
    click.GUIEvent.Caller = this;
    click.GUIEvent.EventType = EGET_BUTTON_CLICKED;
    Parent->OnEvent(click);
    return true;
}

void BeautifulGUIButton::draw() {
    if (!IsVisible) return;
    // The strip's own draw() is passed over below, so scrolling and layout are brought up to date
    // here.
    prepareDrawing();
    IGUISkin& skin = *Environment->getSkin();
    if (isPressed())
        skin.draw3DButtonPanePressed(this, AbsoluteRect, &AbsoluteClippingRect);
    else
        skin.draw3DButtonPaneStandard(this, AbsoluteRect, &AbsoluteClippingRect);
    IAggregatableGUIElement::draw();  // a strip would draw its background over the pane
}
