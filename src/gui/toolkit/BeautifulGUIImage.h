#pragma once

#include <array>

#include "gui/toolkit/IAggregatableGUIElement.h"

class Drawer2D;

/// A picture, whose width and height also give the element its aspect ratio. The texture stays the driver's.
class BeautifulGUIImage : public IAggregatableGUIElement {
public:
    /// Without a texture nothing is drawn, not even the element's children.
    BeautifulGUIImage(irr::gui::IGUIEnvironment* environment, Drawer2D& drawer, irr::video::ITexture* texture,
                      const ElementOptions& options, irr::video::SColor color = 0xFFFFFFFF);

    /// Has the parent lay out again, since the aspect ratio changes.
    void setTexture(irr::video::ITexture* texture);

    /// Multiplied with the picture.
    void setColor(irr::video::SColor color) { colors_.fill(color); }
    /// Of one corner: upper left, upper right, lower left, lower right.
    void setColor(unsigned corner, irr::video::SColor color) { colors_.at(corner) = color; }

    void draw() override;

protected:
    void drawContent() override;

    /// Draws the picture into a place of the current viewport.
    virtual void drawPicture(Drawer2D& drawer, irr::video::ITexture* texture, const irr::core::recti& place);

private:
    Drawer2D& drawer_;
    irr::video::ITexture* texture_ = nullptr;
    std::array<irr::video::SColor, 4> colors_;
};
