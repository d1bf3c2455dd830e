/*
 * Builds a disc of rings around a hole and drapes it over the ground. Creating lays out the flat
 * rings and their triangles once; each fill keeps those and sets heights, texture coordinates and
 * normals, so a buffer must have been created before it is filled.
 */
#include "terrain/meshes/wideMesh.h"

#include <algorithm>
#include <cmath>

#include "foundation/geo/geodesy.h"
#include "terrain/HeightSampler.h"
#include "terrain/meshes/TextureGrid.h"

using namespace irr;

namespace {

constexpr int ringCount = 142;
constexpr int ringVertices = 230;
// 230 of these steps make a full circle. Growth minus 1 is nearly the same number, so a cell is as
// deep as it is wide: about 137 m both ways at the innermost ring.
constexpr double stepRadians = 0.027318196991304347;
constexpr double innerRadius = 5000;
constexpr double growth = 1.0273147992630516;

double getRadius(int ring) { return innerRadius * std::pow(growth, ring); }

/// Of the box around a square cell that is turned by the angle.
double getBoxSide(double cellSide, double angle) {
    return cellSide * (std::abs(std::sin(angle)) + std::abs(std::cos(angle)));
}

}  // namespace

void createWideTerrainMesh(scene::SMeshBuffer& buffer) {
    buffer.Vertices.reallocate(ringCount * ringVertices);
    for (int ring = 0; ring < ringCount; ++ring) {
        const double radius = getRadius(ring);
        for (int i = 0; i < ringVertices; ++i)
            buffer.Vertices.push_back({f32(radius * std::sin(i * stepRadians)), 0,
                                       f32(radius * std::cos(i * stepRadians)), 0, 1, 0, 0xFFFFFFFF, 0, 0});
    }

    buffer.Indices.reallocate(6 * (ringCount - 1) * ringVertices);
    for (int ring = ringCount - 2; ring >= 0; --ring) {
        const int inner = ring * ringVertices, outer = inner + ringVertices;
        for (int i = 0; i < ringVertices; ++i) {
            const int next = (i + 1) % ringVertices;
            // The highest index is 142 * 230 - 1 = 32659, which fits into 16 bits.
            for (const int index :
                 {outer + i, outer + next, inner + next, outer + i, inner + next, inner + i})
                buffer.Indices.push_back(u16(index));
        }
    }
}

void fillWideTerrainMesh(scene::SMeshBuffer& buffer, const ChartPosition& center, HeightSampler& sampler,
                         const TextureGrid& grid, const scene::IMeshManipulator& manipulator) {
    for (int ring = 0; ring < ringCount; ++ring) {
        const double spacing = getRadius(ring) * (growth - 1);
        for (int i = 0; i < ringVertices; ++i) {
            const double side = getBoxSide(spacing, i * stepRadians);
            video::S3DVertex& vertex = buffer.Vertices[ring * ringVertices + i];
            const ChartPosition position = Vector3df2ChartPosition(center, vertex.Pos);
            vertex.Pos.Y = sampler.take(position, {side, side}, spacing);
            vertex.TCoords = grid.getTextureCoordinates(position);
        }
    }
    // Done before the skirt is lowered, as its steep drop would otherwise tilt the normals of the
    // inner rings.
    manipulator.recalculateNormals(&buffer, true, true);

    // With ground from 100 to 900 m the skirt hangs at -700 m.
    const float skirt = sampler.getLowest() - (sampler.getHighest() - sampler.getLowest());
    for (int i = 0; i < ringVertices; ++i) buffer.Vertices[i].Pos.Y = skirt;
}
