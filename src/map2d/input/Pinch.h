#pragma once

#include <array>

#include "graphics/engine.h"

class LegDrag;
class MapControls;
class MapScene;

/// Two fingers zoom the map, and move it once they have gone far enough together.
class Pinch {
public:
    Pinch(MapScene& scene, MapControls& controls, LegDrag& legDrag)
        : scene_(scene), controls_(controls), legDrag_(legDrag) {}

    void processTouch(const engine::Touch& touch);
    /// Forgets fingers whose lifting will not be told.
    void liftAll();

    bool isUnderWay() const { return down_[0] && down_[1]; }
    /// A touch screen also reports its first finger as a mouse. That doesn't count until both are up again.
    bool ownsPointer() const { return ownsPointer_; }

private:
    void OnDown(std::size_t finger, irr::core::vector2di point);
    void OnMoved();
    void OnLifted(std::size_t finger);
    void pan();
    irr::core::vector2di getMidpoint() const { return (points_[0] + points_[1]) / 2; }
    double getDistance() const;

    MapScene& scene_;
    MapControls& controls_;
    LegDrag& legDrag_;

    std::array<bool, 2> down_{};
    std::array<irr::core::vector2di, 2> points_;  // pixels of the window
    irr::core::vector2di startMidpoint_;
    double startDistance_ = 0;
    double startZoom_ = 0;
    bool panning_ = false;
    bool ownsPointer_ = false;
};
