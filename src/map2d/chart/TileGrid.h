#pragma once

#include <vector>

#include "map2d/MapScene.h"
#include "map2d/chart/GridShape.h"

class ChartPass;
class RenderTargetPool;
class RouteLayer;

/// Textures around the view that hold the chart and the route. Filling them takes several frames; showing
/// them costs next to nothing, wherever the view has moved to.
class TileGrid {
public:
    TileGrid(const MapScene& scene, ChartPass& pass, RouteLayer& route)
        : scene_(scene), pass_(pass), route_(route) {}
    ~TileGrid() { releaseTiles(); }
    TileGrid(const TileGrid&) = delete;
    TileGrid& operator=(const TileGrid&) = delete;

    /// Takes tiles for the panel's size from the pool. False when it hasn't got them.
    [[nodiscard]] bool createRTTs();

    /// Lays the empty grid around the view, and begins to fill it.
    void renderIntoRTTs();
    void continueRTTRender(double budgetSecs);
    bool isComplete() const { return !tiles_.empty() && current_ == tiles_.size(); }
    /// Of the tile that is being filled.
    const Projection& getTileProjection() const { return tileProjection_; }

    void drawRTTs() const;
    /// Whether the grid reaches to all edges of the panel.
    bool coversPanel() const;
    const GeoBox& getBounds() const { return bounds_; }
    /// With half a tile around it.
    GeoBox getSurroundings() const;

private:
    void releaseTiles();
    GeoBox getTileBounds(std::size_t index) const;
    bool fillTile(double budgetSecs);

    const MapScene& scene_;
    ChartPass& pass_;
    RouteLayer& route_;

    GridShape shape_;
    RenderTargetPool* pool_ = nullptr;  // the panel manager is no longer in the context when its panels go
    std::vector<irr::video::ITexture*> tiles_;  // the pool's, row by row
    int page_ = 0;                              // for which they were asked for
    GeoBox bounds_;
    ChartPosition laidAround_;

    std::size_t current_ = 0;
    bool tileBegun_ = false;
    Projection tileProjection_;
};
