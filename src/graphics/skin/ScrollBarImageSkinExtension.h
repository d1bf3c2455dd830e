#pragma once

#include "graphics/skin/ScrollBarSkinExtension.h"

/// A scroll bar of two boxes with rounded corners.
class ScrollBarImageSkinExtension : public ScrollBarSkinExtension {
public:
    struct Boxes {
        irr::video::ITexture* thumb = nullptr;  // without one of the two, the bar is drawn in plain colours
        irr::video::ITexture* track = nullptr;
        float cornerFraction = 0;  // the part of a texture's side that is a corner
        float cornerSize = 0;      // pixels
        float thumbWidening = 0;   // by which part of its width the thumb sticks out on each side
    };

    ScrollBarImageSkinExtension(IExtendableSkin& skin, const Look& look, const Boxes& boxes)
        : ScrollBarSkinExtension(skin, look), boxes_(boxes) {}

    void drawScrollbar(irr::gui::IGUIElement* element, const irr::core::recti& thumb,
                       const irr::core::recti& bar, const irr::core::recti* clip) override;

private:
    void drawBox(const irr::core::recti& box, irr::video::ITexture* texture, irr::video::SColor color,
                 const irr::core::recti* clip);

    const Boxes boxes_;
};
