/*
 * Lays out four buttons around a label and turns their clicks into steps of a number. A click
 * reaches OnEvent from the child button; getStep finds the step by the button's address, and
 * setValue stores the result and shows it. The parent is then told with EGET_NUMBER_CHANGED, but
 * only if the number differs. Setting the value or the text from outside skips both the limits and
 * the event.
 */
#include "gui/toolkit/NumberEditBox.h"

#include <algorithm>

#include "foundation/Counted.h"
#include "foundation/text/strings.h"
#include "graphics/engine.h"
#include "gui/guiUtilities.h"
#include "gui/toolkit/StaticText.h"

using namespace irr;
using namespace gui;

/// For the children, which all keep their distance from the right edge.
template <class Element>
static Element* adopt(Element* child) {
    child->setSubElement(true);
    child->setTabStop(false);
    child->setAlignment(EGUIA_LOWERRIGHT, EGUIA_LOWERRIGHT, EGUIA_UPPERLEFT, EGUIA_UPPERLEFT);
    return child;
}

NumberEditBox::NumberEditBox(IGUIEnvironment& environment, IGUIElement* parent, int id,
                             const core::recti& rectangle, s32 buttonWidth, const Range& range, s32 value)
    : IGUIElement(EGUIET_ELEMENT, &environment, parent, id, rectangle), range_(range), value_(value) {
    const s32 width = rectangle.getWidth(), height = rectangle.getHeight();
    const auto addButton = [&](s32 left, const wchar_t* caption) {
        return adopt(environment.addButton({left, 0, left + buttonWidth, height}, this, -1, caption));
    };
    largeDecrement_ = addButton(0, L"--");
    decrement_ = addButton(buttonWidth, L"-");
    // With a width of 200 and buttons of 30, the label spans 60 to 140, and the last two buttons
    // begin at 140 and 170.
    text_ = adopt(addText(environment, L"", {2 * buttonWidth, 0, width - 2 * buttonWidth, height}, this));
    text_->setTextAlignment(EGUIA_CENTER, EGUIA_CENTER);
    increment_ = addButton(width - 2 * buttonWidth, L"+");
    largeIncrement_ = addButton(width - buttonWidth, L"++");
    // Needs text_, so it comes after the children are made. The first value is not brought within
    // the range.
    setValue(value);
}

NumberEditBox* addNumberEditBox(IGUIEnvironment& environment, IGUIElement* parent,
                                const core::recti& rectangle, s32 buttonWidth,
                                const NumberEditBox::Range& range, s32 value, int id) {
    auto* box = new NumberEditBox(environment, parent ? parent : environment.getRootGUIElement(), id,
                                  rectangle, buttonWidth, range, value);
    box->drop();  // the parent has a reference
    return box;
}

void NumberEditBox::setValue(s32 value) {
    value_ = value;
    text_->setText(convertToWString(value).c_str());
}

void NumberEditBox::setText(const wchar_t* text) {
    value_ = convertWStringTo<int>(text);
    text_->setText(text);
}

bool NumberEditBox::OnEvent(const SEvent& event) {
    const auto self = hold(this);  // whoever is told may remove it
    // The parent sees the click first; if it handles it, the number stays as it is.
    if (IGUIElement::OnEvent(event)) return true;
    if (!getClickedButton(event)) return false;
    const s32 step = getStep(event.GUIEvent.Caller);
    if (step == 0) return false;

    const s32 before = value_;
    // In 64 bits, because a value near the end of s32 plus a step would overflow.
    const s64 wanted = s64{value_} + step;
    // With a maximum of 100, a step of 10 from 95 gives 100; a further click changes nothing and
    // sends no event.
    setValue(static_cast<s32>(std::max<s64>(range_.minimum, std::min<s64>(wanted, range_.maximum))));
    if (value_ == before || !Parent) return false;
    SEvent changed = engine::zeroEvent(EET_GUI_EVENT);
    changed.GUIEvent.Caller = this;
    changed.GUIEvent.EventType = EGET_NUMBER_CHANGED;
    Parent->OnEvent(changed);
    return false;
}

s32 NumberEditBox::getStep(const IGUIElement* button) const {
    // The buttons share the id -1, so only their addresses tell them apart. 0 means some other
    // element's click.
    return button == largeDecrement_   ? -range_.largeStep
           : button == decrement_      ? -range_.smallStep
           : button == increment_      ? range_.smallStep
           : button == largeIncrement_ ? range_.largeStep
                                       : 0;
}
