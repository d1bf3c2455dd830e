#include "terrain/meshes/nearMesh.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <vector>

#include "foundation/geo/geodesy.h"
#include "terrain/HeightSampler.h"
#include "terrain/meshes/TerrainMesh.h"
#include "terrain/meshes/TextureGrid.h"

using namespace irr;
using Vector = core::vector3d<double>;

namespace {

/// The vertices thin out by the factor e over 2 sigma, where 1 is the way from the centre to an edge.
constexpr double sigma = 0.4;
const double thinning = 1 - std::exp(-1 / (2 * sigma));

struct TemporaryTriangle {
    std::array<u16, 3> indices;
    float distance;  // from the centre
};

/// On an even grid from -1 to 1.
Vector getEvenPlace(int row, int column, int sampleAmount) {
    return {2.0 * column / (sampleAmount - 1) - 1, 0, 1 - 2.0 * row / (sampleAmount - 1)};
}

/// The corners, outside of the unit circle, keep their places.
Vector warp(const Vector& place) {
    constexpr double margin = 0.0001;
    const double radius = place.getLength();
    const double weight = 1 - thinning * radius;
    if (weight <= margin) return place;
    const double warped = -2 * sigma * std::log(weight);
    return margin < warped && warped < 1 - margin ? place * (warped / radius) : place;
}

/// Vertices per km² at that distance from the centre.
double calcDensity(double radius, int sampleAmount) {
    const double half = sampleAmount / 2.0;
    return half * half * std::exp(-radius / (2 * sigma)) / (200 * sigma * thinning);
}

/// The mean of the up to four triangles between a vertex and its neighbours.
core::vector3df calcNormal(const scene::SMeshBuffer& buffer, int row, int column, int sampleAmount) {
    const auto getPosition = [&](int r, int c) { return buffer.Vertices[r * sampleAmount + c].Pos; };
    const auto getWayTo = [&](int r, int c) {
        const bool inside = r >= 0 && r < sampleAmount && c >= 0 && c < sampleAmount;
        return inside ? getPosition(r, c) - getPosition(row, column) : core::vector3df();
    };
    const std::array ways{getWayTo(row - 1, column), getWayTo(row, column - 1), getWayTo(row + 1, column),
                          getWayTo(row, column + 1)};
    core::vector3df sum;
    for (std::size_t i = 0; i < ways.size(); ++i)
        sum += ways[(i + 1) % ways.size()].crossProduct(ways[i]).normalize();
    return sum.normalize();
}

}  // namespace

void createNearTerrainMesh(scene::SMeshBuffer& buffer, int sampleAmount) {
    const int cells = sampleAmount - 1;
    buffer.Vertices.reallocate(sampleAmount * sampleAmount);
    for (int row = 0; row < sampleAmount; ++row) {
        for (int column = 0; column < sampleAmount; ++column) {
            const Vector place = getEvenPlace(row, column, sampleAmount);
            buffer.Vertices.push_back(
                {f32(place.X), 0, f32(place.Z), 0, 1, 0, 0xFFFFFFFF, f32(column) / cells, f32(row) / cells});
        }
    }

    std::vector<TemporaryTriangle> triangles;
    triangles.reserve(2 * cells * cells);
    const auto addTriangle = [&](int a, int b, int c) {
        const core::vector3df sum = buffer.Vertices[a].Pos + buffer.Vertices[b].Pos + buffer.Vertices[c].Pos;
        triangles.push_back({{u16(a), u16(b), u16(c)}, sum.getLength() / 3});
    };
    for (int row = 0; row < cells; ++row) {
        for (int column = 0; column < cells; ++column) {
            const int top = row * sampleAmount + column, bottom = top + sampleAmount;
            addTriangle(top, top + 1, bottom);
            addTriangle(top + 1, bottom + 1, bottom);
        }
    }
    std::ranges::sort(triangles, [](const auto& a, const auto& b) { return a.distance > b.distance; });
    buffer.Indices.reallocate(6 * cells * cells);
    for (const TemporaryTriangle& triangle : triangles)
        for (const u16 index : triangle.indices) buffer.Indices.push_back(index);
}

void fillNearTerrainMesh(scene::SMeshBuffer& buffer, int sampleAmount, const ChartPosition& center,
                         HeightSampler& sampler, const TextureGrid& grid) {
    const int count = sampleAmount * sampleAmount;
    for (int i = 0; i < count; ++i) {
        const Vector place = warp(getEvenPlace(i / sampleAmount, i % sampleAmount, sampleAmount));
        const Vector metres = place * nearTerrainRange;
        const ChartPosition position = Vector3df642ChartPosition(center, metres);
        const float height = sampler.take(position, calcDensity(place.getLength(), sampleAmount));
        buffer.Vertices[i].Pos = {f32(metres.X), height, f32(metres.Z)};
        buffer.Vertices[i].TCoords = grid.getTextureCoordinates(position);
    }
    for (int i = 0; i < count; ++i)
        buffer.Vertices[i].Normal = calcNormal(buffer, i / sampleAmount, i % sampleAmount, sampleAmount);
}
