#pragma once

#include <functional>

#include "gui/toolkit/Axis.h"
#include "gui/toolkit/ElementOptions.h"

class IAggregatableSkinExtension;

/// The event that an element sends its parent when it was selected or is no longer; the caller is the
/// element.
constexpr auto EGET_ACTIVATION_CHANGED = irr::gui::EGET_COUNT;
static_assert(EGET_ACTIVATION_CHANGED == 31);

/// The base of everything that a finger operates. It tells the strip that holds it how much room it wants,
/// can be selected ("active") and knows taps and long taps.
///
/// An element belongs to its parent alone: make it with new, keep a plain pointer, never drop it.
/// Main thread only.
class IAggregatableGUIElement : public irr::gui::IGUIElement {
public:
    using Callback = std::function<void(IAggregatableGUIElement*)>;

    IAggregatableGUIElement(irr::gui::IGUIEnvironment* environment, const ElementOptions& options);

    // Room. The answers depend on whether the element is active; what is set counts from the strip's next
    // layout on.

    float getRecommendedSpace() const { return active_ ? activeSpace_ : space_; }
    void setRecommendedSpace(float space) { space_ = space; }
    void setRecommendedActiveSpace(float space) { activeSpace_ = space; }
    float getAspectRatio() const { return active_ ? activeAspectRatio_ : aspectRatio_; }
    bool mustMaintainAspectRatio() const { return maintainAspectRatio_; }

    /// The element's pixels along a strip that is `length` long.
    float getThisSpace(float length) const { return getRecommendedSpace() * length; }
    /// Its pixels across that strip; `otherSpace` when the aspect ratio may change.
    float getOtherSpaceForAspectRatio(Axis strip, float length, float otherSpace) const;

    // Selection

    bool isActive() const { return active_; }
    /// `notify` tells the parent of a change, which may end with the element's removal.
    void setActive(bool active, bool notify);
    bool getActivableFlag() const { return activable_; }
    void setActivableFlag(bool activable) { activable_ = activable; }

    /// While locked, taps select nothing. Strips lock what they hold while they scroll.
    virtual void setActivationLock(bool locked) { activationLock_ = locked; }

    // Touch

    /// Called when a finger is lifted where it was put down. The callback may remove the element.
    void setOnClickCallback(Callback callback) { onClickCallback_ = std::move(callback); }

    /// Called once a finger has rested for the delay; lifting it is no click then. Comes while the user
    /// interface is drawn, so the callback may open a dialog but must not remove any element.
    void setLongTapCallback(Callback callback, double delaySecs);

    bool takesTaps() const { return activable_ || onClickCallback_ || longTapCallback_; }

    /// The finger on the element does something else, such as scrolling: lifting it means nothing.
    virtual void cancelPress() { pressed_ = false; }

    void* getData() const { return data_; }
    void setData(void* data) { data_ = data; }

    bool OnEvent(const irr::SEvent& event) override;
    void draw() override;

protected:
    /// Draws what the element shows, between its highlight and its children.
    virtual void drawContent() {}

    bool isPressed() const { return pressed_; }
    bool isActivationLocked() const { return activationLock_; }

    /// The event lifts the finger that pressed the element, which can be seen and is enabled. The finger
    /// never left the place where the element was then.
    bool isTap(const irr::SEvent& event) const;

    /// What the skin has for the element's id, or null.
    IAggregatableSkinExtension* getLook() const;

    void setAspectRatio(float ratio) { aspectRatio_ = activeAspectRatio_ = ratio; }

private:
    void handleTouch(const irr::SEvent& event);
    bool isInside(const irr::SEvent::SMouseInput& mouse) const;

    float space_;
    float aspectRatio_;
    float activeSpace_;
    float activeAspectRatio_;
    const bool maintainAspectRatio_;

    bool activable_;
    bool active_ = false;
    bool activationLock_ = false;

    bool pressed_ = false;
    irr::core::recti pressRect_;  // what was seen of the element when it was pressed
    double pressTime_ = 0;        // toolkitSecs()
    double longTapDelay_ = 0;     // seconds
    Callback onClickCallback_;
    Callback longTapCallback_;

    void* data_;
};
