#pragma once

#include "renderers/base/NavaidRenderer.h"

/// Non-directional beacons, with a symbol for the dark style and one for the light ones.
class NDBRenderer final : public NavaidRenderer {
public:
    explicit NDBRenderer(Context& context);

    int getPriority(const IChartElement&) override { return 900; }
    int getSelectPriority(const IChartElement&) override { return 102210; }

    void renderSketch(const IChartElement& element, const irr::core::recti& area) override;
    std::string getSelectionListLabel(const IChartElement& element, const units::UnitConverter&) override;
    std::vector<std::string> getSelectionListDetails(const IChartElement& element,
                                                     const units::UnitConverter&, bool) override;

private:
    const FixStyle& getStyle() const override;
    void drawSymbol(const IChartElement& element, Map2D& map, bool grid, float scale) const override;
    std::string getSubtitle(const IChartElement& element) const override;

    Picture getSymbol() const { return painter_.getStyle2D() == Dark ? darkSymbol_ : lightSymbol_; }

    const Picture darkSymbol_, lightSymbol_;
};
