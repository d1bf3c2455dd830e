#include "terrain/meshes/TerrainMeshBuilder.h"

#include <algorithm>
#include <cmath>

#include "foundation/files/Logger.h"
#include "foundation/geo/geodesy.h"
#include "foundation/math/angles.h"
#include "terrain/HeightSampler.h"
#include "terrain/meshes/nearMesh.h"
#include "terrain/meshes/wideMesh.h"

using namespace irr;

namespace {

// Metres that the aircraft may move before a mesh is built anew.
constexpr double nearTravel = 300;
constexpr double nearClimb = 100;
constexpr double wideTravel = 5000;
// And how far from the wide mesh's centre it may get until the near mesh no longer fills the hole there.
constexpr double wideOffset = 4400;

/// Half the way to the next build ahead of the aircraft, once its direction is known.
ChartPosition findCenter(const std::optional<ChartPosition>& last, const ChartPosition& aircraft,
                         double travel) {
    if (!last) return aircraft;
    const auto lead = ChartPosition2Vector3df64(*last, aircraft).normalize() * (travel / 2);
    const ChartPosition center = Vector3df642ChartPosition(aircraft, lead);
    return {Angle0to360(center.longitude), center.latitude};
}

/// Takes over the statistics, and has the driver upload the vertices again.
void finish(TerrainMesh& target, const HeightSampler& sampler, double range) {
    const auto reach = static_cast<f32>(range);
    const core::aabbox3df box(-reach, sampler.getLowest(), -reach, reach, sampler.getHighest(), reach);
    target.mesh->getMeshBuffer(0)->setBoundingBox(box);
    target.mesh->setBoundingBox(box);
    target.mesh->setDirty(scene::EBT_VERTEX);

    target.undefined = sampler.isUndefined();
    target.minHeight = sampler.getLowest();
    target.averageHeight = sampler.getAverage();
    target.maxHeight = std::max({sampler.getHighest(), sampler.getLowest() + 1, 1.f});
}

/// The mesh's one buffer. A mesh that isn't there yet is made, with an empty one.
scene::SMeshBuffer& getBuffer(TerrainMesh& target) {
    if (!target.mesh) {
        target.mesh.reset(new scene::SMesh);
        target.mesh->addMeshBuffer(Counted<scene::SMeshBuffer>(new scene::SMeshBuffer).get());
        target.mesh->setHardwareMappingHint(scene::EHM_STATIC);
    }
    return static_cast<scene::SMeshBuffer&>(*target.mesh->getMeshBuffer(0));
}

}  // namespace

bool TerrainMeshBuilder::buildNearMesh(TerrainMesh& target, const ChartPosition& aircraft, double altitude) {
    if (nearPosition_ && calcDistance2(*nearPosition_, aircraft) <= nearTravel &&
        std::abs(altitude - nearAltitude_) <= nearClimb)
        return false;
    Logger::logStringConsole("Calculate Terrain Mesh...");
    target.center = findCenter(nearPosition_, aircraft, nearTravel);
    grid_.relocateGridOriginIfRequired(target.center);
    nearPosition_ = aircraft;
    nearAltitude_ = altitude;

    scene::SMeshBuffer& buffer = getBuffer(target);
    if (buffer.Vertices.empty()) createNearTerrainMesh(buffer, sampleAmount_);
    HeightSampler sampler(terrain_);
    fillNearTerrainMesh(buffer, sampleAmount_, target.center, sampler, grid_);
    finish(target, sampler, nearTerrainRange);
    // The safe altitude rests on it, so no summit may hide between the vertices.
    const float summit = terrain_.getHighest(target.center, {2 * nearTerrainRange, 2 * nearTerrainRange}, 0);
    if (!std::isinf(summit)) target.maxHeight = std::max<double>(target.maxHeight, summit);
    return true;
}

bool TerrainMeshBuilder::buildWideMesh(TerrainMesh& target, const ChartPosition& aircraft) {
    if (widePosition_ && calcDistance2(*widePosition_, aircraft) <= wideTravel &&
        calcDistance2(wideCenter_, aircraft) <= wideOffset)
        return false;
    target.center = findCenter(widePosition_, aircraft, wideTravel);
    grid_.relocateGridOriginIfRequired(target.center);
    widePosition_ = aircraft;
    wideCenter_ = target.center;

    scene::SMeshBuffer& buffer = getBuffer(target);
    if (buffer.Vertices.empty()) createWideTerrainMesh(buffer);
    HeightSampler sampler(terrain_);
    fillWideTerrainMesh(buffer, target.center, sampler, grid_, manipulator_);
    finish(target, sampler, wideTerrainRange);
    return true;
}

void TerrainMeshBuilder::forgetBuilds() {
    nearPosition_.reset();
    widePosition_.reset();
}
