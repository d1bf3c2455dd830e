#include "gui/toolkit/FingerOnGUI.h"

#include <cstdlib>
#include <tuple>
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

/// Also for the arrows at its ends; null for all else.
static IGUIScrollBar* findScrollBar(IGUIElement* element) {
    for (IGUIElement* each : {element, element ? element->getParent() : nullptr})
        if (each && each->getType() == EGUIET_SCROLL_BAR) return static_cast<IGUIScrollBar*>(each);
    return nullptr;
}

static Axis getSlidingAxis(const IGUIScrollBar& bar) {
    const core::recti place = bar.getAbsolutePosition();
    return place.getWidth() > place.getHeight() ? Axis::Horizontal : Axis::Vertical;
}

static bool isEditBox(const IGUIElement& element) { return element.getType() == EGUIET_EDIT_BOX; }

/// An edit box or a closed combo box, on whose text the finger may be: they open something when it is lifted.
static const IGUIElement* findField(const IGUIElement& element) {
    const IGUIElement* const parent = element.getParent();
    if (isEditBox(element) || element.getType() == EGUIET_COMBO_BOX) return &element;
    return parent && parent->getType() == EGUIET_COMBO_BOX ? parent : nullptr;
}

static std::unique_ptr<FingerOnText> putOnText(IGUIElement* element, core::position2di place) {
    if (!element || !isEditBox(*element) || !element->isEnabled()) return nullptr;
    auto& box = static_cast<IGUIEditBox&>(*element);
    return box.isMultiLineEnabled() ? std::make_unique<FingerOnText>(box, place) : nullptr;
}

void FingerOnGUI::press(const SEvent& event) {
    press_ = event;
    list_.reset();
    text_.reset();
    IGUIElement* const element = gui_.getRootGUIElement()->getElementFromPoint(placeOf(event));
    hadFocus_ = element && element == gui_.getFocus();
    hasMovedThumb_ = false;
    const auto isCoasting = [](const AggregateGUIElement& strip) { return strip.isCoasting(); };
    if (AggregateGUIElement* const strip = findStrip(element, isCoasting)) {
        giveTo(*strip);  // stops it, and means no control
    } else if (element && element->getType() == EGUIET_LIST_BOX && element->isEnabled()) {
        list_ = std::make_unique<engine::FingerOnList>(static_cast<IGUIListBox&>(*element), placeOf(event));
        touched_ = hold(element);
        gui_.setFocus(element);
    } else if ((text_ = putOnText(element, placeOf(event)))) {
        touched_ = hold(element);
        gui_.setFocus(element);
    } else {
        if (const IGUIScrollBar* const bar = findScrollBar(element)) formerThumb_ = bar->getPos();
        gui_.postEventFromUser(event);  // to what lies there, which gets the focus
        touched_ = hold(gui_.getFocus());
    }
}

void FingerOnGUI::giveTo(AggregateGUIElement& strip) {
    touched_ = hold<IGUIElement>(&strip);
    gui_.setFocus(&strip);  // a pressed button lets go without it
    strip.OnEvent(press_);
}

void FingerOnGUI::move(const SEvent& event) {
    if (!getTouched()) return;
    if (list_) {
        list_->move(placeOf(event));
        return;
    }
    if (text_) {
        text_->move(placeOf(event));
        return;
    }
    const core::vector2di way = placeOf(event) - placeOf(press_);
    const Axis axis = std::abs(way.X) > std::abs(way.Y) ? Axis::Horizontal : Axis::Vertical;
    IGUIScrollBar* const bar = findScrollBar(touched_.get());
    if (bar && getSlidingAxis(*bar) == axis) hasMovedThumb_ = true;
    if (!hasMovedThumb_) {
        if (bar) leaveThumb(*bar);
        AggregateGUIElement* const strip = findStrip(touched_.get(), [axis](const AggregateGUIElement& each) {
            return each.getAxis() == axis && each.getScrollStepSize() > 0;
        });
        // Irrlicht's own controls keep a press to themselves; all others pass it on to their strips.
        if (strip && !strip->isDragged())
            giveTo(*strip);
        else if (bar)
            touched_.reset();
    }
    const bool marksText = axis == Axis::Horizontal;
    if (touched_ && (marksText || !isEditBox(*touched_))) hold(touched_.get())->OnEvent(event);
}

/// Where the finger came down.
SEvent FingerOnGUI::makeLift() const {
    SEvent lift = press_;
    lift.MouseInput.Event = EMIE_LMOUSE_LEFT_UP;
    lift.MouseInput.ButtonStates = 0;
    return lift;
}

/// It may have jumped under a finger that wants something else.
void FingerOnGUI::leaveThumb(IGUIScrollBar& bar) {
    if (touched_.get() == &bar)
        bar.OnEvent(makeLift());
    else
        gui_.setFocus(nullptr);  // which an arrow takes for a lift elsewhere
    if (bar.getPos() == formerThumb_) return;
    bar.setPos(formerThumb_);
    SEvent change = engine::zeroEvent(EET_GUI_EVENT);
    change.GUIEvent.Caller = &bar;
    change.GUIEvent.EventType = EGET_SCROLL_BAR_CHANGED;
    if (bar.getParent()) bar.getParent()->OnEvent(change);
}

void FingerOnGUI::lift(const SEvent& event) {
    const bool isPresent = getTouched();
    // Whatever is chosen now may wait for the next finger in a loop of its own.
    const auto touched = std::move(touched_);
    const auto list = std::move(list_);
    const auto text = std::move(text_);
    if (!isPresent) return;
    if (text) {
        if (!text->lift(placeOf(event)) && !hadFocus_) gui_.setFocus(nullptr);
        return;
    }
    const IGUIElement* const field = findField(*touched);
    if (list)
        list->lift(placeOf(event));
    else if (field && !field->getAbsolutePosition().isPointInside(placeOf(event)))
        leaveField(*touched);
    else
        touched->OnEvent(event);
}

/// The finger has gone elsewhere: nothing opens, and no text stays marked.
void FingerOnGUI::leaveField(IGUIElement& touched) {
    if (isEditBox(touched)) touched.OnEvent(makeLift());
    if (!hadFocus_) gui_.setFocus(nullptr);
}

void FingerOnGUI::leave() {
    const auto touched = std::move(touched_);
    list_.reset();
    if (const auto text = std::move(text_)) {
        std::ignore = text->lift(placeOf(press_));
        return;
    }
    if (!touched || touched->getType() == EGUIET_WINDOW) return;  // which may close when it is tapped beside
    const bool opensList = findField(*touched) && !isEditBox(*touched) && touched->getType() != EGUIET_BUTTON;
    if (opensList) return;  // wherever it is lifted
    SEvent lift = makeLift();
    constexpr s32 farAway = -10000;
    if (!isEditBox(*touched)) lift.MouseInput.X = farAway;
    touched->OnEvent(lift);
}

const IGUIElement* FingerOnGUI::getTouched() const {
    const bool isPresent = gui_.getRootGUIElement()->isMyChild(touched_.get());
    return isPresent && engine::isTrulyVisible(touched_.get()) ? touched_.get() : nullptr;
}
