#pragma once

#include "panels/TwoFingers.h"

namespace view3d {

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

    /// At every press, wherever it is.
    void setStart(irr::core::vector2di point) { start_ = point; }
    /// `mayBegin` is false where the point lies outside of the panel or on a button.
    void processMouse(const irr::SEvent::SMouseInput& mouse, irr::core::vector2di point,
                      irr::core::dimension2di panel, bool mayBegin);

    /// The next tap is only a tap again.
    void forgetLastDrag() { wasDragged_ = false; }
    void cancel();

private:
    Viewpoint& viewpoint_;
    bool isDragging_ = false;
    bool wasDragged_ = false;
    irr::core::vector2di start_;
    irr::core::vector2df unfinished_;  // degrees of a drag whose end may get lost over a button
};

}  // namespace view3d
