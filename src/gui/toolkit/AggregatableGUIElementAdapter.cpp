#include "gui/toolkit/AggregatableGUIElementAdapter.h"

#include "graphics/skin/looks.h"
#include "gui/comboBox.h"
#include "gui/toolkit/StaticText.h"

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

static AggregatableGUIElementAdapter* adapt(IGUIEnvironment* environment, IGUIElement* element, float space) {
    return new AggregatableGUIElementAdapter(environment, element, {.space = space, .id = looks::Element});
}

AggregatableGUIElementAdapter* addAggregatableStaticText(IGUIEnvironment* environment, const wchar_t* text,
                                                         EGUI_ALIGNMENT horizontal, EGUI_ALIGNMENT vertical,
                                                         float space) {
    IGUIStaticText* element = addText(*environment, text, {});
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
