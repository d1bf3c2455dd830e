#pragma once

#include <array>
#include <map>
#include <span>
#include <vector>

#include "charts/areas/IArea.h"
#include "foundation/geo/OSMTileIndex.h"
#include "map2d/MapScene.h"

class IChart;
class RasterScope;

/// The pictures under everything else: map tiles, and raster charts over them.
class BackgroundLayer {
public:
    explicit BackgroundLayer(const MapScene& scene);

    /// True when it has drawn any.
    bool render();
    /// Whether what lies beneath could be seen somewhere in the last frame.
    bool hasGaps() const { return hasGaps_; }

private:
    void drawTile(irr::video::ITexture* picture, const OSMTileIndex& tile, const RasterScope& raster);
    // True when they leave gaps.
    bool drawTileBackgrounds(IChart& chart, const GeoBox& visible, const RasterScope& raster);
    bool drawAreaBackgrounds(IChart& chart, int index, const GeoBox& visible, int depth,
                             const RasterScope& raster);
    bool showsRasterCharts() const;
    std::span<const IArea::BgType> getRasterChartTypes() const;
    /// Whether there is one, loaded or not.
    bool hasRasterChart(const IChart& chart, int area) const;
    irr::video::ITexture* findRasterChart(IChart& chart, int area) const;
    bool isOpaque(irr::video::ITexture& picture);

    const MapScene& scene_;
    const std::array<irr::video::ITexture*, 4> plainTiles_;  // by OSMTileIndex::Content
    std::vector<OSMTileIndex> tiles_;                        // kept for its storage
    std::map<irr::io::path, bool> isOpaque_;                 // by the name of a raster chart's picture
    bool rasterDrawn_ = false;
    bool hasGaps_ = true;
};
