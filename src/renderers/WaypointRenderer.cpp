/*
 * Draws waypoints on the 2D map and in the 3D view, decides which of them appear, and supplies
 * their texts for lists. On the map, isPotentiallyRenderable feeds the kind flags and the zoom
 * measure into the static shallDrawWaypoint; render2D and isMouseOver2D ask it again, so drawing
 * and tapping follow one rule. The 3D view has a rule of its own, without a zoom limit. The
 * current 2D style selects the reporting point picture, the symbol scale and the label colours.
 */
#include "renderers/WaypointRenderer.h"

#include "foundation/text/utf8.h"
#include "map2d/Map2D.h"
#include "renderers/base/fixes.h"
#include "view3d/Map3D.h"

using namespace irr;

namespace {

// What one 2D style sets for a waypoint: the look of a fix, and a label colour that replaces the
// usual one for reporting points.
struct WaypointStyle {
    FixStyle fix;
    u32 reportingPointColor;
};
constexpr WaypointStyle darkWaypoints{{1.0f, 0xffffffff, 1.0f, 0xffc8c8c8, true}, 0xff33f8ff};
constexpr WaypointStyle lightWaypoints{{0.85f, 0xff000102, 0.8f, 0xffc8c8c8, false}, 0xff0012b4};

constexpr float waypointScale = 0.75f, waypointHighlightScale = 2;
constexpr u32 waypointBox3D = 0xff646464;

// Zoom measures
constexpr double waypointsUpTo = 15, allWaypointsUpTo = 0.3, reportingPointsBelow = 1,
                 allIdentifiersUpTo = 0.075;

}  // namespace

WaypointRenderer::WaypointRenderer(Context& context)
    : ElementRenderer(context),
      waypoint_(painter_.load("waypoint")),
      darkReportingPoint_(painter_.load("reppoint")),
      lightReportingPoint_(painter_.load("icaoRP")) {}

WaypointRenderer::Picture WaypointRenderer::getSymbol(const WaypointElement& waypoint) const {
    if (!waypoint.reportingPoint) return waypoint_;
    return painter_.getStyle2D() == Dark ? darkReportingPoint_ : lightReportingPoint_;
}

bool WaypointRenderer::shallDrawWaypoint(int id, bool target, unsigned flags, const MapSwitches& options,
                                         double zoomMeasure) {
    if (id < 0) return true;  // the user's own
    // Comes before the target test, so even the target vanishes above 15. A negative id has
    // already passed and has no zoom limit.
    if (zoomMeasure > waypointsUpTo) return false;
    if (target) return true;
    // At a measure of 0.5 a public reporting point counts as near, since 0.5 is below 1, and is
    // drawn whatever airways are shown. Another public waypoint is not near there, as 0.5 exceeds
    // 0.3, and depends on isOnShownAirway.
    const bool isNear = zoomMeasure <= allWaypointsUpTo ||
                        ((flags & WaypointElement::reportingPointBit) && zoomMeasure < reportingPointsBelow);
    if (isNear) return flags & (WaypointElement::airwaysBit | WaypointElement::publicBit);
    return isOnShownAirway(flags, options);
}

bool WaypointRenderer::isPotentiallyRenderable(int id, Map2D& map, const ElementInfo& info) {
    return shallDrawWaypoint(id, isTarget(id), readKindInfo(info), map.getOptions(),
                             map.currentDegAreaOverScreenArea());
}

void WaypointRenderer::render2D(const IChartElement& element, Map2D& map, int id, bool grid, bool selected) {
    const auto& waypoint = as<WaypointElement>(element);
    const ChartPosition position = waypoint.position;
    if (!isPotentiallyRenderable(id, map, getInfo(element)) || !map.isInside(position, 0, 0, grid)) return;

    const WaypointStyle& style = painter_.getStyle2D() == Dark ? darkWaypoints : lightWaypoints;
    const float scale = style.fix.symbolScale * waypointScale;
    // The highlight goes first, so that the symbol lies on top of it.
    if (selected)
        painter_.drawHighlight(map.calcScreenCoordinates(position, grid),
                               waypointHighlightScale * map.getSymbolSize());
    if (waypoint.isPublic) map.drawSingleMapElement(getSymbol(waypoint), position, grid, scale);
    // The lock is asked for unpublished waypoints too, because it stands left of the ||.
    if (map.handleOneTimeRenderLock(id, selected) || !waypoint.isPublic) return;

    const bool isImportant = waypoint.reportingPoint || waypoint.usedByAirways || isTarget(id);
    // At 0.2 a public waypoint without airways has its symbol but no identifier, since 0.2 is
    // above 0.075. Reporting points, airway fixes and the target keep theirs.
    if (!isImportant && map.currentDegAreaOverScreenArea() > allIdentifiersUpTo) return;
    LabelLook look = style.fix.getLabelLook();
    if (waypoint.reportingPoint) look.color = style.reportingPointColor;
    const float side = scale * map.getSymbolSize();
    map.addRGDText(convertUtf8ToWString(waypoint.identifier), {position, 0, side, side}, look);
}

bool WaypointRenderer::isMouseOver2D(Map2D& map, const IChartElement& element, int id,
                                     core::vector2di point) {
    // Half the full symbol size, without waypointScale, so the area for tapping is larger than the
    // drawn symbol.
    return isPotentiallyRenderable(id, map, getInfo(element)) &&
           isOverSymbol(map, element.getPosition(), point, map.getSymbolSize() / 2);
}

int WaypointRenderer::getSelectPriority(const IChartElement& element) {
    return as<WaypointElement>(element).isPublic ? 102310 : 101910;
}

bool WaypointRenderer::isPotentiallyRenderable3D(int id, Map3D& map, const ElementInfo& info) {
    const unsigned flags = readKindInfo(info);
    // The target needs no public bit. Others need it in any case, and a shown airway as well
    // unless standAlone is set.
    return isTarget(id) || ((flags & WaypointElement::publicBit) &&
                            (map.getOptions().standAlone || isOnShownAirway(flags, map.getOptions())));
}

void WaypointRenderer::render3D(const IChartElement& element, Map3D& map, int id) {
    if (isPotentiallyRenderable3D(id, map, getInfo(element))) addFixLabel(element, map, waypointBox3D);
}

void WaypointRenderer::renderSketch(const IChartElement& element, const core::recti& area) {
    painter_.drawSketchSymbol(getSymbol(as<WaypointElement>(element)), area);
}

std::string WaypointRenderer::getSelectionListLabel(const IChartElement& element,
                                                    const units::UnitConverter&) {
    return "WPT: " + as<WaypointElement>(element).identifier;
}

WaypointRenderer::Titles WaypointRenderer::getTitles(const IChartElement& element,
                                                     const units::UnitConverter&) {
    return {convertUtf8ToWString(as<WaypointElement>(element).identifier), L"Waypoint"};
}
