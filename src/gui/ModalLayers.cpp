#include "gui/ModalLayers.h"

#include <algorithm>
#include <iterator>
#include <utility>

#include "graphics/engine.h"
#include "gui/CMBox.h"
#include "gui/guiUtilities.h"

using namespace irr;
using gui::IGUIElement;

/// The root's child that holds the element, or is it.
static const IGUIElement* findWindow(const IGUIElement* element) {
    const IGUIElement* window = element;
    while (element->getParent()) window = std::exchange(element, element->getParent());
    return window;
}

void ModalLayers::keepInFront() {
    IGUIElement& root = *gui_.getRootGUIElement();
    std::erase_if(layers_, [&root](const Layer& layer) {
        return layer.screen &&
               !(root.isMyChild(layer.screen.get()) && engine::isTrulyVisible(layer.screen.get()));
    });
    for (Layer& layer : layers_)
        std::erase_if(layer.behind, [&root](const auto& element) { return element->getParent() != &root; });
    addScreens(root);
    for (const Layer& layer : layers_) raise(layer);

    seen_.clear();
    for (IGUIElement* child : root.getChildren())
        if (child->isVisible()) seen_.push_back(hold(child));
}

void ModalLayers::addScreens(IGUIElement& parent) {
    for (IGUIElement* child : parent.getChildren()) {
        if (!child->isVisible()) continue;
        const bool isNew = child->getType() == gui::EGUIET_MODAL_SCREEN &&
                           std::ranges::none_of(
                               layers_, [child](const Layer& layer) { return layer.screen.get() == child; });
        if (isNew) layers_.push_back({++lastNumber_, hold(child), {}});
        addScreens(*child);
    }
}

void ModalLayers::raise(const Layer& layer) {
    if (layer.screen) return bringToFrontRecursive(layer.screen.get());
    IGUIElement& root = *gui_.getRootGUIElement();
    std::vector<IGUIElement*> behind;
    bool hasPassedOther = false, isMixed = false;
    for (IGUIElement* child : root.getChildren()) {
        if (isBehind(layer, child)) {
            behind.push_back(child);
            isMixed = isMixed || hasPassedOther;
        } else {
            hasPassedOther = hasPassedOther || child->isVisible();
        }
    }
    // What is drawn just now stays in its place: a click may come from there.
    if (isMixed)
        std::for_each(behind.rbegin(), behind.rend(), [&](IGUIElement* each) { root.sendToBack(each); });
}

bool ModalLayers::isBehind(const Layer& dialog, const IGUIElement* element) const {
    return std::ranges::any_of(dialog.behind, [element](const auto& each) { return each.get() == element; });
}

void ModalLayers::beginDialog() {
    std::erase_if(seen_, [](const auto& element) { return !element->isVisible(); });
    layers_.push_back({++lastNumber_, nullptr, std::exchange(seen_, {})});
}

void ModalLayers::endDialog() {
    const auto last =
        std::find_if(layers_.rbegin(), layers_.rend(), [](const Layer& layer) { return !layer.screen; });
    layers_.erase(std::prev(last.base()));
}

bool ModalLayers::canReach(const IGUIElement& element) const {
    if (layers_.empty()) return true;
    const Layer& top = layers_.back();
    if (top.screen) return findGUIElement(top.screen.get(), &element);
    return !isBehind(top, findWindow(&element));
}

static bool holdsModalScreen(const IGUIElement& element) {
    if (!element.isVisible()) return false;
    if (element.getType() == gui::EGUIET_MODAL_SCREEN) return true;
    for (const IGUIElement* child : element.getChildren())
        if (holdsModalScreen(*child)) return true;
    return false;
}

bool isUnderModalScreen(const IGUIElement& element) {
    const IGUIElement *root = &element, *window = findWindow(&element);
    while (root->getParent()) root = root->getParent();
    const auto& children = root->getChildren();
    for (auto child = children.getLast(); child != children.end() && *child != window; --child)
        if (holdsModalScreen(**child)) return true;
    return false;
}
