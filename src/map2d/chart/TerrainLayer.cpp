#include "map2d/chart/TerrainLayer.h"

#include <cmath>
#include <cstdint>
#include <utility>

#include "graphics/drawing/Drawer2D.h"
#include "graphics/engine.h"
#include "graphics/materials/MaterialManager.h"
#include "map2d/Map2D.h"
#include "map2d/chart/NoMipMapsScope.h"
#include "map2d/chart/RasterScope.h"
#include "map2d/mapSecs.h"
#include "panels/PanelManager.h"
#include "procedures/ownAircraft.h"
#include "shell/Context.h"
#include "terrain/TerrainManager.h"

using namespace irr;

constexpr double lightRadiansPerSec = 0.1570796327;  // once round in 40 s

static video::ITexture* loadGradient(const MapScene& scene) {
    const NoMipMapsScope noMipMaps(scene.driver);
    return scene.getPicture("terrainGradient");
}

TerrainLayer::TerrainLayer(const MapScene& scene)
    : scene_(scene), gradient_(loadGradient(scene)), white_(scene.getPicture("white")) {}

TerrainLayer::~TerrainLayer() {
    engine::removeTexture(scene_.driver, texture_);
    if (TerrainManager* terrain = scene_.context.terrainManager)
        terrain->deleteTerrainImageRequestsFromCaller(&scene_.map);
}

void TerrainLayer::requestTerrainImage() {
    TerrainManager* const terrain = scene_.context.terrainManager;
    if (!terrain) return;
    if (!image_) {
        const int detail = scene_.context.panelManager->getTerrainDetailLevel();
        const u32 side = detail == 2 ? 1024 : detail == 1 ? 512 : 256;
        image_.reset(scene_.driver.createImage(video::ECF_A8R8G8B8, {side, side}));
    }
    const GeoBox box = scene_.view.getVisibleBounds();
    awaited_ = box;
    terrain->requestTerrainImage(&scene_.map, box.getNorthWest(), box.getSouthEast(), image_.get());
}

void TerrainLayer::keepViewCovered() {
    const MapView& view = scene_.view;
    if (!scene_.options.terrainEnable || scene_.isFingerOn(MapFinger::Map)) return;
    if (result_ && view.doesCoverScreen(result_->northWest, result_->southEast)) return;
    if (awaited_ && view.doesCoverScreen(awaited_->getNorthWest(), awaited_->getSouthEast())) return;
    requestTerrainImage();
}

void TerrainLayer::OnTerrainImageResult(const Result& result, video::IImage* image) {
    engine::removeTexture(scene_.driver, std::exchange(texture_, nullptr));
    result_ = result;
    awaited_.reset();
    if (result.undefined) return;
    const NoMipMapsScope noMipMaps(scene_.driver);
    const std::string name = std::to_string(reinterpret_cast<std::uintptr_t>(image));
    texture_ = scene_.driver.addTexture(name.c_str(), image);
}

void TerrainLayer::setUpShader(OGLTerrain2DCB& shader) const {
    const MapStyle& style = scene_.getStyle();
    shader.setAmbientLight(style.ambient, style.ambientUnderWarnings);
    shader.setWaterColor(style.water);
    shader.setMinColor(style.minimum);
    shader.setHeightLimits(result_->lowest, result_->average, result_->highest,
                           static_cast<float>(scene_.getAltitude()));
    // On the ground all terrain would be red, and once the aircraft is lost, nobody knows which.
    const SensorManager& sensors = *scene_.context.sensorManager;
    const bool isOnGround =
        isTaxiing(findOwnGroundSpeed(sensors), findHeightAboveGround(sensors, scene_.context.terrainManager));
    shader.setWarningColorsEnabled(scene_.isAircraftKnown() && !isOnGround);
    const double angle = mapSecs() * lightRadiansPerSec;
    shader.setLightDirection({static_cast<float>(std::cos(angle)), -1, static_cast<float>(std::sin(angle))});
}

void TerrainLayer::render(bool overRaster) const {
    if (!texture_ || !scene_.options.terrainEnable) return;
    const MaterialManager& materials = *scene_.context.materialManager;
    OGLTerrain2DCB& shader = overRaster ? *materials.terrain2DForRasterChart : *materials.terrain2D;
    shader.setAlpha(overRaster ? 0.5f : 1, overRaster ? 0.85f : 1);
    setUpShader(shader);

    const RasterScope raster(scene_, false);
    scene_.drawer.setMaterialType(
        materials.getMaterialType(overRaster ? "Terrain2DForRasterChart" : "Terrain2D"));
    scene_.drawer.setSecondTexture(overRaster ? white_ : gradient_);
    const float halfTexel = 0.5f / static_cast<float>(texture_->getOriginalSize().Width);
    raster.draw(texture_,
                scene_.view.getProjection().project(GeoBox::between(result_->northWest, result_->southEast)),
                {halfTexel, halfTexel, 1 - halfTexel, 1 - halfTexel});
}
