/*
 * Draws, sketches and picks airway legs; of its own members only drawn_ changes, emptied before
 * drawing and asked by render2D for each leg it could show.
 */
#pragma once

#include "renderers/base/DrawnIds.h"
#include "renderers/base/ElementRenderer.h"

/// Legs of airways, in the colour of their family and with an arrow where they are one-way.
class AirwayRenderer final : public ElementRenderer {
public:
    explicit AirwayRenderer(Context& context);

    void OnPreRender2D() override { drawn_.clear(); }
    bool isPotentiallyRenderable(int id, Map2D& map, const ElementInfo& info) override;
    // More than the known ground features get, which stay below 300, so airways lie above
    // taxiways, rivers and borders.
    int getPriority(const IChartElement&) override { return 400; }
    void render2D(const IChartElement& element, Map2D& map, int id, bool grid, bool selected) override;

    bool isMouseOver2D(Map2D& map, const IChartElement& element, int id, irr::core::vector2di point) override;
    int getSelectPriority(const IChartElement&) override { return 102110; }

    void renderSketch(const IChartElement& element, const irr::core::recti& area) override;
    Titles getTitles(const IChartElement& element, const units::UnitConverter&) override;

private:
    const Picture glow_, line_, arrow_;
    DrawnIds drawn_;
};
