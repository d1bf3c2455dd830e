#pragma once

#include "foundation/geo/ChartPosition.h"
#include "foundation/irrlicht.h"

class HeightSampler;
class TextureGrid;

// The near mesh: a square of `sampleAmount` rows from the north, each of as many vertices from the west.
// They are drawn together towards the centre.

/// Gives an empty buffer its vertices and triangles.
void createNearTerrainMesh(irr::scene::SMeshBuffer& buffer, int sampleAmount);

/// Sets positions, normals and texture coordinates.
void fillNearTerrainMesh(irr::scene::SMeshBuffer& buffer, int sampleAmount, const ChartPosition& center,
                         HeightSampler& sampler, const TextureGrid& grid);
