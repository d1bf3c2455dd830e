#pragma once

#include <functional>
#include <map>
#include <string>

#include "foundation/Counted.h"

/// An element that a gui layout made, and what the layout says about it beyond Irrlicht.
class ExtendedGUIElement {
public:
    /// The elements of a layout by their ids.
    using Elements = std::map<std::string, ExtendedGUIElement*, std::less<>>;

    /// Check boxes refer to elements by the number of their visibility domain.
    ExtendedGUIElement(irr::gui::IGUIElement* element, int visibilityDomain, const std::string& defaultValue);
    /// Takes the element out of its window, if that still exists.
    virtual ~ExtendedGUIElement();

    virtual void setDefaults() {}
    /// All elements of the layout exist now.
    virtual void OnFinish(const Elements& /*elements*/) {}
    virtual void OnEvent(const irr::SEvent::SGUIEvent& /*event*/) {}

    static constexpr int SwitchOff = 666;
    virtual void sendIntMessage(ExtendedGUIElement* /*sender*/, int /*message*/) {}

    irr::gui::IGUIElement* getElement() const { return element_.get(); }
    int getVisibilityDomain() const { return visibilityDomain_; }

protected:
    const std::string defaultValue_;

private:
    const Counted<irr::gui::IGUIElement> element_;
    const int visibilityDomain_;
};
