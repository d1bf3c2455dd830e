#pragma once

#include <optional>

#include "graphics/skin/IAggregatableSkinExtension.h"

/// The background of a strip of toolkit elements.
class AggregateSkinExtension : public IAggregatableSkinExtension {
public:
    struct Look {
        bool highlight = false;
        bool sunkenPane = false;
        irr::video::ITexture* texture = nullptr;  // of the sunken pane; without one the skin's own is drawn
        std::optional<irr::video::SColor> background = std::nullopt;
        bool pressedHighlight = false;
    };

    AggregateSkinExtension(IExtendableSkin& skin, const Look& look);

    virtual void drawSunkenPane(irr::gui::IGUIElement* element, const irr::core::recti& rectangle,
                                const irr::core::recti* clip);

private:
    const Look look_;
    const float inset_;  // pixels by which the pane's border reaches out of the element
};
