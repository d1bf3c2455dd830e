#pragma once

#include "foundation/geo/ChartPosition.h"
#include "renderers/airport/AirportPainter.h"

class IAirportStyle;
class Map2D;

/// An airport's runways where they lie on the map, and their extended centre lines.
class RunwayLayer {
public:
    /// One airport, as it is being drawn.
    struct Job {
        const AirportElement& airport;
        Map2D& map;
        bool grid;
        const IAirportStyle& style;
        bool withLabels;
    };

    explicit RunwayLayer(const ElementPainter& painter);

    void drawRunways(const Job& job) const;
    /// 10 NM or 10 km from each threshold, with its designator at the far end.
    void drawCentreLines(const Job& job);

private:
    const ElementPainter& painter_;
    const AirportPainter pieces_;
    const ElementPainter::Picture dashes_;
    irr::core::array<irr::core::vector2df> strip_;  // kept for its storage
};

/// Whether a raster chart may lie beneath the elements.
bool hasRaster(const Map2D& map);
