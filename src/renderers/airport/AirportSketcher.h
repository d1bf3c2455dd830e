#pragma once

#include "renderers/airport/AirportPainter.h"

struct RunwaySketch;

/// An airport in a list or preview: its runways with designators and traffic patterns, north up. The colour
/// of a designator tells how well that threshold is known.
class AirportSketcher {
public:
    explicit AirportSketcher(const ElementPainter& painter);

    /// In pixels of the window, which has to be the viewport.
    void draw(const AirportElement& airport, const irr::core::recti& area) const;

private:
    struct Layout;

    void drawSymbol(const AirportElement& airport, const irr::core::recti& area) const;
    void drawDiagram(const AirportElement& airport, const irr::core::recti& area) const;
    void drawPatternArrows(const RunwaySketch& runway, const Layout& layout) const;
    void drawDesignators(const AirportElement& airport, const Layout& layout) const;

    const ElementPainter& painter_;
    const AirportPainter pieces_;
    const ElementPainter::Picture patternArrow_, referencePoint_;
};
