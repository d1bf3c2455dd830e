/*
 * Draws airports on the 2D map, in the 3D view and in lists, and decides which of them show. On
 * the map, isPotentiallyRenderable judges by flags, zoom and options, and shallDrawAirport adds a
 * test that needs the element itself. render2D then picks between the style's symbol and a diagram
 * of the runways, and render2DText puts the identifier over diagrams. The 3D view shares the
 * option rules but has no zoom limit; there a distance in metres decides whether runway models are
 * drawn.
 */
#include "renderers/airport/AirportRenderer.h"

#include "charts/elements/airport/runways.h"
#include "charts/frequencyText.h"
#include "foundation/geo/units.h"
#include "foundation/text/utf8.h"
#include "map2d/Map2D.h"
#include "renderers/airport/airportTexts.h"
#include "shell/Context.h"
#include "view3d/Map3D.h"

using namespace irr;

namespace {

// Zoom measures
constexpr double untoweredUpTo = 55, fullSizeUpTo = 15, diagramsBelow = 0.1;

// In multiples of the map's symbol size, and then of the airport's
constexpr double airportScale = 1.1, tapScale = 1.3;
// With a symbol size of 40 on a near map the airport's side is 44, so its highlight measures 110
// and a diagram needs a radius above 66.
constexpr double airportHighlightScale = 2.5, smallestDiagramScale = 1.5;
constexpr int closedDiagramScale = 2;  // the identifier hides its middle

constexpr double labelAngleDeg = 80, weatherAngleDeg = 270;
constexpr u32 toweredBox = 0xff0f4888, untoweredBox = 0xff882858, rasterBox = 0xff404040;

constexpr double runwayModelsBelowMetres = 14000;
constexpr u32 airportBox3D = 0xffc8c8c8;

/// `flags` are those of readKindInfo(), the options those of either map.
bool isAirportWanted(unsigned flags, const auto& options) {
    const auto is = [flags](unsigned bit) { return (flags & bit) != 0; };
    using Airport = AirportElement;
    // Both bits are needed: a heliport that also has a runway does not depend on this option here.
    if (is(Airport::heliportBit) && is(Airport::noRunwayBit) && !options.heliports) return false;
    if (is(Airport::privateBit) && !options.privateAirports) return false;
    // A tower outweighs gliding: such a site stays even with the glider option off.
    if (is(Airport::gliderBit) && !is(Airport::toweredBit) && !options.glider) return false;
    return !is(Airport::closedBit) || options.closed;
}

bool isAirportShown(bool target, unsigned flags, const Map2D& map) {
    // Comes before the target is looked at, so above 55 even an untowered target is hidden.
    // Towered airports have no such limit.
    if (map.currentDegAreaOverScreenArea() > untoweredUpTo && !(flags & AirportElement::toweredBit))
        return false;
    return target || isAirportWanted(flags, map.getOptions());
}

double getBaseSize(const Map2D& map) {
    // At a measure of 20 a symbol size of 40 becomes 20, from which getSymbolSide makes 22.
    return map.getSymbolSize() * (map.currentDegAreaOverScreenArea() > fullSizeUpTo ? 0.5 : 1);
}

int getSymbolSide(const Map2D& map) { return static_cast<int>(getBaseSize(map) * airportScale); }

/// Whether its runways reach well beyond its symbol.
bool isDrawnAsDiagram(const AirportElement& airport, const Map2D& map, bool grid) {
    const AirportSketch* const sketch = airport.getSketch();
    if (!sketch || map.currentDegAreaOverScreenArea() >= diagramsBelow) return false;
    // Measured on the screen, from the airport to the east point of its sketch, so a large airport
    // turns into a diagram earlier than a small one while zooming in.
    const float radius = map.calcScreenCoordinatesf32(sketch->getEastPoint(), grid)
                             .getDistanceFrom(map.calcScreenCoordinatesf32(airport.position, grid));
    return radius > smallestDiagramScale * getSymbolSide(map);
}

void drawIdentifier(const AirportElement& airport, Map2D& map, bool grid) {
    if (airport.identifier.empty()) return;
    const u32 box = hasRaster(map) ? rasterBox : airport.towered ? toweredBox : untoweredBox;
    // Off the grid the text is drawn directly at the centre. On the grid it is added as a label,
    // and left out if the position lies outside the projection's bounds.
    if (!grid)
        map.drawText(airport.identifier, map.calcScreenCoordinates(airport.position, grid),
                     ElementPainter::white, {0.5f, 0.5f}, box);
    else if (map.getProjection(grid).getBounds().contains(airport.position))  // in a tile it would be turned
        map.addRGDText(convertUtf8ToWString(airport.identifier),
                       {.anchor = airport.position, .side = LabelPlace::Side::None},
                       {.backgroundColor = box, .withBackground = true});
}

}  // namespace

AirportRenderer::AirportRenderer(Context& context) : ElementRenderer(context) {}

// Asked anew at each draw, so a change of the 2D style takes effect without rebuilding anything.
const AirportRenderer::IStyle& AirportRenderer::getStyle() const {
    if (painter_.getStyle2D() == Dark) return darkStyle_;
    return lightStyle_;
}

// On the map

bool AirportRenderer::shallDrawAirport(bool target, const Map2D& map, const AirportElement& airport) {
    const bool hasOnlyAPad =
        airport.heliport && airport.runways.size() == 1 && airport.runways[0].lengthFt <= longestPadFt;
    // isPotentiallyRenderable does not look at the length of runways, so it may let through a lone
    // pad that is refused here. For the target the pad does not matter.
    return isAirportShown(target, readKindInfo(getInfo(airport)), map) &&
           (target || !hasOnlyAPad || map.getOptions().heliports);
}

bool AirportRenderer::isPotentiallyRenderable(int id, Map2D& map, const ElementInfo& info) {
    return isAirportShown(isTarget(id), readKindInfo(info), map);
}

void AirportRenderer::render2D(const IChartElement& element, Map2D& map, int id, bool grid, bool selected) {
    const auto& airport = as<AirportElement>(element);
    const bool target = isTarget(id);
    if (!shallDrawAirport(target, map, airport)) return;

    const IStyle& style = getStyle();
    // The lock is asked once, after the visibility test, and its answer travels in the job, so
    // that weather, runways and label agree.
    const RunwayLayer::Job job{airport, map, grid, style, !map.handleOneTimeRenderLock(id, selected)};
    const core::vector2di centre = map.calcScreenCoordinates(airport.position, grid);
    const int side = getSymbolSide(map);
    const double anchorSide = side;
    // A private airport can show its weather, though it gets no label below.
    if (job.withLabels && weather_.hasRenderableWeather(id))
        map.addRGDCallback(weather_, id, {airport.position, weatherAngleDeg, anchorSide, anchorSide},
                           core::dimension2du(side, side));
    // Selection goes before the target: a selected target gets the highlight but no centre lines.
    // Either is drawn ahead of the airport, which therefore lies on top.
    if (selected)
        painter_.drawHighlight(centre, airportHighlightScale * side);
    else if (target)
        runways_.drawCentreLines(job);

    if (isDrawnAsDiagram(airport, map, grid)) {
        pieces_.drawDisc(airport.towered, std::ranges::any_of(airport.runways, isHard), centre, side);
        // render2DText skips selected airports, so the identifier is drawn here instead. The
        // runways and the closed sign are left out.
        if (selected) return drawIdentifier(airport, map, grid);
        runways_.drawRunways(job);
        return pieces_.drawClosedSign(airport, centre, closedDiagramScale * side);
    }
    style.render2DIcon(airport, centre, side);
    if (!job.withLabels || airport.isPrivate) return;
    map.addRGDText(convertUtf8ToWString(createAirportLabel(airport, map.currentDegAreaOverScreenArea())),
                   {airport.position, labelAngleDeg, anchorSide, anchorSide}, style.getLabelLook(airport));
}

void AirportRenderer::render2DText(const IChartElement& element, Map2D& map, int id, bool grid,
                                   bool selected) {
    const auto& airport = as<AirportElement>(element);
    // Repeats the conditions of render2D's diagram branch, so that no identifier appears over a
    // plain symbol.
    if (!selected && shallDrawAirport(isTarget(id), map, airport) && isDrawnAsDiagram(airport, map, grid))
        drawIdentifier(airport, map, grid);
}

bool AirportRenderer::isMouseOver2D(Map2D& map, const IChartElement& element, int id, core::vector2di point) {
    const auto& airport = as<AirportElement>(element);
    // With a symbol size of 40 on a near map this passes 40 * 1.3 / 2 = 26, a little more than the
    // 22 of half the drawn side.
    return shallDrawAirport(isTarget(id), map, airport) &&
           isOverSymbol(map, airport.position, point, getBaseSize(map) * tapScale / 2);
}

int AirportRenderer::getSelectPriority(const IChartElement& element) {
    return as<AirportElement>(element).towered ? 102530 : 102520;
}

// In the 3D view

bool AirportRenderer::isPotentiallyRenderable3D(int id, Map3D& map, const ElementInfo& info) {
    // Unlike on the map, an untowered target shows at any zoom, and a lone pad is not sorted out
    // by its length.
    return isTarget(id) || isAirportWanted(readKindInfo(info), map.getOptions());
}

void AirportRenderer::render3D(const IChartElement& element, Map3D& map, int id) {
    const auto& airport = as<AirportElement>(element);
    if (!isPotentiallyRenderable3D(id, map, getInfo(element))) return;
    const std::optional<double> distance = getDistanceInView(map, airport.position);
    // Without a distance neither the runways nor the label are drawn.
    if (!distance) return;
    // Without an elevation there is no telling where the runways and the foot of the label lie.
    const bool hasElevation = airport.elevationFt != AirportElement::unknownElevation;
    if (hasElevation && *distance < runwayModelsBelowMetres)
        for (const Runway& runway : airport.runways) model_.draw(airport, runway, map);

    const std::string label = airport.getIndicatedLabel(false, *painter_.context.unitConverter);
    if (label.empty()) return;
    const video::SColor text = ElementPainter::black, box = airportBox3D;
    // With an unknown elevation the product has no meaning; hasElevation tells the map so.
    map.renderLabel(label, airport.position, map.getAltitude(), airport.elevationFt * metresPerFoot, 0,
                    hasElevation, &text, true, &box, *distance);
}

// In lists

void AirportRenderer::renderSketch(const IChartElement& element, const core::recti& area) {
    sketcher_.draw(as<AirportElement>(element), area);
}

std::string AirportRenderer::getSelectionListLabel(const IChartElement& element,
                                                   const units::UnitConverter&) {
    const auto& airport = as<AirportElement>(element);
    return airport.identifier.empty() ? airport.name : airport.identifier;
}

std::vector<std::string> AirportRenderer::getSelectionListDetails(const IChartElement& element,
                                                                  const units::UnitConverter&,
                                                                  bool withName) {
    const auto& airport = as<AirportElement>(element);
    if (airport.comFrequencies.empty()) return {};
    const auto& [station, frequencies] = findBestFrequencyForIndication(airport);
    // Without an identifier getSelectionListLabel already shows the name, so it is not repeated
    // here.
    if (withName && !airport.identifier.empty() && !airport.name.empty())
        return {airport.name, station, formatFrequencies(frequencies)};
    return {station, formatFrequencies(frequencies)};
}

AirportRenderer::Titles AirportRenderer::getTitles(const IChartElement& element,
                                                   const units::UnitConverter&) {
    const auto& airport = as<AirportElement>(element);
    Titles titles{convertUtf8ToWString(createAirportTitle(airport)), {}};
    // findBestFrequencyForIndication is asked just when there are frequencies; otherwise the
    // subtitle stays empty.
    if (!airport.comFrequencies.empty()) {
        const auto& [station, frequencies] = findBestFrequencyForIndication(airport);
        titles.subtitle = convertUtf8ToWString(formatFrequencies(frequencies) + " " + station + "\n");
    }
    return titles;
}
