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

EventReceiver::EventReceiver(ICommonAppContext& context, unsigned capacity,
                             std::function<void()> mustFreeMemory)
    : context_(context),
      capacity_(capacity),
      mustFreeMemory_(std::move(mustFreeMemory)),
      joysticks_(activateJoysticks(*context.getIrrlichtDevice())) {}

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
    if (offerToSubReceivers(event)) return true;

    if (queue_.size() >= capacity_) queue_.clear();
    queue_.push_back(event);
    return event.EventType == EET_MOUSE_INPUT_EVENT && noMouseEventBox_ &&
           noMouseEventBox_->isPointInside({event.MouseInput.X, event.MouseInput.Y});
}

/// True when the key has done its work.
bool EventReceiver::handleKey(const SEvent::SKeyInput& key) {
    if (key.Key >= keys_.size()) return false;
    keys_[key.Key] = key.PressedDown;
    if (key.PressedDown) return false;
    if (key.Key == KEY_INSERT)
        saveScreenshot(context_.getPath("Screenshots/"), *context_.getIrrlichtDevice()->getVideoDriver());
    return key.Key == engine::KeyBrowserBack && goBack();
}

/// Leaves an edit box, else presses the back button. False when there was neither.
bool EventReceiver::goBack() {
    gui::IGUIEnvironment& gui = *context_.getIrrlichtDevice()->getGUIEnvironment();
    const gui::IGUIElement* focused = gui.getFocus();
    if (focused && focused->getType() == gui::EGUIET_EDIT_BOX) {
        gui.setFocus(nullptr);
        return true;
    }
    // Forgotten first, since the click may set another one.
    gui::IGUIElement* button = std::exchange(backButton_, nullptr);
    if (findGUIElement(gui.getRootGUIElement(), button) && engine::pressButton(*button)) return true;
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

SEvent EventReceiver::popEvent() {
    const SEvent event = queue_.front();
    queue_.pop_front();
    return event;
}
