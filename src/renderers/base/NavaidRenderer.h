#pragma once

#include "renderers/base/ElementRenderer.h"

struct FixStyle;
struct MapSwitches;

/// What VORs and NDBs share: a symbol with the identifier above it.
class NavaidRenderer : public ElementRenderer {
public:
    /// `flags` are those of readKindInfo().
    bool shallDrawNavaid(bool target, unsigned flags, const MapSwitches& options, double zoomMeasure) const;

    bool isPotentiallyRenderable(int id, Map2D& map, const ElementInfo& info) final;
    void render2D(const IChartElement& element, Map2D& map, int id, bool grid, bool selected) final;
    bool isMouseOver2D(Map2D& map, const IChartElement& element, int id, irr::core::vector2di point) final;

    bool isPotentiallyRenderable3D(int id, Map3D& map, const ElementInfo& info) final;
    void render3D(const IChartElement& element, Map3D& map, int id) final;

    Titles getTitles(const IChartElement& element, const units::UnitConverter&) final;

protected:
    /// Beyond the zoom measure `allShownUpTo` only those on airways remain.
    NavaidRenderer(Context& context, double allShownUpTo, irr::video::SColor boxColour3D)
        : ElementRenderer(context), allShownUpTo_(allShownUpTo), boxColour3D_(boxColour3D) {}

private:
    virtual const FixStyle& getStyle() const = 0;
    /// `scale` is in multiples of the map's symbol size.
    virtual void drawSymbol(const IChartElement& element, Map2D& map, bool grid, float scale) const = 0;
    virtual std::string getSubtitle(const IChartElement& element) const = 0;

    const double allShownUpTo_;
    const irr::video::SColor boxColour3D_;
};
