#pragma once

#include "graphics/skin/AggregateSkinExtension.h"

/// A thin frame around a strip of toolkit elements.
class RectangularAggregation : public AggregateSkinExtension {
public:
    explicit RectangularAggregation(IExtendableSkin& skin) : AggregateSkinExtension(skin, {}) {}

    void drawSunkenPane(irr::gui::IGUIElement* element, const irr::core::recti& rectangle,
                        const irr::core::recti* clip) override;
};
