#include "shell/EventReceiver.h"

#include <algorithm>
#include <utility>

#include "foundation/clock.h"
#include "graphics/engine.h"
#include "graphics/engine_keys.h"
#include "graphics/screenRoot.h"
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
      modalLayers_(*context.getIrrlichtDevice()->getGUIEnvironment()),
      steadyFinger_(*context.getIrrlichtDevice()->getVideoDriver()),
      fingerOnGUI_(*context.getIrrlichtDevice()->getGUIEnvironment()) {}

bool EventReceiver::OnEvent(const SEvent& event) {
    // Comes on whichever thread logs, with a text that dies after the call.
    if (event.EventType == EET_LOG_TEXT_EVENT) return engine::tellsOfUnknownKey(event.LogEvent);
    if (event.EventType == EET_KEY_INPUT_EVENT) {
        SEvent typed = event;
        if (!engine::readKey(typed.KeyInput) || handleKey(typed.KeyInput) || offerToSubReceivers(typed))
            return true;
        enqueue(typed);
        if (typed.KeyInput.Key == event.KeyInput.Key && typed.KeyInput.Char == event.KeyInput.Char)
            return false;
        context_.getIrrlichtDevice()->getGUIEnvironment()->postEventFromUser(typed);
        return true;
    }

    engine::fitOpenComboBox(event);
    showOpenComboBox(*context_.getIrrlichtDevice()->getGUIEnvironment(), event);
    if (event.EventType == EET_JOYSTICK_INPUT_EVENT) {
        joysticks_.update(event.JoystickEvent);
        return true;
    }
    if (event.EventType == EET_USER_EVENT && event.UserEvent.UserData1 == MustFreeMemory && mustFreeMemory_)
        mustFreeMemory_();
    if (event.EventType == EET_MOUSE_INPUT_EVENT) {
        if (event.MouseInput.Event == EMIE_MOUSE_WHEEL) {
            routeWheel(event, false);
            return true;
        }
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

/// A list that was filled anew, or a button that now does something else, isn't what it was.
static std::wstring getText(const gui::IGUIElement& element, core::position2di place) {
    if (element.getType() == gui::EGUIET_BUTTON) return element.getText();
    if (element.getType() != gui::EGUIET_LIST_BOX) return {};
    const auto& list = static_cast<const gui::IGUIListBox&>(element);
    const s32 row = list.getItemAt(place.X, place.Y);
    return row < 0 ? L"" : list.getListItem(static_cast<u32>(row));
}

static bool isEditBox(const gui::IGUIElement* element) {
    return element && element->getType() == gui::EGUIET_EDIT_BOX;
}

EventReceiver::Target EventReceiver::findTarget(core::position2di place) const {
    const unsigned layer = modalLayers_.getTop();
    // A sub-receiver that takes a pointer which only hovers lies on top there, as keys do.
    SEvent hover = engine::zeroEvent(EET_MOUSE_INPUT_EVENT);
    hover.MouseInput.Event = EMIE_MOUSE_MOVED;
    hover.MouseInput.X = place.X;
    hover.MouseInput.Y = place.Y;
    if (offerToSubReceivers(hover)) return {Owner::SubReceiver, layer, {}, {}};
    if (isCovered_(place)) return {Owner::Cover, layer, {}, {}};
    gui::IGUIElement* const root = context_.getIrrlichtDevice()->getGUIEnvironment()->getRootGUIElement();
    gui::IGUIElement* const element = root->getElementFromPoint(place);
    if (!element || element == root) return {Owner::Panels, layer, {}, {}};
    return {Owner::GUI, layer, hold(element), getText(*element, place)};
}

/// Whoever taps twice can't have seen yet what the first tap has opened. But that keys come and go is
/// expected. A finger on its way to one lands beside the first tap, since there it would replace the text of
/// the field. One that goes on to the next field may land anywhere, only later: that changes nothing yet.
bool EventReceiver::repeatsTap(core::position2di place) const {
    if (!lastTap_ || doubleTapSecs <= 0) return false;
    const Target now = findTarget(lastTap_->place), &then = lastTap_->target;
    if (now == then) return false;
    const bool haveKeysCome = now.owner == Owner::SubReceiver;
    const bool isNextField = then.owner == Owner::SubReceiver && now.layer == then.layer &&
                             isEditBox(findTarget(place).element.get());
    const double reach = buttonHeightPerRoot * getScreenRoot(*context_.getIrrlichtDevice()->getVideoDriver());
    const double secs = lastTap_->seenSecs ? getSecs() - *lastTap_->seenSecs : 0;
    return secs <= (isNextField ? 0.5 : 1) * doubleTapSecs &&
           place.getDistanceFrom(lastTap_->place) < (haveKeysCome ? 0.5 : 1) * reach;
}

void EventReceiver::press(const SEvent& event) {
    const core::position2di place(event.MouseInput.X, event.MouseInput.Y);
    fingerLayer_ = modalLayers_.getTop();
    finger_ = Owner::Nobody;
    if (repeatsTap(place)) return;
    lastTap_ = {place, findTarget(place), getSecs()};
    finger_ = lastTap_->target.owner;
    offerToSubReceivers(event);
}

/// A stroke is no tap, and neither is a finger that stays.
void EventReceiver::followTap(EMOUSE_INPUT_EVENT event) {
    if (!lastTap_ || *finger_ == Owner::Nobody) return;
    const bool isLong = event == EMIE_LMOUSE_LEFT_UP && getSecs() - lastTap_->pressSecs > doubleTapSecs;
    if (event == EMIE_MOUSE_MOVED || isLong) lastTap_.reset();
}

void EventReceiver::prepareFrame() {
    modalLayers_.keepInFront();
    leaveUnreachable();
    if (!lastTap_ || finger_) return;
    if (!lastTap_->seenSecs)
        lastTap_->seenSecs = getSecs();
    else if (getSecs() - *lastTap_->seenSecs > doubleTapSecs)
        lastTap_.reset();
}

void EventReceiver::leaveUnreachable() {
    if (!finger_ || *finger_ == Owner::SubReceiver || *finger_ == Owner::Nobody) return;
    const bool isOnTop = modalLayers_.getTop() == fingerLayer_;
    if (*finger_ == Owner::GUI) {
        const gui::IGUIElement* const touched = fingerOnGUI_.getTouched();
        if (touched && (isOnTop || modalLayers_.canReach(*touched))) return;
        fingerOnGUI_.leave();
    } else {
        if (isOnTop) return;
        SEvent event = engine::zeroEvent(EET_USER_EVENT);
        event.UserEvent.UserData1 = FingerLost;
        enqueue(event);
    }
    finger_ = Owner::Nobody;
}

/// True when Irrlicht's user interface must not see the event, or already has.
bool EventReceiver::routeMouse(const SEvent& event) {
    const EMOUSE_INPUT_EVENT kind = event.MouseInput.Event;
    const bool isPress = kind == EMIE_LMOUSE_PRESSED_DOWN;
    if (isPress || finger_) modalLayers_.keepInFront();
    if (isPress) {
        press(event);
        if (!finger_) return true;  // a key has opened a dialog, whose loop has seen the release
    } else {
        leaveUnreachable();
        offerToSubReceivers(event);  // they watch the fingers of others, too
        if (finger_) followTap(kind);
    }
    const bool goesOn = finger_ && !isPress;
    const Owner owner = finger_ ? *finger_ : findTarget({event.MouseInput.X, event.MouseInput.Y}).owner;
    if (kind == EMIE_LMOUSE_LEFT_UP) finger_.reset();

    const bool isStray = kind == EMIE_LMOUSE_LEFT_UP && !goesOn;  // somebody else has had the press
    if (owner == Owner::SubReceiver || owner == Owner::Nobody || isStray) return true;
    if (owner == Owner::GUI) {
        if (!isPress && !goesOn) return false;
        fingerOnGUI_.follow(event);
        return true;
    }
    enqueue(event);
    return owner == Owner::Cover || goesOn;  // a press on a panel takes the focus from the user interface
}

// Wheels

void EventReceiver::turnKnob(const SEvent& wheel) { routeWheel(wheel, true); }

void EventReceiver::routeWheel(const SEvent& event, bool isKnob) {
    if (offerToSubReceivers(event)) return;
    enqueue(event);
    modalLayers_.keepInFront();
    gui::IGUIElement* const focused = context_.getIrrlichtDevice()->getGUIEnvironment()->getFocus();
    const bool isFocusInReach = focused && engine::isTrulyVisible(focused) && modalLayers_.canReach(*focused);
    const auto turned = isFocusInReach && (isKnob || isInOpenComboBox(*focused))
                            ? hold(focused)
                            : findTarget({event.MouseInput.X, event.MouseInput.Y}).element;
    if (gui::IGUIElement* const element = leaveClosedComboBox(turned.get())) element->OnEvent(event);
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
    if (isEditBox(gui.getFocus())) {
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
