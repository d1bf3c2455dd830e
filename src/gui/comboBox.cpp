#include "gui/comboBox.h"

#include <algorithm>

#include "graphics/engine.h"
#include "graphics/fonts/textLayout.h"
#include "gui/CMBox.h"
#include "gui/guiUtilities.h"

using namespace irr;
using namespace gui;

IGUIComboBox* addIndentedComboBox(IGUIEnvironment& environment, const core::recti& place, IGUIElement* parent,
                                  int id) {
    // The place may still be empty. The text keeps its distances from the edges when the box changes its
    // size.
    IGUIComboBox* const box = environment.addComboBox({0, 0, 1000, 100}, parent, id);
    for (IGUIElement* child : box->getChildren()) {
        if (child->getType() != EGUIET_STATIC_TEXT) continue;
        core::recti text = child->getRelativePosition();
        text.UpperLeftCorner.X += environment.getSkin()->getFont()->getDimension(L" ").Width;
        child->setRelativePosition(text);
    }
    box->setRelativePosition(place);
    return box;
}

void fitSelectedText(const IGUIEnvironment& environment, IGUIComboBox& box) {
    if (box.getSelected() < 0) return;
    const IGUIFont& font = *environment.getSkin()->getFont();
    for (IGUIElement* child : box.getChildren())
        if (child->getType() == EGUIET_STATIC_TEXT)
            child->setText(
                leaveOutMiddle(box.getText(), font, child->getRelativePosition().getWidth()).c_str());
}

void showOpenComboBox(const IGUIEnvironment& environment, const SEvent& event) {
    if (event.EventType != EET_GUI_EVENT || event.GUIEvent.EventType != EGET_ELEMENT_FOCUSED) return;
    IGUIElement* const caller = event.GUIEvent.Caller;
    if (!caller || caller->getType() != EGUIET_LIST_BOX) return;
    IGUIElement* const box = caller->getParent();
    if (!box || box->getType() != EGUIET_COMBO_BOX) return;
    bringToFrontRecursive(box);

    auto& list = static_cast<IGUIListBox&>(*caller);
    const IGUIFont& font = *environment.getSkin()->getFont();
    u32 longest = 0;
    for (u32 i = 0; i < list.getItemCount(); ++i)
        longest = std::max(longest, font.getDimension(list.getListItem(i)).Width);
    const s32 row = box->getAbsolutePosition().getHeight();
    const s32 screenWidth = getScreenArea(environment).getWidth();
    const s32 width = std::min(static_cast<s32>(longest) + row, screenWidth);  // with margins and scroll bar

    core::recti place = list.getRelativePosition();
    if (width <= place.getWidth()) return;
    place.UpperLeftCorner.X = std::min(0, screenWidth - width - box->getAbsolutePosition().UpperLeftCorner.X);
    place.LowerRightCorner.X = place.UpperLeftCorner.X + width;
    list.setRelativePosition(place);
    engine::fitListBox(list, row);
}

/// The combo box that the element belongs to, or is; null for all else.
static const IGUIElement* findComboBox(const IGUIElement* element) {
    while (element && element->getType() != EGUIET_COMBO_BOX) element = element->getParent();
    return element;
}

bool isInOpenComboBox(const IGUIElement& element) {
    if (const IGUIElement* const box = findComboBox(&element))
        for (const IGUIElement* child : box->getChildren())
            if (child->getType() == EGUIET_LIST_BOX) return true;
    return false;
}

IGUIElement* leaveClosedComboBox(IGUIElement* element) {
    const IGUIElement* const box = findComboBox(element);
    return box && !isInOpenComboBox(*box) ? box->getParent() : element;
}
