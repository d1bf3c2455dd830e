#include "shell/EventReceiver.h"

#include <algorithm>
#include <utility>

#include "graphics/engine.h"
#include "gui/ICommonAppContext.h"
#include "gui/comboBox.h"
#include "gui/guiUtilities.h"
#include "shell/screenshots.h"

using namespace irr;

static core::array<SJoystickInfo> activateJoysticks(IrrlichtDevice& device) {
    core::array<SJoystickInfo> infos;
    if (!device.activateJoysticks(infos)) infos.clear();
    return infos;
}

QueuedEvent::QueuedEvent(const SEvent& event)
    : SEvent(event), caller(hold(event.EventType == EET_GUI_EVENT ? event.GUIEvent.Caller : nullptr)) {}

EventReceiver::EventReceiver(ICommonAppContext& context, unsigned capacity,
                             std::function<void()> mustFreeMemory)
    : context_(context),
      capacity_(capacity),
      mustFreeMemory_(std::move(mustFreeMemory)),
      joysticks_(activateJoysticks(*context.getIrrlichtDevice())),
      steadyFinger_(*context.getIrrlichtDevice()->getVideoDriver()),
      fingerOnGUI_(*context.getIrrlichtDevice()->getGUIEnvironment()) {}

bool EventReceiver::OnEvent(const SEvent& event) {
    // Comes on whichever thread logs, with a text that dies after the call.
    if (event.EventType == EET_LOG_TEXT_EVENT) return false;

    engine::fitOpenComboBox(event);
    widenOpenComboBox(*context_.getIrrlichtDevice()->getGUIEnvironment(), event);
    if (event.EventType == EET_JOYSTICK_INPUT_EVENT) {
        joysticks_.update(event.JoystickEvent);
        return true;
    }
    if (event.EventType == EET_USER_EVENT && event.UserEvent.UserData1 == MustFreeMemory && mustFreeMemory_)
        mustFreeMemory_();
    if (event.EventType == EET_KEY_INPUT_EVENT && handleKey(event.KeyInput)) return true;
    if (event.EventType == EET_MOUSE_INPUT_EVENT && event.MouseInput.Event != EMIE_MOUSE_WHEEL) {
        SEvent steady = event;
        return !steadyFinger_.steady(steady.MouseInput) || routeMouse(steady);
    }
    if (offerToSubReceivers(event)) return true;
    enqueue(event);
    return false;
}

void EventReceiver::enqueue(const SEvent& event) {
    if (queue_.size() >= capacity_) queue_.clear();
    queue_.emplace_back(event);
}

// Fingers

EventReceiver::Owner EventReceiver::findOwner(core::position2di place) const {
    if (isCovered_(place)) return Owner::Cover;
    gui::IGUIElement* const root = context_.getIrrlichtDevice()->getGUIEnvironment()->getRootGUIElement();
    const gui::IGUIElement* const element = root->getElementFromPoint(place);
    return element && element != root ? Owner::GUI : Owner::Panels;
}

/// True when Irrlicht's user interface must not see the event, or already has.
bool EventReceiver::routeMouse(const SEvent& event) {
    const SEvent::SMouseInput& mouse = event.MouseInput;
    const bool isPress = mouse.Event == EMIE_LMOUSE_PRESSED_DOWN;
    const bool goesOn = finger_ && !isPress;
    const bool isTaken = offerToSubReceivers(event);  // they watch the fingers of others, too
    const Owner owner = goesOn ? *finger_ : isTaken ? Owner::SubReceiver : findOwner({mouse.X, mouse.Y});
    if (isPress) finger_ = owner;
    if (mouse.Event == EMIE_LMOUSE_LEFT_UP) finger_.reset();

    const bool isStray = mouse.Event == EMIE_LMOUSE_LEFT_UP && !goesOn;  // somebody else has had the press
    if (owner == Owner::SubReceiver || isStray) return true;
    if (owner == Owner::GUI) {
        if (!isPress && !goesOn) return false;
        fingerOnGUI_.follow(event);
        return true;
    }
    enqueue(event);
    return owner == Owner::Cover || goesOn;  // a press on a panel takes the focus from the user interface
}

// Keys

/// True when the key has done its work.
bool EventReceiver::handleKey(const SEvent::SKeyInput& key) {
    if (key.Key >= keys_.size()) return false;
    keys_[key.Key] = key.PressedDown;
    if (key.PressedDown) return false;
    if (key.Key == KEY_INSERT)
        saveScreenshot(context_.getPath("Screenshots/"), *context_.getIrrlichtDevice()->getVideoDriver());
    return key.Key == engine::KeyBrowserBack && goBack();
}

/// Something else lies over the element, such as a question.
static bool isCovered(gui::IGUIElement& root, const gui::IGUIElement& element) {
    gui::IGUIElement* const top = root.getElementFromPoint(element.getAbsolutePosition().getCenter());
    return engine::isTrulyVisible(&element) && top && top != &root && !findGUIElement(&element, top);
}

/// Leaves an edit box, else presses the back button. False when there was neither, or when the key is meant
/// for what lies over that button.
bool EventReceiver::goBack() {
    gui::IGUIEnvironment& gui = *context_.getIrrlichtDevice()->getGUIEnvironment();
    const gui::IGUIElement* focused = gui.getFocus();
    if (focused && focused->getType() == gui::EGUIET_EDIT_BOX) {
        gui.setFocus(nullptr);
        return true;
    }
    gui::IGUIElement& root = *gui.getRootGUIElement();
    if (findGUIElement(&root, backButton_.get()) && isCovered(root, *backButton_)) return false;
    // Forgotten first, since the click may set another one.
    const auto button = std::exchange(backButton_, nullptr);
    if (findGUIElement(&root, button.get()) && engine::pressButton(*button)) return true;
    gui.setFocus(nullptr);
    return false;
}

bool EventReceiver::offerToSubReceivers(const SEvent& event) const {
    // Any of them may take itself or others out.
    for (IEventReceiver* receiver : std::vector(subReceivers_)) {
        const bool present =
            std::find(subReceivers_.begin(), subReceivers_.end(), receiver) != subReceivers_.end();
        if (present && receiver->OnEvent(event)) return true;
    }
    return false;
}

void EventReceiver::addSubEventReceiver(IEventReceiver* receiver) { subReceivers_.push_back(receiver); }

void EventReceiver::removeSubEventReceiver(IEventReceiver* receiver) {
    const auto place = std::find(subReceivers_.begin(), subReceivers_.end(), receiver);
    if (place != subReceivers_.end()) subReceivers_.erase(place);
}

QueuedEvent EventReceiver::popEvent() {
    QueuedEvent event = std::move(queue_.front());
    queue_.pop_front();
    return event;
}
