#pragma once

#include "renderers/base/ElementRenderer.h"

struct FixStyle;

/// VORs and NDBs: a symbol with the identifier above it. Each of the two only tells its look and its texts.
class NavaidRenderer : public ElementRenderer {
public:
    bool isPotentiallyRenderable(int id, Map2D& map, const ElementInfo& info) final;
    int getPriority(const IChartElement&) final { return kind_.priority; }
    void render2D(const IChartElement& element, Map2D& map, int id, bool grid, bool selected) final;

    bool isMouseOver2D(Map2D& map, const IChartElement& element, int id, irr::core::vector2di point) final;
    int getSelectPriority(const IChartElement&) final { return kind_.selectPriority; }

    bool isPotentiallyRenderable3D(int id, Map3D& map, const ElementInfo& info) final;
    void render3D(const IChartElement& element, Map3D& map, int id) final;

    void renderSketch(const IChartElement& element, const irr::core::recti& area) final;
    std::string getSelectionListLabel(const IChartElement& element, const units::UnitConverter&) final;
    std::vector<std::string> getSelectionListDetails(const IChartElement& element,
                                                     const units::UnitConverter&, bool) final;
    Titles getTitles(const IChartElement& element, const units::UnitConverter&) final;

protected:
    struct Kind {
        int priority;
        int selectPriority;
        double allShownUpTo;  // zoom measure; beyond it only those on airways remain
        irr::u32 boxColour3D;
    };
    /// In the current chart style.
    struct Look {
        const FixStyle& style;
        Picture symbol;
        irr::u32 tint = ElementPainter::white;                         // on the map only
        std::optional<irr::core::dimension2di> aspect = std::nullopt;  // none: the picture's own
    };
    struct Texts {
        std::string kindInLists;
        std::string tuning;  // the frequency or channel
        std::string subtitle;
    };

    NavaidRenderer(Context& context, const Kind& kind) : ElementRenderer(context), kind_(kind) {}

private:
    virtual Look getLook(const IChartElement& element) const = 0;
    virtual Texts getTexts(const IChartElement& element) const = 0;

    const Kind kind_;
};
