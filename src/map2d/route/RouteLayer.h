#pragma once

#include "map2d/MapScene.h"

class IProcedure;

/// The flight plan from the current leg on.
class RouteLayer {
public:
    static constexpr int noLimit = 0;

    explicit RouteLayer(const MapScene& scene);

    /// Into a tile, or with null on the panel. `mostSucceeding` limits the legs after the current one.
    void drawAllProcedures(const Projection* tile, int mostSucceeding);
    /// The knobs by which the ends of the legs are dragged. `dragged` may be null.
    void drawKnobs(const IProcedure* dragged) const;

private:
    void drawProcedure(const IProcedure& procedure, const Projection* tile, bool succeeding);

    const MapScene& scene_;
    irr::video::ITexture* const course_;
    irr::video::ITexture* const entry_;
    irr::video::ITexture* const proceeding_;
    irr::video::ITexture* const knob_;
    irr::core::array<irr::core::vector2df> strip_;  // kept for its storage
};
