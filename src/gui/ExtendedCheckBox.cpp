#include "gui/ExtendedCheckBox.h"

#include "foundation/text/strings.h"

using namespace irr;

ExtendedCheckBox::ExtendedCheckBox(gui::IGUICheckBox* box, int visibilityDomain,
                                   const std::string& defaultValue, int hidesDomain, int switchesDomain,
                                   const std::vector<std::string>& exclusiveCounterParts)
    : ExtendedGUIElement(box, visibilityDomain, defaultValue),
      box_(*box),
      hidesDomain_(hidesDomain),
      switchesDomain_(switchesDomain),
      exclusiveCounterParts_(exclusiveCounterParts) {}

void ExtendedCheckBox::setDefaults() { box_.setChecked(convertStringTo<int>(defaultValue_) != 0); }

void ExtendedCheckBox::OnFinish(const Elements& elements) {
    for (const std::string& id : exclusiveCounterParts_) {
        const auto found = elements.find(id);
        if (found == elements.end()) continue;
        if (auto* partner = dynamic_cast<ExtendedCheckBox*>(found->second))
            exclusivePartners_.push_back(partner);
    }
    for (const auto& [id, element] : elements) {
        if (element->getVisibilityDomain() == hidesDomain_) shownDependents_.push_back(element);
        if (element->getVisibilityDomain() == switchesDomain_) enabledDependents_.push_back(element);
    }

    if (box_.isChecked())
        for (ExtendedCheckBox* partner : exclusivePartners_) partner->box_.setChecked(false);
    applyToDependents();
}

void ExtendedCheckBox::OnEvent(const SEvent::SGUIEvent& event) {
    if (event.Caller != &box_ || event.EventType != gui::EGET_CHECKBOX_CHANGED) return;
    if (!exclusivePartners_.empty()) box_.setChecked(true);
    applyToDependents();
    for (ExtendedCheckBox* partner : exclusivePartners_) partner->sendIntMessage(this, SwitchOff);
}

void ExtendedCheckBox::sendIntMessage(ExtendedGUIElement*, int message) {
    if (message != SwitchOff) return;
    box_.setChecked(false);
    applyToDependents();
}

void ExtendedCheckBox::applyToDependents() {
    const bool ticked = box_.isChecked();
    for (ExtendedGUIElement* dependent : shownDependents_) dependent->getElement()->setVisible(ticked);
    for (ExtendedGUIElement* dependent : enabledDependents_) dependent->getElement()->setEnabled(ticked);
}
