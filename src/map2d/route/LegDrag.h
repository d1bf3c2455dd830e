#pragma once

#include "charts/chartElementId.h"
#include "map2d/MapScene.h"

class FlightPlan;
class IProcedure;

/// Edits the flight plan with a finger: pulls the end of a leg elsewhere, or a new waypoint out of a leg.
/// Only north up. Points are pixels of the panel.
class LegDrag {
public:
    explicit LegDrag(const MapScene& scene) : scene_(scene) {}

    /// False when there is neither a knob nor a leg at the point.
    bool pick(irr::core::vector2df point);
    void moveTo(irr::core::vector2df point);
    /// Changes the plan, unless the point lies outside the panel.
    void drop(irr::core::vector2df point);

    /// Null when nothing is dragged, also once the plan has lost that leg.
    IProcedure* getProcedure() const;
    /// Whether the end of that leg is dragged, and no new waypoint within it.
    bool isExistingLeg() const { return existingLeg_; }
    /// The leg that will lead on from the dragged point; null for none.
    const IProcedure* getOnwardLeg() const;

    irr::core::vector2df getPoint() const { return point_; }
    ChartPosition getPosition() const { return position_; }
    /// The element that the point has jumped to, or `noChartElement`.
    int getSnapElement() const { return snapElement_; }

    irr::core::recti getTrash() const;
    bool isOverTrash() const;

private:
    IProcedure* getDraggableProcedure(irr::core::vector2df point) const;
    IProcedure* getClosestProcedure(irr::core::vector2df point) const;
    void determineDragPosAndSnap();
    void applyTo(FlightPlan& plan, IProcedure& leg);

    const MapScene& scene_;
    IProcedure* picked_ = nullptr;  // by the last finger; may be deleted at any time
    bool existingLeg_ = false;
    irr::core::vector2df point_;
    ChartPosition position_;
    int snapElement_ = noChartElement;
};
