/*
 * Declares the renderer that chooses, draws and describes waypoints. The static rule
 * shallDrawWaypoint needs no renderer, just an id, flags, options and a zoom measure, and
 * isPotentiallyRenderable applies it to a map.
 */
#pragma once

#include "renderers/base/ElementRenderer.h"

class WaypointElement;
struct MapSwitches;

/// Fixes and reporting points. Unpublished ones have no symbol, but can be tapped.
class WaypointRenderer final : public ElementRenderer {
public:
    explicit WaypointRenderer(Context& context);

    /// `flags` are those of readKindInfo().
    static bool shallDrawWaypoint(int id, bool target, unsigned flags, const MapSwitches& options,
                                  double zoomMeasure);

    // Takes `info` in place of the element, so a waypoint can be ruled out before its element is
    // at hand.
    bool isPotentiallyRenderable(int id, Map2D& map, const ElementInfo& info) override;
    int getPriority(const IChartElement&) override { return 800; }
    void render2D(const IChartElement& element, Map2D& map, int id, bool grid, bool selected) override;

    bool isMouseOver2D(Map2D& map, const IChartElement& element, int id, irr::core::vector2di point) override;
    int getSelectPriority(const IChartElement& element) override;

    bool isPotentiallyRenderable3D(int id, Map3D& map, const ElementInfo& info) override;
    void render3D(const IChartElement& element, Map3D& map, int id) override;

    void renderSketch(const IChartElement& element, const irr::core::recti& area) override;
    std::string getSelectionListLabel(const IChartElement& element, const units::UnitConverter&) override;
    Titles getTitles(const IChartElement& element, const units::UnitConverter&) override;

private:
    Picture getSymbol(const WaypointElement& waypoint) const;

    // Loaded once in the constructor; getSymbol picks one per call, so a change of the 2D style
    // needs no reload.
    const Picture waypoint_, darkReportingPoint_, lightReportingPoint_;
};
