#pragma once

#include "foundation/geo/ChartPosition.h"
#include "foundation/irrlicht.h"

class HeightSampler;
class TextureGrid;

// The wide mesh: rings from the innermost on, each clockwise from north. They grow so that all cells are
// about square.

/// Gives an empty buffer its vertices and triangles.
void createWideTerrainMesh(irr::scene::SMeshBuffer& buffer);

/// Sets heights, normals and texture coordinates. The innermost ring hangs below all others, as a skirt that
/// leaves no gap to the near mesh.
void fillWideTerrainMesh(irr::scene::SMeshBuffer& buffer, const ChartPosition& center, HeightSampler& sampler,
                         const TextureGrid& grid, const irr::scene::IMeshManipulator& manipulator);
