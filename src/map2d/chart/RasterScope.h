#pragma once

#include "map2d/MapScene.h"

/// Sets the drawer up for large pictures that lie edge to edge on the map, and restores it afterwards.
class RasterScope {
public:
    /// `transparent` gives them the chart's alpha.
    RasterScope(const MapScene& scene, bool transparent);
    ~RasterScope();
    RasterScope(const RasterScope&) = delete;
    RasterScope& operator=(const RasterScope&) = delete;

    /// `area` is in the view's projection, and turns with it. `part` is in texture coordinates.
    void draw(irr::video::ITexture* picture, const irr::core::rectf& area,
              const irr::core::rectf& part = {0, 0, 1, 1}) const;

private:
    void setPart(const irr::core::rectf& part) const;

    const MapScene& scene_;
    const irr::video::E_MATERIAL_TYPE material_;
    irr::video::ITexture* const secondTexture_;
};
