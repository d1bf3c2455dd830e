#include "map2d/chart/BackgroundLayer.h"

#include <algorithm>
#include <cmath>

#include "charts/IChartElementRenderer.h"
#include "foundation/math/angles.h"
#include "map2d/chart/RasterScope.h"
#include "map2d/chart/areaWalk.h"
#include "shell/Context.h"

using namespace irr;
using Background = MapOptions::Background;

constexpr double tilePixelsPerScreen = 1280 * 720;
constexpr int finestTileZoom = 11;
constexpr float rasterChartPixels = 512;  // each way

BackgroundLayer::BackgroundLayer(const MapScene& scene)
    : scene_(scene),
      plainTiles_{nullptr, scene.getPicture("osmWater"), scene.getPicture("osmLand"),
                  scene.getPicture("osmIce")} {}

bool BackgroundLayer::render() {
    IChart* const chart = scene_.context.chart;
    hasGaps_ = true;
    if (!chart) return false;
    rasterDrawn_ = false;
    const RasterScope raster(scene_, scene_.setup.transparentChart);
    const GeoBox visible = scene_.view.getVisibleBounds();
    if (scene_.getStyle().tileBackgrounds) hasGaps_ = drawTileBackgrounds(*chart, visible, raster);
    if (!showsRasterCharts()) return rasterDrawn_;
    bool haveChartsGaps = false;
    for (const int area : findAreas(*chart, visible, 0.5))
        haveChartsGaps |= drawAreaBackgrounds(*chart, area, visible, scene_.view.isTrackUp() ? 2 : 1, raster);
    hasGaps_ &= haveChartsGaps;
    return rasterDrawn_;
}

bool BackgroundLayer::drawTileBackgrounds(IChart& chart, const GeoBox& visible, const RasterScope& raster) {
    const double share = scene_.view.getPanelAreaFraction() * (scene_.view.isTrackUp() ? 2 : 1);
    bool haveGaps = false;
    tiles_.clear();
    addBestResolutionTileIndices(tiles_, visible.getNorthWest(), visible.getSouthEast(), share,
                                 tilePixelsPerScreen, finestTileZoom);
    for (const OSMTileIndex& tile : tiles_) {
        const OSMTileIndex::Content content = tile.getContent();
        video::ITexture* const picture = content == OSMTileIndex::Content::IMAGE_NEEDED
                                             ? chart.getTileTexture(tile)
                                             : plainTiles_[static_cast<int>(content)];
        haveGaps |= !picture;
        if (picture) drawTile(picture, tile, raster);
    }
    return haveGaps;
}

static double toMercator(double latitude) { return std::asinh(std::tan(latitude / degreesPerRadian)); }

/// A tile's rows lie closer together towards the pole. Where that shows, it is drawn in strips.
void BackgroundLayer::drawTile(video::ITexture* picture, const OSMTileIndex& tile,
                               const RasterScope& raster) {
    const GeoBox box = GeoBox::between(tile.getNWEdge(), tile.getSEEdge());
    const core::rectf area = scene_.view.getProjection().project(box);
    const double top = toMercator(box.north), bottom = toMercator(box.getSouth());
    const auto rowAt = [&](double part) {
        return static_cast<float>((top - toMercator(box.north - part * box.height)) / (top - bottom));
    };
    const double errorPixels = std::abs(rowAt(0.5) - 0.5) * area.getHeight();  // falls with strips²
    const int strips = std::clamp(static_cast<int>(std::ceil(std::sqrt(2 * errorPixels))), 1, 8);
    for (int i = 0; i < strips; ++i) {
        const float from = static_cast<float>(i) / strips, to = static_cast<float>(i + 1) / strips;
        const float y = area.UpperLeftCorner.Y, height = area.getHeight();
        raster.draw(picture,
                    {area.UpperLeftCorner.X, y + from * height, area.LowerRightCorner.X, y + to * height},
                    {0, rowAt(from), 1, rowAt(to)});
    }
    rasterDrawn_ = true;
}

bool BackgroundLayer::showsRasterCharts() const {
    const Background kind = scene_.options.bgType;
    if (kind == Background::Auto) return scene_.context.getStyle2D() == IChartElementRenderer::LightOverTiles;
    return kind != Background::None;
}

/// Up to `depth` levels further down, where the pictures are finer, as long as that can be seen. A wide view
/// would need hundreds of them.
bool BackgroundLayer::drawAreaBackgrounds(IChart& chart, int index, const GeoBox& visible, int depth,
                                          const RasterScope& raster) {
    const IArea* const area = chart.getArea(index);
    if (!area || !visible.overlaps(getBox(*area))) return false;
    const core::rectf place = scene_.view.getProjection().project(getBox(*area));
    const bool isFine = std::max(place.getWidth(), place.getHeight()) <= rasterChartPixels;
    if (depth > 0 && !area->isLeaf() && !(isFine && hasRasterChart(chart, index))) {
        bool haveGaps = false;
        for (const int child : getChildren(*area))
            haveGaps |= drawAreaBackgrounds(chart, child, visible, depth - 1, raster);
        return haveGaps;
    }
    video::ITexture* const picture = findRasterChart(chart, index);
    if (!picture) return true;
    raster.draw(picture, place);
    rasterDrawn_ = true;
    return !isOpaque(*picture);
}

std::span<const IArea::BgType> BackgroundLayer::getRasterChartTypes() const {
    static constexpr std::array all = {IArea::VFR, IArea::IFR_LOW, IArea::IFR_HIGH};
    if (scene_.options.bgType == Background::Auto) return all;
    const auto chosen = std::ranges::find(all, static_cast<IArea::BgType>(scene_.options.bgType));
    return {chosen, all.end() == chosen ? chosen : chosen + 1};
}

bool BackgroundLayer::hasRasterChart(const IChart& chart, int area) const {
    return std::ranges::any_of(getRasterChartTypes(),
                               [&](IArea::BgType type) { return chart.hasTexture(type, area); });
}

video::ITexture* BackgroundLayer::findRasterChart(IChart& chart, int area) const {
    for (const IArea::BgType type : getRasterChartTypes())
        if (video::ITexture* const picture = chart.getTexture(type, area)) return picture;
    return nullptr;
}

/// Where the chart ends within a picture, that is transparent.
bool BackgroundLayer::isOpaque(video::ITexture& picture) {
    const auto [known, isNew] = isOpaque_.try_emplace(picture.getName().getPath());
    if (!isNew) return known->second;
    const auto* const pixels = static_cast<const u32*>(picture.lock(video::ETLM_READ_ONLY));
    if (!pixels) return false;
    const u32* const end = pixels + picture.getPitch() / sizeof(u32) * picture.getSize().Height;
    known->second = std::all_of(pixels, end, [](video::SColor pixel) { return pixel.getAlpha() == 255; });
    picture.unlock();
    return known->second;
}
