#pragma once

#include <array>

#include "renderers/base/NavaidRenderer.h"

/// VOR, VORTAC, VOR/DME and TACAN, each with its symbol.
class VORRenderer final : public NavaidRenderer {
public:
    explicit VORRenderer(Context& context);

    int getPriority(const IChartElement&) override { return 1000; }
    int getSelectPriority(const IChartElement&) override { return 102410; }

    void renderSketch(const IChartElement& element, const irr::core::recti& area) override;
    std::string getSelectionListLabel(const IChartElement& element, const units::UnitConverter&) override;
    std::vector<std::string> getSelectionListDetails(const IChartElement& element,
                                                     const units::UnitConverter&, bool) override;

private:
    const FixStyle& getStyle() const override;
    void drawSymbol(const IChartElement& element, Map2D& map, bool grid, float scale) const override;
    std::string getSubtitle(const IChartElement& element) const override;

    Picture getSymbol(const IChartElement& element) const;

    const std::array<Picture, 4> symbols_;  // by VORElement::Kind
};
