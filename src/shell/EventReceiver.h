#pragma once

#include <bitset>
#include <deque>
#include <functional>
#include <optional>
#include <string>
#include <vector>

#include "foundation/Counted.h"
#include "gui/IMultiEventReceiver.h"
#include "gui/ModalLayers.h"
#include "gui/SteadyFinger.h"
#include "gui/toolkit/FingerOnGUI.h"
#include "shell/Joysticks.h"

class ICommonAppContext;

/// Keeps its caller until it has been handled: a new element at the address of one that is gone would be
/// taken for that.
struct QueuedEvent : irr::SEvent {
    explicit QueuedEvent(const irr::SEvent& event);
    Counted<irr::gui::IGUIElement> caller;  // null unless the user interface has sent it
};

/// The window's event receiver. What none of its sub-receivers takes waits in a queue, which every loop
/// empties once a frame, and goes on to the user interface. Main thread only.
///
/// A finger belongs to what lies on top where it comes down: a sub-receiver, what is drawn over the user
/// interface, an element of that, or a panel. Whoever got the press gets the moves and the release, wherever
/// the finger is lifted, and nobody else does. What sub-receivers and elements get isn't queued. Once the
/// finger can't reach that any more, as when a question has opened over it, it does nothing until it is
/// lifted. And the second tap of a quick double tap does nothing where something else has come to lie under
/// it, such as a key.
///
/// The wheel of a mouse turns what lies under the pointer, or an open combo box. What doesn't turn there, as
/// a closed combo box never does, leaves it to what holds it.
class EventReceiver : public IMultiEventReceiver {
public:
    /// A full queue forgets all its events for the next one. `mustFreeMemory` is called when the system has
    /// little memory left.
    EventReceiver(ICommonAppContext& context, unsigned capacity, std::function<void()> mustFreeMemory = {});

    /// Also takes screenshots (Insert) and does what the back key is for.
    bool OnEvent(const irr::SEvent& event) override;

    /// Takes the turn of a knob, as an event of the wheel. A knob has no pointer: it turns what has the
    /// focus, wherever the pointer was left.
    void turnKnob(const irr::SEvent& wheel);

    void addSubEventReceiver(irr::IEventReceiver* receiver) override;
    void removeSubEventReceiver(irr::IEventReceiver* receiver) override;

    bool isEventAvailable() const { return !queue_.empty(); }
    /// The oldest event. There must be one.
    const irr::SEvent& getEvent() const { return queue_.front(); }
    QueuedEvent popEvent();
    const std::deque<QueuedEvent>& getEventQueue() const { return queue_; }

    bool isKeyDown(irr::EKEY_CODE key) const { return key < keys_.size() && keys_[key]; }
    const Joysticks& getJoysticks() const { return joysticks_; }

    /// Forgotten after each use of the back key.
    void setBackButton(irr::gui::IGUIElement* button) override { backButton_ = hold(button); }
    irr::gui::IGUIElement* getBackButton() const override { return backButton_.get(); }

    /// Tells where something is drawn over the user interface, which gets no mouse events there.
    using Cover = std::function<bool(irr::core::position2di)>;
    void setNoMouseEventBox(Cover isCovered) { isCovered_ = std::move(isCovered); }

    bool isFingerDown() const { return finger_.has_value(); }

    /// To be called before each frame is drawn: questions come to the front, and fingers leave what lies
    /// behind.
    void prepareFrame();
    ModalLayers& getModalLayers() { return modalLayers_; }

    /// Two taps on one place within this time are a double tap. Tests, whose fingers are quicker than any,
    /// put 0 here: then there is none.
    static inline double doubleTapSecs = 0.5;

    /// A user event with this as its first word reports that memory runs short.
    static constexpr irr::s32 MustFreeMemory = 0x4d656d;
    /// Such a user event in the queue tells whoever kept a press that its finger is lost: no release will
    /// come.
    static constexpr irr::s32 FingerLost = 0x4c6f7374;

private:
    bool handleKey(const irr::SEvent::SKeyInput& key);
    bool goBack();
    bool offerToSubReceivers(const irr::SEvent& event) const;
    void enqueue(const irr::SEvent& event);

    enum class Owner { SubReceiver, Cover, GUI, Panels, Nobody };
    /// What a finger reaches at a place.
    struct Target {
        Owner owner;
        unsigned layer;  // see ModalLayers::getTop()
        Counted<irr::gui::IGUIElement> element;
        std::wstring text;
        bool operator==(const Target&) const = default;
    };
    struct Tap {
        irr::core::position2di place;
        Target target;
        double pressSecs;
        std::optional<double> seenSecs = {};  // when a frame has shown what it did
    };

    Target findTarget(irr::core::position2di place) const;
    bool repeatsTap(irr::core::position2di place) const;
    void press(const irr::SEvent& event);
    void followTap(irr::EMOUSE_INPUT_EVENT event);
    void leaveUnreachable();
    bool routeMouse(const irr::SEvent& event);
    void routeWheel(const irr::SEvent& event, bool isKnob);

    ICommonAppContext& context_;
    const std::size_t capacity_;
    const std::function<void()> mustFreeMemory_;
    Joysticks joysticks_;

    std::deque<QueuedEvent> queue_;  // oldest first
    std::vector<irr::IEventReceiver*> subReceivers_;
    std::bitset<256> keys_;
    Counted<irr::gui::IGUIElement> backButton_;  // may have been removed

    Cover isCovered_ = [](irr::core::position2di) { return false; };
    ModalLayers modalLayers_;
    SteadyFinger steadyFinger_;
    FingerOnGUI fingerOnGUI_;
    std::optional<Owner> finger_;  // while one is down
    unsigned fingerLayer_ = 0;     // the top one when it came down
    std::optional<Tap> lastTap_;   // while another one may follow quickly
};
