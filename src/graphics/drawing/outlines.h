#pragma once

#include "foundation/irrlicht.h"

/// Prepares an outline for a band of `width`: drops points that lie too close together and gives corners
/// sharper than 90 degrees a point on either leg, so that only the tip of the band bends.
void preprocessPoly(const irr::core::array<irr::core::vector2df>& input,
                    irr::core::array<irr::core::vector2df>& output, float width, float alignment,
                    bool closed);

/// Removes points that coincide with a neighbour and tips of spikes, where the outline turns back on itself.
/// Straight runs stay. `tolerance` is an area in square pixels.
void optimizePolygon(irr::core::array<irr::core::vector2df>& points, float tolerance, bool closed);

/// How a band lies along its outline and carries its texture.
struct BandShape {
    float width;
    float alignment;  // part of the width on the left
    float uScale;     // texture repeats per pixel
    bool closed;
    bool sharedVertices;
};

/// Builds the band along a prepared outline. Leaves the buffer empty when it has no length or too many
/// vertices.
void buildBand(irr::scene::SMeshBuffer& buffer, const irr::core::array<irr::core::vector2df>& outline,
               const BandShape& shape, irr::video::SColor colour);
