/*
 * Declares the renderer that puts flags and names on the 2D map and reuses the flag for sketches,
 * with fixed priorities that do not depend on the mark.
 */
#pragma once

#include "renderers/base/ElementRenderer.h"

/// The user's own marks, as flags with their names.
class MarkRenderer final : public ElementRenderer {
public:
    explicit MarkRenderer(Context& context);

    bool isPotentiallyRenderable(int id, Map2D& map, const ElementInfo& info) override;
    int getPriority(const IChartElement&) override { return 600; }
    void render2D(const IChartElement& element, Map2D& map, int id, bool grid, bool selected) override;

    bool isMouseOver2D(Map2D& map, const IChartElement& element, int id, irr::core::vector2di point) override;
    // Lies below the values of beacons, 102210 for an NDB and 102410 for a VOR.
    int getSelectPriority(const IChartElement&) override { return 102010; }

    void renderSketch(const IChartElement& element, const irr::core::recti& area) override;

private:
    const Picture flag_;
};
