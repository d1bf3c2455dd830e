#include "view3d/scene/ViewGround.h"

#include <algorithm>
#include <cmath>

#include "graphics/materials/MaterialManager.h"
#include "map2d/chart/NoMipMapsScope.h"
#include "procedures/ownAircraft.h"
#include "shell/Context.h"
#include "terrain/TerrainManager.h"
#include "view3d/FlightData.h"

using namespace irr;

static video::SMaterial makeTerrainMaterial(const Context& context) {
    video::SMaterial material;
    material.MaterialType = context.materialManager->getMaterialType("Terrain");
    material.Lighting = false;
    material.ColorMaterial = video::ECM_NONE;
    material.FogEnable = true;
    material.setFlag(video::EMF_TRILINEAR_FILTER, true);
    material.setTexture(1, context.getPicture("media/detailmap3.jpg"));

    const NoMipMapsScope noMipMaps(*context.device->getVideoDriver());
    video::SMaterialLayer& ramp = material.TextureLayer[0];
    ramp.Texture = context.getPicture("media/terrainGradient.png");
    ramp.TextureWrapU = ramp.TextureWrapV = video::ETC_CLAMP_TO_EDGE;  // or peaks get the valleys' colour
    return material;
}

ViewGround::ViewGround(const Context& context)
    : context_(context),
      driver_(*context.device->getVideoDriver()),
      nearMaterial_(makeTerrainMaterial(context)),
      wideMaterial_(nearMaterial_) {
    // Its triangles are sorted from far to near, and all that follows covers it.
    wideMaterial_.ZBuffer = video::ECFN_NEVER;
    wideMaterial_.ZWriteEnable = false;
    wideMaterial_.FogEnable = false;

    constexpr auto radius = static_cast<float>(nearTerrainRange);
    driver_.setFog(0xffa46263, video::EFT_FOG_LINEAR, 0.8f * radius, 0.99f * radius, 0.01f, false, false);
}

std::optional<double> ViewGround::getMaxElevation() const {
    const TerrainManager* const terrain = context_.terrainManager;
    if (!terrain || terrain->isWholeMeshUndefined()) return {};
    return terrain->getMaxTerrainElevationInVicinity();
}

void ViewGround::render(const FlightData& flight, double nowSecs) const {
    const TerrainManager* const terrain = context_.terrainManager;
    if (!terrain) return;
    const PlacedMesh near{hold(terrain->getActiveMesh()), terrain->getActiveMeshPosition()};
    const PlacedMesh wide{hold(terrain->getActiveWideMesh()), terrain->getActiveWideMeshPosition()};
    setShader(flight, nowSecs);
    // A mesh without any height is sea, unless the other has none either: then there are no data.
    const bool isNearKnown = !terrain->isWholeMeshUndefined();
    const bool drawsWide = wide && (isNearKnown || !terrain->isWholeWideMeshUndefined());
    if (drawsWide) drawWideMesh(wide, flight.position);
    if (near && (drawsWide || isNearKnown)) near.draw(driver_, flight.position, nearMaterial_);
}

void ViewGround::setShader(const FlightData& flight, double nowSecs) const {
    constexpr double sunRadiansPerSec = 0.1570796327;
    const TerrainManager& terrain = *context_.terrainManager;
    double lowest = terrain.getMinTerrainElevationInVicinity();
    double highest = terrain.getMaxTerrainElevationInVicinity();
    if (terrain.getActiveWideMesh()) {
        lowest = std::min(lowest, terrain.getMinWideTerrainElevation());
        highest = std::max(highest, terrain.getMaxWideTerrainElevation());
    }
    OGLES2TerrainCB& shader = *context_.materialManager->terrain;
    const double sun = nowSecs * sunRadiansPerSec;
    shader.setLightDirection({f32(std::cos(sun)), -1, f32(std::sin(sun))});
    shader.setHeightLimits(f32(lowest), f32(terrain.getAverageTerrainElevationInVicinity()), f32(highest),
                           f32(flight.altitude));
    shader.setWarningColorsEnabled(
        !isTaxiing(flight.groundSpeed, findHeightAboveGround(*context_.sensorManager, &terrain)));
}

/// At a tenth of its distance it is seen in the same place, and lies before the camera's far plane.
void ViewGround::drawWideMesh(const PlacedMesh& wide, ChartPosition aircraft) const {
    const core::matrix4 view = driver_.getTransform(video::ETS_VIEW);
    driver_.setTransform(video::ETS_VIEW, core::matrix4().setScale(0.1f) * view);
    wide.draw(driver_, aircraft, wideMaterial_);
    driver_.setTransform(video::ETS_VIEW, view);
}
