#pragma once

#include "panels/TwoFingers.h"

class Viewpoint;

/// Two fingers zoom, from the chase view through the cockpit to a narrow field of view.
class ViewPinch {
public:
    explicit ViewPinch(Viewpoint& viewpoint) : viewpoint_(viewpoint) {}

    /// The panel is in pixels of the window.
    void processTouch(const engine::Touch& touch, const irr::core::recti& panel);
    /// Forgets fingers whose lifting will not be told.
    void liftAll() { fingers_.liftAll(); }

    bool isUnderWay() const { return fingers_.isPinching(); }
    bool ownsPointer() const { return fingers_.ownsPointer(); }

private:
    Viewpoint& viewpoint_;
    TwoFingers fingers_;
};

/// One finger moves the chase camera around the aircraft. Points are pixels of the panel.
class OrbitDrag {
public:
    explicit OrbitDrag(Viewpoint& viewpoint) : viewpoint_(viewpoint) {}

    void press(irr::core::vector2di point);
    void moveTo(irr::core::vector2di point, irr::core::dimension2di panel);
    void lift(irr::core::vector2di point, irr::core::dimension2di panel);
    /// Leaves the camera where it is. The next tap is only a tap again.
    void end();

private:
    Viewpoint& viewpoint_;
    bool isUnderWay_ = false;
    bool wasDragged_ = false;
    irr::core::vector2di start_;
};
