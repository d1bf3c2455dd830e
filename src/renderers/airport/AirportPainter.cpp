/*
 * Loads the airport pictures once and draws single pieces: the disc, the marks of use, the closed
 * sign, and lines for runways and their lights. The methods keep no state between calls, so the
 * caller's order decides what covers what. place turns the metres of a sketch into the screen
 * points that those lines run between.
 */
#include "renderers/airport/AirportPainter.h"

#include "charts/elements/AirportElement.h"
#include "map2d/view/pixels.h"

using namespace irr;

constexpr u32 lightsColour = 0xffffff00;

static video::SColor getSurfaceColour(Runway::Surface surface) {
    switch (surface) {
        case Runway::WATER:
            return 0xff0000ff;
        case Runway::GRASS:
            return 0xff008000;
        case Runway::UNKNOWN:
            return 0xff784600;
        // Any surface not named above, CRACKED among them, is black.
        default:
            return ElementPainter::black;
    }
}

AirportPainter::AirportPainter(const ElementPainter& painter)
    : painter_(painter),
      hard_(painter.load("hardSurface")),
      soft_(painter.load("softSurface")),
      hardTowered_(painter.load("hardSurfaceTowered")),
      softTowered_(painter.load("softSurfaceTowered")),
      private_(painter.load("privateLabel")),
      heliport_(painter.load("heliportLabel")),
      glider_(painter.load("gliderLabel")),
      closed_(painter.load("closedLabel")),
      line_(painter.load("line")) {}

void AirportPainter::drawDisc(bool towered, bool hasHard, Point centre, int side) const {
    const Picture disc = towered ? (hasHard ? hardTowered_ : softTowered_) : (hasHard ? hard_ : soft_);
    painter_.drawCentred(disc, centre, side);
}

void AirportPainter::drawUses(const AirportElement& airport, Point centre, int side) const {
    // With both marks and a side of 40, the private one goes 10 to the left and the heliport one
    // 10 to the right, each 20 wide, so that they meet without overlap. A single mark stays
    // centred.
    const Point aside(airport.isPrivate && airport.heliport ? side / 4 : 0, 0);
    if (airport.isPrivate) painter_.drawCentred(private_, centre - aside, side / 2);
    if (airport.heliport) painter_.drawCentred(heliport_, centre + aside, side / 2);
    if (airport.glider) painter_.drawCentred(glider_, centre, side);
}

void AirportPainter::drawClosedSign(const AirportElement& airport, Point centre, int side) const {
    if (airport.closed) painter_.drawCentred(closed_, centre, side);
}

void AirportPainter::drawLights(const Runway& runway, Point from, Point to, int symbolSize) const {
    // A third of the symbol size against a fifth for the surface: at 30 that is 10 against 6,
    // which leaves 2 pixels of light along each side.
    if (runway.lighted) drawLine(from, to, symbolSize / 3, lightsColour);
}

void AirportPainter::drawSurface(const Runway& runway, Point from, Point to, int symbolSize) const {
    drawLine(from, to, symbolSize / 5, getSurfaceColour(runway.surface));
}

void AirportPainter::drawLine(Point from, Point to, int width, video::SColor colour) const {
    painter_.drawLine(line_, from, to, width, colour);
}

AirportPainter::Point AirportPainter::place(const core::vector3d<double>& metres, Point centre,
                                            double pixelsPerMetre) {
    // Screen Y grows downwards but Z northwards, hence the minus: at 0.02 pixels per metre, X 500
    // and Z 1000 end 10 to the right of the centre and 20 above it.
    return centre + Point(roundToPixel(pixelsPerMetre * metres.X), -roundToPixel(pixelsPerMetre * metres.Z));
}
