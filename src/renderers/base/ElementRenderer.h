#pragma once

#include <optional>

#include "charts/IChartElementRenderer.h"
#include "charts/elements/base/BasicElement.h"
#include "renderers/base/ElementPainter.h"

/// What the ten renderers share. Unless a kind says otherwise, the 3D view doesn't show it.
class ElementRenderer : public IChartElementRenderer {
public:
    bool isPotentiallyRenderable3D(int, Map3D&, const ElementInfo&) override { return false; }
    void render3D(const IChartElement&, Map3D&, int) override {}

protected:
    using Picture = ElementPainter::Picture;

    explicit ElementRenderer(Context& context) : painter_(context) {}

    /// A renderer is only handed elements of its own kind.
    template <class Element>
    static const Element& as(const IChartElement& element) {
        return static_cast<const Element&>(element);
    }
    /// The info bytes of a loaded element, so that one filter serves before and after the loading.
    static ElementInfo getInfo(const IChartElement& element);

    /// Whether the current procedure leads to it.
    bool isTarget(int id) const;

    /// Whether a tap lies in the panel, and at most `reach` pixels beside or above and below the position.
    static bool isOverSymbol(const Map2D& map, ChartPosition position, irr::core::vector2di tap,
                             double reach);
    /// Its edges don't count.
    static bool isInPanel(const Map2D& map, irr::core::vector2di tap);

    /// From the aircraft, in metres. None when the 3D view doesn't reach that far.
    static std::optional<double> getDistanceInView(const Map3D& map, ChartPosition position);
    /// Names a fix in the 3D view, level with the aircraft.
    void addFixLabel(const IChartElement& element, Map3D& map, irr::video::SColor boxColour) const;

    const ElementPainter painter_;
};
