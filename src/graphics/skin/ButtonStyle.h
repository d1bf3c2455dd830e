#pragma once

#include <array>
#include <optional>

#include "foundation/irrlicht.h"

/// One look of a button.
struct ButtonStyle {
    enum Style {
        NinePatch,  // a box in the first colour
        Stretched,  // a picture over the whole button, which takes a colour in each corner
    };

    Style style = NinePatch;
    std::array<irr::video::SColor, 4> colors;  // upper left, upper right, lower left, lower right
    irr::video::ITexture* icon = nullptr;
    std::optional<irr::video::SColor> textColor;  // of the caption; without one that of all texts
};
