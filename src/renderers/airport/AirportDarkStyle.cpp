/*
 * Draws an airport as a disc with its uses, its runways to scale, an anchor for water and the
 * closed sign, in this order, so that later pieces cover earlier ones. The shared pieces come from
 * AirportPainter.
 */
#include "renderers/airport/AirportDarkStyle.h"

#include "charts/elements/AirportElement.h"
#include "charts/elements/airport/runways.h"
#include "map2d/labels/RGDContent.h"

using namespace irr;

constexpr u32 runwayColour = 0xffdcdcdc;
constexpr double runwaysShare = 0.7;  // of the disc

AirportDarkStyle::AirportDarkStyle(const ElementPainter& painter)
    : painter_(painter), pieces_(painter), anchor_(painter.load("seaLabel")) {}

void AirportDarkStyle::render2DIcon(const AirportElement& airport, core::vector2di centre, int side) const {
    pieces_.drawDisc(airport.towered, std::ranges::any_of(airport.runways, isHard), centre, side);
    pieces_.drawUses(airport, centre, side);
    drawRunways(airport, centre, side);
    if (airport.isOnWater() || std::ranges::any_of(airport.runways, isWater))
        painter_.drawCentred(anchor_, centre, side);
    pieces_.drawClosedSign(airport, centre, side);
}

void AirportDarkStyle::drawRunways(const AirportElement& airport, core::vector2di centre, int side) const {
    const AirportSketch* const sketch = airport.getSketch();
    // Without a sketch the disc shows no runways. A radius of 0 must not reach the division below.
    if (!sketch || sketch->getBCRadius() <= 0) return;
    // A side of 60 and a radius of 1000 m give 0.7 * 60 / 2 / 1000 = 0.021 pixels per metre, so a
    // runway end 1000 m out lies 21 pixels from the centre, within the disc's 30.
    const double pixelsPerMetre = runwaysShare * side / 2 / sketch->getBCRadius();
    for (const RunwaySketch& runway : sketch->getRunwaySketches())
        pieces_.drawLine(AirportPainter::place(runway.end0, centre, pixelsPerMetre),
                         AirportPainter::place(runway.end1, centre, pixelsPerMetre), side / 6, runwayColour);
}

LabelLook AirportDarkStyle::getLabelLook(const AirportElement& airport) const {
    return {.color = airport.towered ? 0xffbddfff : 0xffffd1ea,
            .backgroundColor = 0xffc8c8c8,
            .withBackground = true};
}
