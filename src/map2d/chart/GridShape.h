#pragma once

#include "foundation/irrlicht.h"

/// Square tiles that cover a panel with room to pan and to turn.
struct GridShape {
    /// The side goes by the screen alone, so that all maps can share their tiles.
    static GridShape choose(irr::core::dimension2di screen, irr::core::dimension2di panel,
                            irr::core::dimension2du largestTexture);

    int rttSize = 0;  // pixels, a power of two
    int columns = 0;
    int rows = 0;

    bool operator==(const GridShape&) const = default;
};
