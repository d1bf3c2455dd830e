#include "gui/toolkit/AggregatableGUIElementAdapter.h"

#include <cstdlib>

#include "foundation/Counted.h"
#include "graphics/skin/looks.h"
#include "gui/comboBox.h"
#include "gui/toolkit/AggregateGUIElement.h"

using namespace irr;
using namespace gui;

AggregatableGUIElementAdapter::AggregatableGUIElementAdapter(IGUIEnvironment* environment,
                                                             IGUIElement* element,
                                                             const ElementOptions& options)
    : IAggregatableGUIElement(environment, options) {
    if (!element) return;
    addChild(element);
    updateAbsolutePosition();
}

void AggregatableGUIElementAdapter::updateAbsolutePosition() {
    recalculateAbsolutePosition(false);
    const core::recti whole({0, 0}, AbsoluteRect.getSize());
    for (IGUIElement* child : Children) child->setRelativePosition(whole);
}

bool AggregatableGUIElementAdapter::OnEvent(const SEvent& event) {
    const auto self = hold(this);
    if (event.EventType == EET_MOUSE_INPUT_EVENT && event.MouseInput.Event == EMIE_MOUSE_MOVED)
        takeFingerOver(event);
    return IAggregatableGUIElement::OnEvent(event);
}

/// Irrlicht's buttons keep presses to themselves, so a list of them could not be scrolled by a finger. When
/// one moves on, the button loses it and the strips get its press belatedly.
void AggregatableGUIElementAdapter::takeFingerOver(const SEvent& event) {
    const core::position2di finger(event.MouseInput.X, event.MouseInput.Y);
    IGUIElement* focus = Environment->getFocus();
    if (!event.MouseInput.isLeftPressed() || !focus || focus->getParent() != this) {
        fingerStart_.reset();
    } else if (!fingerStart_) {
        fingerStart_ = finger;
    } else if (canScroll(finger - *fingerStart_)) {
        Environment->setFocus(this);
        SEvent press = event;
        press.MouseInput.Event = EMIE_LMOUSE_PRESSED_DOWN;
        press.MouseInput.X = fingerStart_->X;
        press.MouseInput.Y = fingerStart_->Y;
        IAggregatableGUIElement::OnEvent(press);
    }
}

bool AggregatableGUIElementAdapter::canScroll(core::vector2di way) const {
    for (const IGUIElement* element = Parent; element; element = element->getParent()) {
        const auto* strip = dynamic_cast<const AggregateGUIElement*>(element);
        if (strip && strip->getScrollStepSize() > 0 &&
            std::abs(along(strip->getAxis(), way)) > getFingerTremble())
            return true;
    }
    return false;
}

static AggregatableGUIElementAdapter* adapt(IGUIEnvironment* environment, IGUIElement* element, float space) {
    return new AggregatableGUIElementAdapter(environment, element, {.space = space, .id = looks::Element});
}

AggregatableGUIElementAdapter* addAggregatableStaticText(IGUIEnvironment* environment, const wchar_t* text,
                                                         EGUI_ALIGNMENT horizontal, EGUI_ALIGNMENT vertical,
                                                         float space) {
    IGUIStaticText* element = environment->addStaticText(text, {});
    element->setTextAlignment(horizontal, vertical);
    return adapt(environment, element, space);
}

AggregatableGUIElementAdapter* addAggregatableButton(IGUIEnvironment* environment, const wchar_t* caption,
                                                     float space, int id) {
    return adapt(environment, environment->addButton({}, nullptr, id, caption), space);
}

AggregatableGUIElementAdapter* addAggregatableEditBox(IGUIEnvironment* environment, const wchar_t* text,
                                                      float space, bool border, int id) {
    return adapt(environment, environment->addEditBox(text, {}, border, nullptr, id), space);
}

AggregatableGUIElementAdapter* addAggregatableCheckBox(IGUIEnvironment* environment, const wchar_t* caption,
                                                       bool checked, float space, int id) {
    return adapt(environment, environment->addCheckBox(checked, {}, nullptr, id, caption), space);
}

AggregatableGUIElementAdapter* addAggregatableComboBox(IGUIEnvironment* environment, float space, int id) {
    return adapt(environment, addIndentedComboBox(*environment, {}, nullptr, id), space);
}

IGUIElement* getFirstGUIElementChild(const IGUIElement* element) {
    return element && !element->getChildren().empty() ? *element->getChildren().begin() : nullptr;
}
