#include "gui/markup/boxes.h"

#include <utility>
#include <vector>

#include "gui/CMBox.h"
#include "gui/markup/AMLBox.h"

using namespace irr;
using namespace gui;

static bool isBox(IGUIElement* element) {
    return element->getType() == EGUIET_MODAL_SCREEN || dynamic_cast<AMLBox*>(element) ||
           dynamic_cast<CMBox*>(element);
}

void bringBoxesToFront(IGUIElement& root) {
    std::vector<IGUIElement*> boxes;
    for (IGUIElement* child : root.getChildren())
        if (isBox(child)) boxes.push_back(child);
    for (IGUIElement* box : boxes) root.bringToFront(box);
}

bool isUnderBox(const IGUIElement& element) {
    const IGUIElement *root = &element, *window = &element;
    while (root->getParent()) window = std::exchange(root, root->getParent());
    const auto& children = root->getChildren();
    for (auto child = children.getLast(); child != children.end() && *child != window; --child)
        if ((*child)->isVisible() && isBox(*child)) return true;
    return false;
}
