#pragma once

#include "foundation/irrlicht.h"

/// The application's event receiver as dialogs see it: they may listen before everybody else.
class IMultiEventReceiver : public irr::IEventReceiver {
public:
    /// The receiver stays the caller's, who takes it out again before it dies. True from its OnEvent() ends
    /// the event's way.
    virtual void addSubEventReceiver(irr::IEventReceiver* receiver) = 0;
    virtual void removeSubEventReceiver(irr::IEventReceiver* receiver) = 0;

    /// The button that the back key presses while it is shown; null for none.
    virtual void setBackButton(irr::gui::IGUIElement* button) = 0;
    virtual irr::gui::IGUIElement* getBackButton() const = 0;
};
