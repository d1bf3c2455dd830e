#pragma once

#include <optional>

#include "terrain/meshes/TerrainMesh.h"
#include "terrain/meshes/TextureGrid.h"

class ITerrainNode;

/// Lays the near and the wide mesh over the ground around the aircraft, whenever that has moved far enough.
/// Both are made once and then refilled, and draw from their rim inwards. Needs no video driver.
class TerrainMeshBuilder {
public:
    /// The near mesh gets `sampleAmount` vertices along each side.
    TerrainMeshBuilder(ITerrainNode& terrain, const irr::scene::IMeshManipulator& manipulator,
                       int sampleAmount)
        : terrain_(terrain), manipulator_(manipulator), sampleAmount_(sampleAmount) {}

    void setGridSize(double metres) { grid_.setGridSize(metres); }

    // False, with the target untouched, while the mesh built last is still good.

    bool buildNearMesh(TerrainMesh& target, const ChartPosition& aircraft, double altitude);
    bool buildWideMesh(TerrainMesh& target, const ChartPosition& aircraft);

    /// The meshes built last aren't good any more.
    void forgetBuilds();

private:
    ITerrainNode& terrain_;
    const irr::scene::IMeshManipulator& manipulator_;
    const int sampleAmount_;
    TextureGrid grid_;

    // Where the aircraft was at the last builds.
    std::optional<ChartPosition> nearPosition_, widePosition_;
    double nearAltitude_ = 0;
    ChartPosition wideCenter_;
};
