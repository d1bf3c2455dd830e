#include "gui/ExtendedGUIElement.h"

ExtendedGUIElement::ExtendedGUIElement(irr::gui::IGUIElement* element, int visibilityDomain,
                                       const std::string& defaultValue)
    : defaultValue_(defaultValue), element_(element), visibilityDomain_(visibilityDomain) {
    element->grab();
}

ExtendedGUIElement::~ExtendedGUIElement() { element_->remove(); }
