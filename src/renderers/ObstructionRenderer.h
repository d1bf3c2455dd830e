#pragma once

#include "renderers/base/ElementRenderer.h"
#include "renderers/base/SceneModel.h"

class ObstructionElement;

/// Obstacles, in the colour of the aircraft's clearance above them. Those far below it are left out, unless
/// the user asks for them.
class ObstructionRenderer final : public ElementRenderer {
public:
    explicit ObstructionRenderer(Context& context);

    /// Red up to 76.5 m, yellow at 137.5 m, green from 229 m.
    static irr::video::SColor calcColor(double clearanceMetres);

    bool isPotentiallyRenderable(int id, Map2D& map, const ElementInfo& info) override;
    int getPriority(const IChartElement&) override { return 350; }
    void render2D(const IChartElement& element, Map2D& map, int id, bool grid, bool selected) override;
    void renderEdge2D(const IChartElement& element, Map2D& map) override;

    bool may2DMapPotentiallyChange(Map2D& map, const ElementInfo& info, double tilesAltitude,
                                   double currentAltitude) override;
    bool will2DMapChange(Map2D& map, const IChartElement& element, double tilesAltitude,
                         double currentAltitude) override;

    bool isMouseOver2D(Map2D& map, const IChartElement& element, int id, irr::core::vector2di point) override;
    int getSelectPriority(const IChartElement&) override { return 399; }

    bool isPotentiallyRenderable3D(int id, Map3D& map, const ElementInfo& info) override;
    void render3D(const IChartElement& element, Map3D& map, int id) override;

    void renderSketch(const IChartElement& element, const irr::core::recti& area) override;
    std::string getSelectionListLabel(const IChartElement& element,
                                      const units::UnitConverter& converter) override;
    Titles getTitles(const IChartElement& element, const units::UnitConverter& converter) override;

private:
    Picture getIcon(const ObstructionElement& obstacle) const;
    void drawIcons(const ObstructionElement& obstacle, const Map2D& map, bool grid, double scale,
                   irr::core::vector2df anchor, irr::video::SColor colour) const;
    static void setColor3D(SceneModel& model, irr::video::SColor colour);

    const Picture highIcon_, lowIcon_;
    SceneModel highModel_, lowModel_;  // a metre in each direction, standing on its origin
};
