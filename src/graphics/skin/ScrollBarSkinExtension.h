#pragma once

#include "graphics/skin/IAggregatableSkinExtension.h"

/// A scroll bar in two plain colours.
class ScrollBarSkinExtension : public IAggregatableSkinExtension {
public:
    struct Look {
        irr::video::SColor thumbColor;
        irr::video::SColor trackColor;
        float thumbScreenFactor = 0;  // longest thumb, as a part of the screen root
        float thumbBarFactor = 0;     // and as a part of the bar
    };

    ScrollBarSkinExtension(IExtendableSkin& skin, const Look& look)
        : IAggregatableSkinExtension(skin, false, false), look(look) {}

    virtual void drawScrollbar(irr::gui::IGUIElement* element, const irr::core::recti& thumb,
                               const irr::core::recti& bar, const irr::core::recti* clip);

    const Look look;
};
