/*
 * Declares the renderer that puts airspaces on the 2D map, describes them in selection lists and
 * draws them as boxes in the side view. How a class looks comes from one of two AirspaceStyle
 * tables, and the notes in drawn_ tell which airspaces a map already has. OnPreRender2D empties
 * these notes, so it has to run before each new pass of render2D.
 */
#pragma once

#include <map>

#include "renderers/airspace/AirspaceStyle.h"
#include "renderers/base/DrawnIds.h"
#include "renderers/base/ElementRenderer.h"
#include "renderers/base/ProjectedOutline.h"

/// Airspaces, as a band inside their outline. Control zones and the like, which reach the ground, are filled.
class AirspaceRenderer final : public ElementRenderer {
public:
    using Style = AirspaceStyle;

    explicit AirspaceRenderer(Context& context);

    /// In the current chart style.
    const Style::ClassStyle& getStyle(const AirspaceElement& airspace) const;
    bool isEnabled2D(const AirspaceElement& airspace, const Map2D& map) const;

    // Without this, shallDraw would still find the pair of map and id from the pass before, and
    // refuse an airspace that isn't selected.
    void OnPreRender2D() override { drawn_.clear(); }
    bool isPotentiallyRenderable(int id, Map2D& map, const ElementInfo& info) override;
    int getPriority(const IChartElement& element) override;
    void render2D(const IChartElement& element, Map2D& map, int id, bool grid, bool selected) override;

    bool may2DMapPotentiallyChange(Map2D& map, const ElementInfo& info, double tilesAltitude,
                                   double currentAltitude) override;
    bool will2DMapChange(Map2D& map, const IChartElement& element, double tilesAltitude,
                         double currentAltitude) override;

    bool isMouseOver2D(Map2D& map, const IChartElement& element, int id, irr::core::vector2di point) override;
    /// Small and low ones come first.
    int getSelectPriority(const IChartElement& element) override;

    void renderSketch(const IChartElement& element, const irr::core::recti& area) override;
    std::string getSelectionListLabel(const IChartElement& element, const units::UnitConverter&) override;
    std::vector<std::string> getSelectionListDetails(const IChartElement& element,
                                                     const units::UnitConverter& converter,
                                                     bool withName) override;
    Titles getTitles(const IChartElement& element, const units::UnitConverter& converter) override;

    /// Its box in the side view, in pixels of the current viewport.
    void renderSide(const IChartElement& element, const irr::core::recti& box);

private:
    using Points = ProjectedOutline::Points;

    bool isIrrelevant(const std::string& className) const;
    bool isClassAndHeightShown(const std::string& className, bool isLowEnough, const Map2D& map) const;
    bool isShownFrom(double altitude, const AirspaceElement& airspace, const Map2D& map) const;

    void fill(const Points& ring, irr::video::SColor colour) const;
    void drawBand(const Points& ring, const Style::ClassStyle& style, float width, float alignment) const;
    void addLabel(const AirspaceElement& airspace, Map2D& map) const;
    void writeSideName(const std::string& name, const irr::core::recti& box, irr::video::SColor colour);

    // The base class is constructed first, so its painter is ready when these tables load their
    // pictures. Both stay unchanged afterwards, so a reference to one of their entries holds as
    // long as the renderer lives.
    const Style darkStyle_, lightStyle_;
    const Picture white_, glow_;
    ProjectedOutline outline_;
    // A selected airspace passes without being noted. If id 7 comes first as selected and then as
    // unselected on the same map, both calls allow drawing; a third, unselected, is refused.
    DrawnIds drawn_;

    // The side view draws in every frame, and must not allocate.
    Points sideBox_;
    // A class that has its entry is found without building a new wide string. Entries of a
    // std::map stay in place when others are added.
    std::map<std::string, irr::core::stringw> sideTexts_;  // by class name
};
