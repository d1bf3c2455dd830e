/*
 * Puts a radio aid on the map as a tinted symbol with its identifier, in the 3D view as a label
 * and elsewhere as a sketch, and supplies its texts for lists and titles. Drawing and tapping ask
 * the same filter, so a tap finds nothing that the filter hides. The limits come from kind_, while
 * symbol, colours and texts are asked of the derived kind for each element through getLook() and
 * getTexts().
 */
#include "renderers/base/NavaidRenderer.h"

#include "foundation/text/utf8.h"
#include "graphics/drawing/Drawer2D.h"
#include "map2d/Map2D.h"
#include "renderers/base/fixes.h"
#include "renderers/base/texts.h"
#include "view3d/Map3D.h"

using namespace irr;

constexpr double navaidsUpTo = 30;  // zoom measure
constexpr float navaidScale = 0.9f, navaidHighlightScale = 2;

// The measure grows as the map is zoomed out. With an allShownUpTo of 10, a measure of 8 lets all
// pass, 20 only those on shown airways, and 31 only the target of the procedure.
bool NavaidRenderer::isPotentiallyRenderable(int id, Map2D& map, const ElementInfo& info) {
    if (isTarget(id)) return true;
    const double zoomMeasure = map.currentDegAreaOverScreenArea();
    return zoomMeasure <= navaidsUpTo &&
           (zoomMeasure <= kind_.allShownUpTo || isOnShownAirway(readKindInfo(info), map.getOptions()));
}

void NavaidRenderer::render2D(const IChartElement& element, Map2D& map, int id, bool grid, bool selected) {
    const auto& navaid = as<NavaidElement>(element);
    const ChartPosition position = navaid.position;
    if (!isPotentiallyRenderable(id, map, getInfo(element)) || !map.isInside(position, 0, 0, grid)) return;

    const Look look = getLook(element);
    const float scale = navaidScale * look.style.symbolScale;
    // Comes before the symbol, which would otherwise be covered by the highlight.
    if (selected)
        painter_.drawHighlight(map.calcScreenCoordinates(position, grid),
                               navaidHighlightScale * map.getSymbolSize());
    painter_.drawer.setColor(look.tint);
    map.drawSingleMapElement(look.symbol, position, grid, scale, look.aspect);
    // The drawer keeps its colour, so without this the tint would spread to what it draws next.
    painter_.drawer.setColor(ElementPainter::white);

    // The symbol is drawn by now; when the lock answers true, only the label is left out.
    if (map.handleOneTimeRenderLock(id, selected)) return;
    // The label keeps clear of the symbol as drawn: with a symbolScale of 1 and a symbol size of
    // 40, the side is 36 pixels.
    const float side = scale * map.getSymbolSize();
    map.addRGDText(convertUtf8ToWString(navaid.identifier), {position, 0, side, side},
                   look.style.getLabelLook());
}

// The reach leaves out the style's scale, so small symbols are no harder to hit.
bool NavaidRenderer::isMouseOver2D(Map2D& map, const IChartElement& element, int id, core::vector2di point) {
    return isPotentiallyRenderable(id, map, getInfo(element)) &&
           isOverSymbol(map, element.getPosition(), point, map.getSymbolSize() / 2);
}

bool NavaidRenderer::isPotentiallyRenderable3D(int id, Map3D& map, const ElementInfo& info) {
    return isTarget(id) || map.getOptions().standAlone ||
           isOnShownAirway(readKindInfo(info), map.getOptions());
}

void NavaidRenderer::render3D(const IChartElement& element, Map3D& map, int id) {
    if (isPotentiallyRenderable3D(id, map, getInfo(element))) addFixLabel(element, map, kind_.boxColour3D);
}

void NavaidRenderer::renderSketch(const IChartElement& element, const core::recti& area) {
    const Look look = getLook(element);
    // A symbol 20 wide and 10 high gives 0.5. The cast keeps the integers from dividing to 0.
    const double heightShare =
        look.aspect ? static_cast<double>(look.aspect->Height) / look.aspect->Width : 1;
    painter_.drawSketchSymbol(look.symbol, area, ElementPainter::white, heightShare);
}

std::string NavaidRenderer::getSelectionListLabel(const IChartElement& element, const units::UnitConverter&) {
    return getTexts(element).kindInLists + ": " + as<NavaidElement>(element).identifier;
}

std::vector<std::string> NavaidRenderer::getSelectionListDetails(const IChartElement& element,
                                                                 const units::UnitConverter&, bool) {
    return {getTexts(element).tuning};
}

NavaidRenderer::Titles NavaidRenderer::getTitles(const IChartElement& element, const units::UnitConverter&) {
    const auto& navaid = as<NavaidElement>(element);
    return {convertUtf8ToWString(joinIdentifierAndName(navaid.identifier, navaid.name)),
            convertUtf8ToWString(getTexts(element).subtitle)};
}
