#include "map2d/chart/TileGrid.h"

#include "foundation/files/Logger.h"
#include "foundation/math/angles.h"
#include "graphics/drawing/Drawer2D.h"
#include "graphics/engine.h"
#include "map2d/chart/ChartPass.h"
#include "map2d/chart/RasterScope.h"
#include "map2d/mapSecs.h"
#include "map2d/route/RouteLayer.h"
#include "map2d/view/pixels.h"
#include "panels/PanelManager.h"
#include "shell/Context.h"

using namespace irr;

constexpr double firstSliceSecs = 0.03;
constexpr u32 emptyColour = 0x00c0c0c0;

void TileGrid::releaseTiles() {
    for (video::ITexture* tile : tiles_) pool_->removeRequest(tile, this, page_);
    tiles_.clear();
}

bool TileGrid::createRTTs() {
    releaseTiles();
    PanelManager& panels = *scene_.context.panelManager;
    pool_ = &panels.getRenderTargets();
    page_ = panels.getCurrentPage();
    const std::optional<unsigned> largest = scene_.setup.largestTexture;
    shape_ = GridShape::choose(
        scene_.sizes.screen, scene_.view.getPanel().getSize(),
        largest ? core::dimension2du(*largest, *largest) : scene_.driver.getMaxTextureSize());
    writeLog("rttSize: " + std::to_string(shape_.rttSize) + "\n");
    current_ = 0;
    for (int i = 0; i < shape_.columns * shape_.rows; ++i) {
        video::ITexture* const tile = pool_->requestRTT(this, page_, shape_.rttSize);
        if (!tile) {
            releaseTiles();
            return false;
        }
        tiles_.push_back(tile);
    }
    return true;
}

void TileGrid::renderIntoRTTs() {
    const Projection& view = scene_.view.getProjection();
    const ChartPosition centre = view.getBounds().getCentre();
    const double width = shape_.columns * shape_.rttSize * view.getLonPerPixel();
    const double height = shape_.rows * shape_.rttSize * view.getLatPerPixel();
    const double north = std::clamp(centre.latitude + height / 2,
                                    std::min(height - GeoBox::highestLatitude, GeoBox::highestLatitude),
                                    GeoBox::highestLatitude);
    bounds_ = {Angle180(centre.longitude - width / 2), north, width, height};
    laidAround_ = centre;

    pass_.beginPicture();
    for (video::ITexture* tile : tiles_) {
        const engine::TargetScope cleared(scene_.driver, *tile, emptyColour);
    }
    current_ = 0;
    tileBegun_ = false;
    continueRTTRender(firstSliceSecs);
}

GeoBox TileGrid::getTileBounds(std::size_t index) const {
    const int column = static_cast<int>(index) % shape_.columns,
              row = static_cast<int>(index) / shape_.columns;
    const double width = bounds_.width / shape_.columns, height = bounds_.height / shape_.rows;
    return {Angle180(bounds_.west + column * width), bounds_.north - row * height, width, height};
}

void TileGrid::continueRTTRender(double budgetSecs) {
    const double endSecs = mapSecs() + budgetSecs;
    for (double left = budgetSecs; current_ < tiles_.size() && left >= 0; left = endSecs - mapSecs()) {
        if (!fillTile(left)) return;
        ++current_;
        tileBegun_ = false;
    }
    if (isComplete()) pass_.endPicture();
}

/// True when the tile is finished.
bool TileGrid::fillTile(double budgetSecs) {
    const engine::TargetScope target(scene_.driver, *tiles_[current_], std::nullopt);
    if (!tileBegun_) {
        tileProjection_ =
            Projection(getTileBounds(current_), {shape_.rttSize, shape_.rttSize}, scene_.sizes.symbol);
        pass_.prepareRender(tileProjection_.getExtendedBounds(), true);
        tileBegun_ = true;
    }
    if (!pass_.continueRender(budgetSecs)) return false;
    pass_.finishRender();
    route_.drawAllProcedures(&tileProjection_, RouteLayer::noLimit);
    return true;
}

void TileGrid::drawRTTs() const {
    const MapView& view = scene_.view;
    const core::rectf grid = view.getProjection().project(bounds_);
    core::vector2df origin = grid.UpperLeftCorner;
    core::dimension2df size(grid.getWidth() / shape_.columns, grid.getHeight() / shape_.rows);

    // Texels that meet pixels keep thin lines and small figures sharp.
    const auto side = static_cast<float>(shape_.rttSize);
    if (!view.isTrackUp() && core::equals(size.Width, side, 0.1f) && core::equals(size.Height, side, 0.1f)) {
        origin = toFloat(roundToPixel(origin));
        size = {side, side};
    }

    const RasterScope raster(scene_, scene_.setup.transparentChart);
    for (int row = 0; row < shape_.rows; ++row)
        for (int column = 0; column < shape_.columns; ++column)
            raster.draw(tiles_[row * shape_.columns + column],
                        {origin + core::vector2df(column * size.Width, row * size.Height), size});
}

bool TileGrid::coversPanel() const {
    const MapView& view = scene_.view;
    core::rectf grid = view.getProjection().project(bounds_);
    // At the highest latitude both end at the same line, give or take the rounding.
    grid.UpperLeftCorner.Y -= 0.5f;
    grid.LowerRightCorner.Y += 0.5f;
    const core::rectf panel({0, 0}, view.getMiddle() * 2);
    if (!grid.isPointInside(panel.UpperLeftCorner) || !grid.isPointInside(panel.LowerRightCorner))
        return false;

    // Track up, the panel shows more ahead. But a grid that lies as a new one would is as good as it gets.
    const float moved = view.getProjection().project(laidAround_).getDistanceFrom(view.getMiddle());
    if (!view.isTrackUp() || moved < static_cast<float>(scene_.sizes.symbol)) return true;
    const core::vector2df far = panel.LowerRightCorner;
    const std::array<core::vector2df, 4> corners{{{0, 0}, {far.X, 0}, {0, far.Y}, far}};
    return std::ranges::all_of(
        corners, [&](core::vector2df corner) { return grid.isPointInside(view.turnBack(corner)); });
}

GeoBox TileGrid::getSurroundings() const {
    return bounds_.grown(bounds_.width / shape_.columns / 2, bounds_.height / shape_.rows / 2);
}
