/*
 * Draws a flag at a mark's position and, when zoomed in far enough, its name beside it. The marks
 * option gates the early test, the drawing and the mouse test alike, so a hidden mark cannot be
 * picked. The flag is drawn on every call that passes the position test, while the name also
 * depends on the render lock and the zoom.
 */
#include "renderers/MarkRenderer.h"

#include "charts/elements/MarkElement.h"
#include "foundation/text/utf8.h"
#include "map2d/Map2D.h"
#include "renderers/base/texts.h"

using namespace irr;

constexpr float flagScale = 0.75f, markHighlightScale = 1.5f;
// Below 0.21 the name is written in full, from 0.21 up to just under 0.3 it goes through
// shortenName, and from 0.3 on the flag stands alone. A measure of 0.25 thus gives a shortened
// name.
constexpr double wholeMarkNamesBelow = 0.21, markNamesBelow = 0.3;
constexpr u32 markTextColour = 0xffc900d0, markBoxColour = 0xffc8c8c8;

MarkRenderer::MarkRenderer(Context& context) : ElementRenderer(context), flag_(painter_.load("flag")) {}

bool MarkRenderer::isPotentiallyRenderable(int, Map2D& map, const ElementInfo&) {
    return map.getOptions().marks;
}

void MarkRenderer::render2D(const IChartElement& element, Map2D& map, int id, bool grid, bool selected) {
    const auto& mark = as<MarkElement>(element);
    if (!map.getOptions().marks || !map.isInside(mark.position, 0, 0, grid)) return;
    // The highlight comes first so that the flag lies on top of it.
    if (selected)
        painter_.drawHighlight(map.calcScreenCoordinates(mark.position, grid),
                               markHighlightScale * map.getSymbolSize());
    map.drawSingleMapElement(flag_, mark.position, grid, flagScale, core::dimension2di(71, 64));

    const double zoomMeasure = map.currentDegAreaOverScreenArea();
    // The lock is asked before the zoom is compared, so it is consulted even when no name will
    // follow.
    if (map.handleOneTimeRenderLock(id, selected) || zoomMeasure >= markNamesBelow) return;
    const double side = flagScale * map.getSymbolSize();
    map.addRGDText(
        convertUtf8ToWString(zoomMeasure < wholeMarkNamesBelow ? mark.name : shortenName(mark.name)),
        {mark.position, 0, side, side},
        {.color = markTextColour, .backgroundColor = markBoxColour, .withBackground = true});
}

bool MarkRenderer::isMouseOver2D(Map2D& map, const IChartElement& element, int, core::vector2di point) {
    return map.getOptions().marks && isOverSymbol(map, element.getPosition(), point, map.getSymbolSize() / 2);
}

void MarkRenderer::renderSketch(const IChartElement&, const core::recti& area) {
    painter_.drawSketchSymbol(flag_, area);
}
