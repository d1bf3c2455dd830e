#pragma once

#include <vector>

#include "gui/ExtendedGUIElement.h"

/// A check box of a layout. It shows and enables other elements while it is ticked, and can be one of a group
/// of radio buttons.
class ExtendedCheckBox : public ExtendedGUIElement {
public:
    /// The elements of the domain `hidesDomain` are visible, those of `switchesDomain` enabled, exactly while
    /// the box is ticked; -1 names none. Ticking it unticks its counterparts, and with any of them a tap
    /// can't untick it.
    ExtendedCheckBox(irr::gui::IGUICheckBox* box, int visibilityDomain, const std::string& defaultValue,
                     int hidesDomain, int switchesDomain,
                     const std::vector<std::string>& exclusiveCounterParts);

    void setDefaults() override;
    void OnFinish(const Elements& elements) override;
    void OnEvent(const irr::SEvent::SGUIEvent& event) override;
    void sendIntMessage(ExtendedGUIElement* sender, int message) override;

private:
    void applyToDependents();

    irr::gui::IGUICheckBox& box_;
    const int hidesDomain_;
    const int switchesDomain_;
    const std::vector<std::string> exclusiveCounterParts_;

    // Known from OnFinish() on; the layout owns them.
    std::vector<ExtendedGUIElement*> shownDependents_;
    std::vector<ExtendedGUIElement*> enabledDependents_;
    std::vector<ExtendedCheckBox*> exclusivePartners_;
};
