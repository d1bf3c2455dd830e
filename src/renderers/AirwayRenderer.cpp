/*
 * Draws airway legs as textured lines on the map and as a small sketch, and tells whether the
 * pointer is on one. Drawing and picking both ask isPotentiallyRenderable, so a leg hidden by
 * zoom, option or level can't be picked either. The colour comes from the first letter of the name
 * in all views.
 */
#include "renderers/AirwayRenderer.h"

#include "foundation/geo/geodesy.h"
#include "foundation/math/angles.h"
#include "foundation/text/utf8.h"
#include "map2d/Map2D.h"
#include "map2d/view/pixels.h"
#include "renderers/base/fixes.h"

using namespace irr;

constexpr double airwaysUpTo = 30;  // zoom measure
// A screen 1000 pixels wide gives 4.4 pixels before rounding, and the glow of a selected leg is
// four times the rounded width.
constexpr double thicknessPerScreenWidth = 0.00442715;
constexpr int glowPerThickness = 4;

// Goes by the first letter alone. An empty name gets the grey of the last case.
static video::SColor getAirwayColour(const AirwayElement& airway) {
    if (airway.name.starts_with('T') || airway.name.starts_with('Q')) return 0xff3c96e1;  // area navigation
    return airway.name.starts_with('I') ? 0xffcdaa78 : 0xff606060;
}

AirwayRenderer::AirwayRenderer(Context& context)
    : ElementRenderer(context),
      glow_(painter_.load("glow")),
      line_(painter_.load("airway")),
      arrow_(painter_.load("onedir")) {}

bool AirwayRenderer::isPotentiallyRenderable(int, Map2D& map, const ElementInfo& info) {
    return map.currentDegAreaOverScreenArea() <= airwaysUpTo && map.getOptions().airways &&
           isOnShownLevel(readKindInfo(info), map.getOptions());
}

void AirwayRenderer::render2D(const IChartElement& element, Map2D& map, int id, bool grid, bool selected) {
    if (!isPotentiallyRenderable(id, map, getInfo(element)) || !drawn_.shallDraw(map, id, selected)) return;
    const auto& airway = as<AirwayElement>(element);
    const int thickness = roundToPixel(thicknessPerScreenWidth * painter_.screen.Width);
    const core::line2df leg(map.calcScreenCoordinatesf32(airway.start, grid),
                            map.calcScreenCoordinatesf32(airway.end, grid));
    // The glow is drawn first so that the line itself stays visible on top of it.
    if (selected) map.drawLine(leg, glow_, ElementPainter::white, 0.5f, glowPerThickness * thickness, false);
    map.drawLine(leg, line_, getAirwayColour(airway), 0.5f, thickness, airway.oneDirection);
}

bool AirwayRenderer::isMouseOver2D(Map2D& map, const IChartElement& element, int id, core::vector2di point) {
    const auto& airway = as<AirwayElement>(element);
    return isPotentiallyRenderable(id, map, getInfo(element)) &&
           map.isMouseOverLine({toFloat(map.calcScreenCoordinates(airway.start, false)),
                                toFloat(map.calcScreenCoordinates(airway.end, false))},
                               point);
}

void AirwayRenderer::renderSketch(const IChartElement& element, const core::recti& area) {
    const auto& airway = as<AirwayElement>(element);
    const double bearingDeg = calcBearing2(airway.start, airway.end);
    // Half the length of the line. On a screen of 1920 by 1080 with an area of 300 by 200 it is
    // the least of 216, 150 and 100, so the line is at most 200 long and 10 wide.
    const int half = std::min({std::min(painter_.screen.Width, painter_.screen.Height) / 5,
                               area.getWidth() / 2, area.getHeight() / 2});
    const double angle = -bearingDeg / degreesPerRadian;
    // Screen y grows downwards. A bearing of 0 gives the offset (0, half) and one of 90 gives
    // (-half, 0), and as the line reaches equally far both ways it lies true to its bearing with
    // north up.
    const core::vector2di toEnd(static_cast<int>(std::sin(angle) * half),
                                static_cast<int>(std::cos(angle) * half));
    const core::vector2di centre = area.getCenter();
    painter_.drawLine(line_, centre - toEnd, centre + toEnd, half / 10, getAirwayColour(airway));
    // A bearing of 90 degrees leaves the arrow's picture unturned.
    if (airway.oneDirection)
        painter_.draw(arrow_, centre, {half, half}, {0.5f, 0.5f}, getAirwayColour(airway),
                      static_cast<float>(90 - bearingDeg));
}

AirwayRenderer::Titles AirwayRenderer::getTitles(const IChartElement& element, const units::UnitConverter&) {
    return {convertUtf8ToWString(as<AirwayElement>(element).name), L"Airway"};
}
