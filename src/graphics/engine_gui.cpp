#include <algorithm>
#include <cstring>

#include "graphics/engine.h"

using namespace irr;
using namespace gui;

bool engine::isTrulyVisible(const IGUIElement* element) {
    if (!element) return false;
    for (; element; element = element->getParent())
        if (!element->isVisible()) return false;
    return true;
}

bool engine::pressButton(IGUIElement& button) {
    if (!button.isEnabled() || !isTrulyVisible(&button) || !button.getParent()) return false;
    pressButtonAnyway(button);
    return true;
}

void engine::pressButtonAnyway(IGUIElement& button) {
    if (!button.getParent()) return;
    if (button.getType() == EGUIET_BUTTON) {
        auto& toggle = static_cast<IGUIButton&>(button);
        if (toggle.isPushButton()) toggle.setPressed(!toggle.isPressed());
    }
    SEvent click = zeroEvent(EET_GUI_EVENT);
    click.GUIEvent.Caller = &button;
    click.GUIEvent.EventType = EGET_BUTTON_CLICKED;
    button.grab();  // the click may close its dialog
    button.getParent()->OnEvent(click);
    button.drop();
}

static IGUIScrollBar* findScrollBar(const IGUIListBox& list) {
    for (IGUIElement* child : list.getChildren())
        if (child->getType() == EGUIET_SCROLL_BAR) return static_cast<IGUIScrollBar*>(child);
    return nullptr;
}

void engine::fitListBox(IGUIListBox& list, s32 rowHeight) {
    list.setItemHeight(rowHeight);
    list.updateAbsolutePosition();  // else it goes on scrolling by the old height
    const core::recti& place = list.getRelativePosition();
    if (IGUIScrollBar* const bar = findScrollBar(list))
        bar->setRelativePosition(
            core::recti(place.getWidth() - 3 * rowHeight / 4, 0, place.getWidth(), place.getHeight()));
}

void engine::fitOpenComboBox(const SEvent& event) {
    // Irrlicht gives an opened list the focus right after making it.
    if (event.EventType != EET_GUI_EVENT || event.GUIEvent.EventType != EGET_ELEMENT_FOCUSED) return;
    IGUIElement* list = event.GUIEvent.Caller;
    if (!list || list->getType() != EGUIET_LIST_BOX) return;
    IGUIElement* box = list->getParent();
    if (!box || box->getType() != EGUIET_COMBO_BOX) return;

    const IGUIElement* root = box;
    while (root->getParent()) root = root->getParent();
    const core::recti place = box->getAbsolutePosition();
    const s32 row = std::max(1, place.getHeight());
    const s32 above = place.UpperLeftCorner.Y;
    const s32 below = root->getAbsolutePosition().getHeight() - place.LowerRightCorner.Y;
    const auto& combo = static_cast<const IGUIComboBox&>(*box);
    const s32 wanted = static_cast<s32>(std::min(combo.getItemCount(), combo.getMaxSelectionRows()));
    const bool upwards = below < wanted * row && above > below;
    const s32 height = std::max(1, std::min(wanted, (upwards ? above : below) / row)) * row;
    const s32 top = upwards ? -height : row;

    auto& rows = static_cast<IGUIListBox&>(*list);
    rows.setRelativePosition(core::recti(0, top, place.getWidth(), top + height));
    fitListBox(rows, row);
    rows.setSelected(rows.getSelected());  // scrolls it into view
}

engine::FingerOnList::FingerOnList(IGUIListBox& list, core::position2di place)
    : list_(hold(&list)), bar_(findScrollBar(list)), pressedRow_(getRow(place)), pressedY_(place.Y) {
    if (bar_) scrolledAtPress_ = bar_->getPos();
}

/// Irrlicht counts the frame's lower line to the row behind the last one that is seen.
s32 engine::FingerOnList::getRow(core::position2di place) const {
    const core::recti& area = list_->getAbsolutePosition();
    if (!area.isPointInside(place)) return -1;
    return list_->getItemAt(place.X,
                            std::clamp(place.Y, area.UpperLeftCorner.Y + 1, area.LowerRightCorner.Y - 1));
}

void engine::FingerOnList::move(core::position2di place) {
    if (!bar_ || bar_->getMax() <= 0) return;
    bar_->setPos(scrolledAtPress_ + pressedY_ - place.Y);
    hasScrolled_ = hasScrolled_ || bar_->getPos() != scrolledAtPress_;
}

void engine::FingerOnList::lift(core::position2di place) {
    if (hasScrolled_ || pressedRow_ < 0 || getRow(place) != pressedRow_) return;
    list_->setSelected(pressedRow_);
    SEvent change = zeroEvent(EET_GUI_EVENT);
    change.GUIEvent.Caller = list_.get();
    change.GUIEvent.EventType = EGET_LISTBOX_CHANGED;
    if (IGUIElement* const parent = list_->getParent()) parent->OnEvent(change);
}

SEvent engine::zeroEvent(EEVENT_TYPE type) {
    SEvent event;
    std::memset(&event, 0, sizeof event);
    event.EventType = type;
    return event;
}

// First word: mark, kind, finger. Second word: y, x.
constexpr u32 touchMark = 0x5443;

SEvent engine::touchEvent(Touch touch) {
    const auto low16 = [](s32 value) { return static_cast<u32>(value) & 0xffff; };
    SEvent event = zeroEvent(EET_USER_EVENT);
    event.UserEvent.UserData1 = static_cast<s32>(touchMark << 16 | u32{touch.kind} << 8 | touch.finger);
    event.UserEvent.UserData2 = static_cast<s32>(low16(touch.position.Y) << 16 | low16(touch.position.X));
    return event;
}

std::optional<engine::Touch> engine::asTouch(const SEvent& event) {
    if (event.EventType != EET_USER_EVENT) return {};
    const u32 what = static_cast<u32>(event.UserEvent.UserData1);
    const u32 where = static_cast<u32>(event.UserEvent.UserData2);
    const u32 kind = what >> 8 & 0xff;
    if (what >> 16 != touchMark || kind > Touch::Up) return {};
    return Touch{static_cast<u8>(what),
                 static_cast<Touch::Kind>(kind),
                 {static_cast<s16>(where), static_cast<s16>(where >> 16)}};
}
