#pragma once

#include "panels/TwoFingers.h"

class MapControls;
class MapScene;

/// Two fingers zoom the map, and move it once they have gone far enough together.
class Pinch {
public:
    Pinch(MapScene& scene, MapControls& controls) : scene_(scene), controls_(controls) {}

    void processTouch(const engine::Touch& touch);
    /// Forgets fingers whose lifting will not be told.
    void liftAll();

    bool isUnderWay() const { return fingers_.isPinching(); }
    bool ownsPointer() const { return fingers_.ownsPointer(); }

private:
    void begin();
    void move();
    void pan();
    void end();

    MapScene& scene_;
    MapControls& controls_;

    TwoFingers fingers_;
    irr::core::vector2di startMidpoint_;  // pixels of the window
    double startZoom_ = 0;
    bool panning_ = false;
};
