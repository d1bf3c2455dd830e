#pragma once

#include <optional>

#include "foundation/Counted.h"
#include "map2d/MapScene.h"

class OGLTerrain2DCB;

/// The ground in the colours of its height, shaded, and tinted where the aircraft comes close to it. The
/// terrain's thread makes the image.
class TerrainLayer {
public:
    struct Result {
        ChartPosition northWest, southEast;  // the middles of the first and the last pixel
        bool undefined = true;
        float lowest = 0, average = 0, highest = 0;
    };

    explicit TerrainLayer(const MapScene& scene);
    ~TerrainLayer();
    TerrainLayer(const TerrainLayer&) = delete;
    TerrainLayer& operator=(const TerrainLayer&) = delete;

    void requestTerrainImage();
    /// For when the tiles of the land may be others.
    void renew() {
        if (result_) requestTerrainImage();
    }
    /// Once a frame: asks for another image when the view has left the last.
    void keepViewCovered();
    void OnTerrainImageResult(const Result& result, irr::video::IImage* image);

    /// Over pictures there is only shade and warning.
    void render(bool overRaster) const;

private:
    void setUpShader(OGLTerrain2DCB& shader) const;

    const MapScene& scene_;
    irr::video::ITexture* const gradient_;
    irr::video::ITexture* const white_;
    Counted<irr::video::IImage> image_;        // from the first request on; the thread's until each result
    irr::video::ITexture* texture_ = nullptr;  // of the last result, unless that is undefined
    std::optional<Result> result_;
    std::optional<GeoBox> awaited_;  // asked for since then
};
