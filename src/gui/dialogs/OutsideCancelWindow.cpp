#include "gui/dialogs/OutsideCancelWindow.h"

#include "foundation/Counted.h"
#include "graphics/engine.h"
#include "gui/guiUtilities.h"

using namespace irr;
using namespace gui;

OutsideCancelWindow::OutsideCancelWindow(IGUIEnvironment& environment, IGUIWindow& window, int id)
    : IGUIWindow(&environment, environment.getRootGUIElement(), id, getScreenArea(environment)),
      window_(window) {
    addChild(&window_);
    drop();  // the root has a reference
}

bool OutsideCancelWindow::OnEvent(const SEvent& event) {
    if (!Parent) return false;
    if (event.EventType != EET_MOUSE_INPUT_EVENT) return Parent->OnEvent(event);
    const SEvent::SMouseInput& mouse = event.MouseInput;
    const bool isBeside = !window_.getAbsolutePosition().isPointInside({mouse.X, mouse.Y});
    if (mouse.Event == EMIE_LMOUSE_PRESSED_DOWN) pressedBeside_ = isBeside;
    if (mouse.Event != EMIE_LMOUSE_LEFT_UP || !pressedBeside_ || !isBeside) return Parent->OnEvent(event);

    const auto self = hold(this);  // who hears the answer may remove it, too
    SEvent answer = engine::zeroEvent(EET_GUI_EVENT);
    answer.GUIEvent.Caller = this;
    answer.GUIEvent.EventType = EGET_MESSAGEBOX_NO;
    Parent->OnEvent(answer);
    removeWithFocus(*Environment, *this);
    return true;
}
