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

/// The cell of a vertex reaches half way to its neighbours; this is the box around it. Below the aircraft it
/// shrinks to nothing: there the ground must lie as it is, or the eye would sink into it on an airfield.
GroundExtent getCell(const scene::SMeshBuffer& buffer, int row, int column, int sampleAmount) {
    constexpr float groundBelow = 500, fullCells = 1000;  // metres from the centre
    const core::vector3df place = buffer.Vertices[row * sampleAmount + column].Pos;
    const float share =
        std::clamp((std::hypot(place.X, place.Z) - groundBelow) / (fullCells - groundBelow), 0.f, 1.f);
    GroundExtent cell;
    for (int r = std::max(row - 1, 0); r <= std::min(row + 1, sampleAmount - 1); ++r) {
        for (int c = std::max(column - 1, 0); c <= std::min(column + 1, sampleAmount - 1); ++c) {
            const core::vector3df way = buffer.Vertices[r * sampleAmount + c].Pos - place;
            cell.east = std::max<double>(cell.east, share * std::abs(way.X));
            cell.north = std::max<double>(cell.north, share * std::abs(way.Z));
        }
    }
    return cell;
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
        buffer.Vertices[i].Pos = {f32(place.X * nearTerrainRange), 0, f32(place.Z * nearTerrainRange)};
    }
    for (int i = 0; i < count; ++i) {
        video::S3DVertex& vertex = buffer.Vertices[i];
        const ChartPosition position = Vector3df2ChartPosition(center, vertex.Pos);
        vertex.Pos.Y =
            sampler.take(position, getCell(buffer, i / sampleAmount, i % sampleAmount, sampleAmount), 0);
        vertex.TCoords = grid.getTextureCoordinates(position);
    }
    for (int i = 0; i < count; ++i)
        buffer.Vertices[i].Normal = calcNormal(buffer, i / sampleAmount, i % sampleAmount, sampleAmount);
}
