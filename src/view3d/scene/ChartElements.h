#pragma once

#include "charts/ElementInfo.h"
#include "foundation/geo/ChartPosition.h"

class Context;
class Map3D;

/// The square that reaches a range to each side of the aircraft. Longitudes are -180 to 180.
struct ViewArea {
    ChartPosition northWest;
    ChartPosition southEast;

    static ViewArea around(ChartPosition centre, double rangeMetres);
    /// The western edge is outside.
    bool isInside(ChartPosition position) const;
};

/// Draws the chart's elements around the aircraft, each with its renderer.
class ChartElements {
public:
    ChartElements(const Context& context, Map3D& view) : context_(context), view_(view) {}

    /// Raises the safe altitude, which is in metres, above all obstacles in the area, shown or not.
    void render(const ViewArea& area, double& safeAltitude) const;

private:
    /// Only the obstacles, or only the others.
    void renderMapElements(int index, const ViewArea& area, bool obstacles, double& safeAltitude) const;
    bool isPotentiallyRenderable(int id, const ElementInfo& info) const;
    void raiseAbove(int id, const ElementInfo& info, const ViewArea& area, double& safeAltitude) const;
    void renderChartElement(int id) const;

    const Context& context_;
    Map3D& view_;
};
