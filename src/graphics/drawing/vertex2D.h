#pragma once

#include "foundation/irrlicht.h"

/// As many as the 16 bits of an index can tell apart.
inline constexpr irr::u32 MaxVertices2D = 65536;

/// A vertex as Camera2DParameterCalculator wants it: pixels, and z = 1.
inline irr::video::S3DVertex vertex2D(const irr::core::vector2df& position, irr::video::SColor colour,
                                      const irr::core::vector2df& texture) {
    return {{position.X, position.Y, 1}, {0, 0, -1}, colour, texture};
}
