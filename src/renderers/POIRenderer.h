#pragma once

#include <array>

#include "charts/elements/POIElement.h"
#include "renderers/base/ElementRenderer.h"

/// Named places, from continents to hamlets and peaks. Each kind appears at a zoom of its own.
class POIRenderer final : public ElementRenderer {
public:
    explicit POIRenderer(Context& context);

    /// Breaks a long name into two lines near its 14th letter, and ends a very long one with "..".
    static std::wstring fitName(std::wstring name);

    bool isPotentiallyRenderable(int id, Map2D& map, const ElementInfo& info) override;
    int getPriority(const IChartElement&) override { return 250; }
    void render2D(const IChartElement& element, Map2D& map, int id, bool grid, bool selected) override;

    bool isMouseOver2D(Map2D& map, const IChartElement& element, int id, irr::core::vector2di point) override;

    void renderSketch(const IChartElement& element, const irr::core::recti& area) override;
    std::string getSelectionListLabel(const IChartElement& element,
                                      const units::UnitConverter& converter) override;

private:
    struct POIStyle {
        Picture texture = nullptr;  // null: only the name is shown
        irr::video::SColor symbolColor;
        irr::video::SColor textColor;
    };

    POIStyle makeStyle(POIElement::POIType kind, int style2D) const;
    const POIStyle& getStyle(POIElement::POIType kind) const;
    void addLabel(const POIElement& place, Map2D& map) const;

    const Picture darkSymbol_, lightSymbol_, peak_;
    std::array<std::array<POIStyle, POIElement::NONE>, styleCount> styles_;
};
