#include "renderers/base/NavaidRenderer.h"

#include "foundation/text/utf8.h"
#include "map2d/Map2D.h"
#include "renderers/base/fixes.h"
#include "renderers/base/texts.h"
#include "view3d/Map3D.h"

using namespace irr;

constexpr double navaidsUpTo = 30;  // zoom measure
constexpr float navaidScale = 0.9f, navaidHighlightScale = 2;

bool NavaidRenderer::shallDrawNavaid(bool target, unsigned flags, const MapSwitches& options,
                                     double zoomMeasure) const {
    if (target) return true;
    return zoomMeasure <= navaidsUpTo && (zoomMeasure <= allShownUpTo_ || isOnShownAirway(flags, options));
}

bool NavaidRenderer::isPotentiallyRenderable(int id, Map2D& map, const ElementInfo& info) {
    return shallDrawNavaid(isTarget(id), readKindInfo(info), map.getOptions(),
                           map.currentDegAreaOverScreenArea());
}

void NavaidRenderer::render2D(const IChartElement& element, Map2D& map, int id, bool grid, bool selected) {
    const auto& navaid = as<NavaidElement>(element);
    const ChartPosition position = navaid.position;
    if (!isPotentiallyRenderable(id, map, getInfo(element)) || !map.isInside(position, 0, 0, grid)) return;

    const FixStyle& style = getStyle();
    const float scale = navaidScale * style.symbolScale;
    if (selected)
        painter_.drawHighlight(map.calcScreenCoordinates(position, grid),
                               navaidHighlightScale * map.getSymbolSize());
    drawSymbol(element, map, grid, scale);
    if (map.handleOneTimeRenderLock(id, selected)) return;
    const float side = scale * map.getSymbolSize();
    map.addRGDText(convertUtf8ToWString(navaid.identifier), {position, 0, side, side}, style.getLabelLook());
}

bool NavaidRenderer::isMouseOver2D(Map2D& map, const IChartElement& element, int id, core::vector2di point) {
    return isPotentiallyRenderable(id, map, getInfo(element)) &&
           isOverSymbol(map, element.getPosition(), point, map.getSymbolSize() / 2);
}

bool NavaidRenderer::isPotentiallyRenderable3D(int id, Map3D& map, const ElementInfo& info) {
    return isTarget(id) || map.getOptions().standAlone ||
           isOnShownAirway(readKindInfo(info), map.getOptions());
}

void NavaidRenderer::render3D(const IChartElement& element, Map3D& map, int id) {
    if (isPotentiallyRenderable3D(id, map, getInfo(element))) addFixLabel(element, map, boxColour3D_);
}

NavaidRenderer::Titles NavaidRenderer::getTitles(const IChartElement& element, const units::UnitConverter&) {
    const auto& navaid = as<NavaidElement>(element);
    return {convertUtf8ToWString(joinIdentifierAndName(navaid.identifier, navaid.name)),
            convertUtf8ToWString(getSubtitle(element))};
}
