#pragma once

#include "renderers/base/DrawnIds.h"
#include "renderers/base/ElementRenderer.h"
#include "renderers/base/ProjectedOutline.h"

class GroundGeometryElement;

/// The picture of the ground: parts of airports, roads, railways, waters and borders, as areas or as lines
/// of about their real width.
class GroundGeometryRenderer final : public ElementRenderer {
public:
    explicit GroundGeometryRenderer(Context& context);

    void OnPreRender2D() override { drawn_.clear(); }
    bool isPotentiallyRenderable(int id, Map2D& map, const ElementInfo& info) override;
    int getPriority(const IChartElement& element) override;
    void render2D(const IChartElement& element, Map2D& map, int id, bool grid, bool selected) override;

    bool isMouseOver2D(Map2D& map, const IChartElement& element, int id, irr::core::vector2di point) override;
    int getSelectPriority(const IChartElement& element) override;

private:
    /// `boxPixels` is the area of its projected bounding box.
    bool isVisible2D(const GroundGeometryElement& feature, const Map2D& map, double boxPixels) const;
    irr::video::SColor getColour(const GroundGeometryElement& feature, const Map2D& map, bool selected) const;
    Picture getTexture(const GroundGeometryElement& feature, bool selected) const;

    const Picture helipad_, rail_;
    ProjectedOutline outline_;
    DrawnIds drawn_;
};
