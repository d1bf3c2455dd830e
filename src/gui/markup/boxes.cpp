#include "gui/markup/boxes.h"

#include <vector>

#include "gui/CMBox.h"
#include "gui/markup/AMLBox.h"

using namespace irr;
using namespace gui;

void bringBoxesToFront(IGUIElement& root) {
    std::vector<IGUIElement*> boxes;
    for (IGUIElement* child : root.getChildren())
        if (child->getType() == EGUIET_MODAL_SCREEN || dynamic_cast<AMLBox*>(child) ||
            dynamic_cast<CMBox*>(child))
            boxes.push_back(child);
    for (IGUIElement* box : boxes) root.bringToFront(box);
}
