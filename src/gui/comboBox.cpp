#include "gui/comboBox.h"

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
