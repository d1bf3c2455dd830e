#pragma once

#include <map>
#include <memory>
#include <string>
#include <vector>

#include "gui/ExtendedGUIElement.h"
#include "gui/IGUIDefinition.h"

class IniFile;

/// The elements of a dialog, made from a gui layout (media/GUI/*.gui): `EleCount` sections "E0", "E1", ...
/// that tell each element's kind, id, place as fractions of an area, texts and relations. They leave their
/// window together with this object, which may outlive the window.
class GUI : public IGUIDefinition {
public:
    /// Keeping the aspect, each element has the shape that it has where the area is as wide as `Ratio` says,
    /// centred in its place.
    GUI(irr::gui::IGUIEnvironment& environment, const IniFile& layout, irr::core::recti area,
        irr::gui::IGUIElement* parent, bool keepAspect);

    irr::gui::IGUIElement* getElement(std::string_view id) const override;
    irr::core::recti getSpecialRectangle(std::string_view id) const override;

    /// Lets check boxes act on the other elements. Call it for every event of the user interface.
    void Update(const irr::SEvent::SGUIEvent& event);

private:
    std::vector<std::unique_ptr<ExtendedGUIElement>> owned_;
    ExtendedGUIElement::Elements elements_;  // without those whose id a later one took over
    std::map<std::string, irr::core::recti, std::less<>> specialRectangles_;
};

/// A bare window for a layout: as large as the layout's `Ratio` of width to height allows, centred in the
/// area.
irr::gui::IGUIWindow* addWindowForRatio(irr::gui::IGUIEnvironment& environment, const IniFile& layout,
                                        irr::core::recti area, bool modal, irr::gui::IGUIElement* parent,
                                        int id);
