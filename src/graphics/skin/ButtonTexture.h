#pragma once

#include <string>

#include "foundation/irrlicht.h"

class Drawer2D;

/// A picture of a box with corners, drawn in any size and colour.
class ButtonTexture {
public:
    /// The corners take `boxCorner` of the picture's sides. On the screen they take as much of the box's
    /// smaller side, but no more than `screenCorner` of the screen's.
    ButtonTexture(irr::video::IVideoDriver& driver, Drawer2D& drawer, const std::string& path,
                  float boxCorner, float screenCorner);

    /// With `noInset` the rectangle is the inside of the box, and the border lies around it.
    void drawButton(const irr::core::recti& rectangle, const irr::core::recti* clip = nullptr,
                    irr::video::SColor color = {255, 255, 255, 255}, bool noInset = false) const;

    /// Side of the corners of a box, in pixels.
    int getCornerSize(const irr::core::recti& rectangle) const;

private:
    irr::video::IVideoDriver& driver_;
    Drawer2D& drawer_;
    irr::video::ITexture* const texture_;  // null when the file is missing: then nothing is drawn
    const float boxCorner_;
    const float screenCorner_;
};
