#pragma once

#include "graphics/skin/IExtendableSkin.h"

/// The name of all looks of toolkit elements.
inline const std::string aggregatableSkinExtensionName = "AggregatableSkin";

/// The look of a toolkit element that is active or pressed.
class IAggregatableSkinExtension : public ISkinExtension {
public:
    IAggregatableSkinExtension(IExtendableSkin& skin, bool highlight, bool pressedHighlight)
        : skin_(skin), highlight_(highlight), pressedHighlight_(pressedHighlight) {}

    const std::string& getName() const override { return aggregatableSkinExtensionName; }

    virtual void drawHighlight(irr::gui::IGUIElement* element, const irr::core::recti& rectangle,
                               const irr::core::recti* clip);
    virtual void drawPressedHighlight(irr::gui::IGUIElement* element, const irr::core::recti& rectangle,
                                      const irr::core::recti* clip);

protected:
    IExtendableSkin& skin_;

private:
    const bool highlight_;
    const bool pressedHighlight_;
};
