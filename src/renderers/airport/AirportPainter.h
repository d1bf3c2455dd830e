#pragma once

#include "renderers/base/ElementPainter.h"

class AirportElement;
struct Runway;

/// The pieces that the dark symbol, the diagram on the map and the sketch in lists are made of.
class AirportPainter {
public:
    using Point = irr::core::vector2di;

    explicit AirportPainter(const ElementPainter& painter);

    /// Its colour tells whether there is a tower, its fill whether there is a hard runway.
    void drawDisc(bool towered, bool hasHard, Point centre, int side) const;
    /// Over the disc: private, heliport, glider site.
    void drawUses(const AirportElement& airport, Point centre, int side) const;
    void drawClosedSign(const AirportElement& airport, Point centre, int side) const;

    // Runways between their thresholds. All lights come first, as they are wider.
    void drawLights(const Runway& runway, Point from, Point to, int symbolSize) const;
    void drawSurface(const Runway& runway, Point from, Point to, int symbolSize) const;
    void drawLine(Point from, Point to, int width, irr::video::SColor colour) const;

    /// Where a point of the airport's sketch lies.
    static Point place(const irr::core::vector3d<double>& metres, Point centre, double pixelsPerMetre);

private:
    using Picture = ElementPainter::Picture;

    const ElementPainter& painter_;
    const Picture hard_, soft_, hardTowered_, softTowered_;
    const Picture private_, heliport_, glider_, closed_;
    const Picture line_;
};
