/*
 * Draws ground features such as taxiways, rivers and borders, and tells whether the pointer is on
 * one. A table gives each kind its option, zoom limit, order and colour. isFeatureShown applies it
 * twice: to the info bytes alone, and in isVisible2D to the feature itself, together with its size
 * on the screen. Drawing and picking share outline_: begin() must load the feature before its box
 * is asked for, and the points are projected only once the box has passed, so hidden features are
 * spared that.
 */
#include "renderers/GroundGeometryRenderer.h"

#include <algorithm>
#include <cmath>

#include "charts/elements/GroundGeometryElement.h"
#include "foundation/Member.h"
#include "foundation/geo/geodesy.h"
#include "foundation/standsInOrder.h"
#include "graphics/drawing/Drawer2D.h"
#include "map2d/Map2D.h"
#include "map2d/view/pixels.h"

using namespace irr;

namespace {

using Feature = GroundGeometryElement;

struct KindLook {
    Feature::Kind kind;
    int featurePriority;               // higher ones lie beneath
    Member<MapSwitches, bool> option;  // null: none is needed
    double shownUpTo;                  // zoom measure
    u32 colour;
};

constexpr double airportsUpTo = 0.085, bordersUpTo = 11;
// byStyle is no colour to draw with. It marks the kinds for which getColour turns to ggeStyle
// before it reaches the table.
constexpr u32 borderColour = 0xffff00ff, byStyle = 0;

/// A border that follows something else is also shown for being a border.
constexpr KindLook kindLooks[Feature::UNSPECIFIED + 1] = {
    {Feature::TAXIWAY_LIGHTED, 9, &MapSwitches::taxiways, airportsUpTo, 0xff323232},
    {Feature::TAXIWAY, 9, &MapSwitches::taxiways, airportsUpTo, 0xff323232},
    {Feature::TAXIWAY_CLOSED, 11, &MapSwitches::taxiways, airportsUpTo, 0xff9b4b4b},
    {Feature::APRON_LIGHTED, 10, &MapSwitches::taxiways, airportsUpTo, 0xff191919},
    {Feature::APRON, 10, &MapSwitches::taxiways, airportsUpTo, 0xff191919},
    {Feature::APRON_CLOSED, 11, &MapSwitches::taxiways, airportsUpTo, 0xff9b4b4b},
    {Feature::TERMINAL, 8, &MapSwitches::taxiways, airportsUpTo, 0xffc8c8c8},
    {Feature::HELIPAD, 6, &MapSwitches::taxiways, airportsUpTo, 0xffffffff},
    {Feature::HANGAR, 8, &MapSwitches::taxiways, airportsUpTo, 0xffc8c8c8},
    {Feature::HIGHWAY, 17, &MapSwitches::highways, 4.21, 0xff593721},
    {Feature::RAILWAY, 18, &MapSwitches::railways, 0.44, 0xffffffff},
    {Feature::RIVER, 20, &MapSwitches::water, 27, byStyle},
    {Feature::COASTLINE, 19, &MapSwitches::coastlines, 12, 0xdc000000},
    {Feature::LAKE, 20, &MapSwitches::water, 27, byStyle},
    {Feature::BORDER, 12, &MapSwitches::countryborders, bordersUpTo, borderColour},
    {Feature::BORDER_HIGHWAY, 13, &MapSwitches::highways, bordersUpTo, borderColour},
    {Feature::BORDER_RAILWAY, 14, &MapSwitches::railways, bordersUpTo, borderColour},
    {Feature::BORDER_RIVER, 16, &MapSwitches::water, bordersUpTo, borderColour},
    {Feature::BORDER_COASTLINE, 15, &MapSwitches::coastlines, bordersUpTo, borderColour},
    {Feature::RUNWAY, 7, &MapSwitches::taxiways, airportsUpTo, 0xff000000},
    {Feature::UNSPECIFIED, 30, nullptr, airportsUpTo, 0xff000000},
};
// The table is indexed with the kind itself, so a new kind needs its row at the same place as in
// the enumeration, and UNSPECIFIED has to remain the last.
static_assert(standsInOrder(kindLooks, &KindLook::kind));

// One row for each 2D style, indexed by getStyle2D(). The third has the second's water colour at a
// quarter of the opacity.
constexpr struct {
    u32 water, highway;
} ggeStyle[IChartElementRenderer::styleCount] = {
    {0xff00326c, 0xff593721}, {0xffa1cfe6, 0xffff0000}, {0x40a1cfe6, 0xffff0000}};

constexpr u32 coastWithoutTerrain = 0xdc808080;
constexpr u32 selectedWater = 0xd2ff8000, selectedLand = 0xa0ff8000, selectedRim = 0x60ff8000;

// The zoom measure grows as the map is zoomed out, so these are the farthest views in which brooks
// and ponds are shown and features can be picked.
constexpr double brooksUpTo = 0.085, pondsUpTo = 0.0875, tappedUpTo = 0.0085;
constexpr double smallestWaterShare = 0.0001, smallestAreaShare = 0.000004;  // of the view, or the screen
constexpr std::size_t mostTappedPoints = 2000;

constexpr float rimWidth = 3, rimRepeatsPerPixel = 0.01f, lineRepeatsPerPixel = 0.05f;

bool isKnownFeature(int kind) { return kind >= 0 && kind <= Feature::UNSPECIFIED; }
// This and the next two rely on the order of the enumeration. A negative kind would pass here, so
// the kind must be known to be valid.
bool isPaved(int kind) { return kind <= Feature::APRON_CLOSED || kind == Feature::RUNWAY; }
// The range takes in COASTLINE, which stands between the two.
bool isWaterFeature(int kind) { return kind >= Feature::RIVER && kind <= Feature::LAKE; }
bool isBorder(int kind) { return kind >= Feature::BORDER && kind <= Feature::BORDER_COASTLINE; }

// An unknown kind is never drawn, but its priority may still be asked for. It then counts with its
// own number instead of reading outside the table.
int getFeaturePriority(int kind) { return isKnownFeature(kind) ? kindLooks[kind].featurePriority : kind; }

/// What can be told without the outline. `flags` are those of the last info byte; a size of 0 is unknown.
bool isFeatureShown(int kind, unsigned flags, double sizeSquareMetres, const Map2D& map) {
    // Has to come before the table is indexed.
    if (!isKnownFeature(kind)) return false;
    const KindLook& look = kindLooks[kind];
    const MapOptions& options = map.getOptions();
    const double zoomMeasure = map.currentDegAreaOverScreenArea();
    // The test for null comes first because UNSPECIFIED has no option, and a null member pointer
    // must not be applied.
    const bool isWanted = !look.option || options.*look.option || (isBorder(kind) && options.countryborders);
    if (!isWanted || zoomMeasure > look.shownUpTo) return false;
    if (!isWaterFeature(kind)) return true;

    // A river stored as a line without a width, which is hidden much earlier than other rivers
    // when zooming out.
    const bool isBrook =
        kind == Feature::RIVER && (flags & Feature::lineBit) && (flags & Feature::noWidthBit);
    if (isBrook && zoomMeasure > brooksUpTo) return false;
    if ((flags & Feature::smallBit) && zoomMeasure > pondsUpTo) return false;
    // In a view of 100 square kilometres, water needs at least 10,000 square metres. Water of
    // unknown size is kept.
    return sizeSquareMetres == 0 || sizeSquareMetres >= smallestWaterShare * map.getView().getViewArea();
}

// In metres, for lines without a width code.
int getFallbackWidth(int kind) { return kind == Feature::RAILWAY ? 1 : kind == Feature::HIGHWAY ? 12 : 20; }

/// True to scale, between the thinnest line that can be seen and a small part of the panel.
float getLineWidth(const Feature& feature, const Map2D& map) {
    constexpr double thinnest = 1.5, lowestLimit = 2;  // with its soft edges it inks one pixel
    // The code counts tenths of a metre and the division drops the rest: 125 gives 12 metres.
    const int metres = feature.getWidthCode() ? feature.getWidthCode() / 10 : getFallbackWidth(feature.kind);
    const double pixels = metres / (map.getProjection(false).getLatPerPixel() * metresPerDegree);
    // In a view 1000 pixels high, lines end at 3 pixels and borders at 6. A line of 20 metres at 4
    // metres per pixel would take 5, so a river gets 3 and a border 5. In a view 500 pixels high,
    // the 1.5 for other lines is raised to lowestLimit. The thinnest width is applied after
    // rounding, so 1.2 pixels become 1.5 rather than 1.
    const double limit = map.getView().getHeight() * (isBorder(feature.kind) ? 0.006 : 0.003);
    return static_cast<float>(std::max(std::round(std::min(pixels, std::max(limit, lowestLimit))), thinnest));
}

}  // namespace

GroundGeometryRenderer::GroundGeometryRenderer(Context& context)
    : ElementRenderer(context), helipad_(painter_.load("helipad")), rail_(painter_.load("rail")) {}

// Subtracting turns the order round: a taxiway gets 291 and lies above an apron with 290.
int GroundGeometryRenderer::getPriority(const IChartElement& element) {
    return 300 - getFeaturePriority(as<Feature>(element).kind);
}

// A runway gets 102053 and a river 378, so where both are under the pointer the numbers are far
// apart, whatever the drawing order.
int GroundGeometryRenderer::getSelectPriority(const IChartElement& element) {
    const int kind = as<Feature>(element).kind;
    const bool mattersToPilots =
        (kind >= 0 && kind <= Feature::HANGAR) || kind == Feature::RUNWAY || isBorder(kind);
    return (mattersToPilots ? 102060 : 398) - getFeaturePriority(kind);
}

// The last info byte holds the kind in the bits of kindMask and the flags in others. A size byte
// of 0 is passed on as unknown instead of being converted.
bool GroundGeometryRenderer::isPotentiallyRenderable(int, Map2D& map, const ElementInfo& info) {
    return isFeatureShown(info[2] & Feature::kindMask, info[2], info[1] ? ggeByteToArea(info[1]) : 0, map);
}

// boxPixels is the area of the projected box. On a screen of 1920 by 1080, water needs more than
// 207 pixels and other areas at least 8.3, while other lines have no such limit. A width code of 0
// gives a size of 0, which counts as unknown.
bool GroundGeometryRenderer::isVisible2D(const Feature& feature, const Map2D& map, double boxPixels) const {
    const double size = double{Feature::squareMetresPerWidthCode} * feature.getWidthCode();
    if (!isFeatureShown(feature.kind, getInfo(feature)[2], size, map)) return false;
    const double screenPixels = painter_.screen.getArea();
    if (isWaterFeature(feature.kind) && boxPixels <= smallestWaterShare * screenPixels) return false;
    return feature.geotype != Feature::AREA || boxPixels >= smallestAreaShare * screenPixels;
}

// The special cases must come before the table, which has no usable colour for rivers and lakes.
// The kind must be a known one, which render2D ensures by calling isVisible2D first.
video::SColor GroundGeometryRenderer::getColour(const Feature& feature, const Map2D& map,
                                                bool selected) const {
    const int kind = feature.kind;
    if (selected) return isWaterFeature(kind) ? selectedWater : selectedLand;
    if (kind == Feature::RIVER || kind == Feature::LAKE) return ggeStyle[painter_.getStyle2D()].water;
    if (kind == Feature::HIGHWAY && feature.geotype != Feature::AREA)
        return ggeStyle[painter_.getStyle2D()].highway;
    if (kind == Feature::COASTLINE && !map.getOptions().terrainEnable) return coastWithoutTerrain;
    return kindLooks[kind].colour;
}

/// Null is plain white.
GroundGeometryRenderer::Picture GroundGeometryRenderer::getTexture(const Feature& feature,
                                                                   bool selected) const {
    // A selected feature loses its picture, even a helipad, so that the highlight is one even
    // colour.
    if (selected) return nullptr;
    if (feature.kind == Feature::HELIPAD) return helipad_;
    return feature.kind == Feature::RAILWAY || isBorder(feature.kind) ? rail_ : nullptr;
}

void GroundGeometryRenderer::render2D(const IChartElement& element, Map2D& map, int id, bool grid,
                                      bool selected) {
    const auto& feature = as<Feature>(element);
    outline_.begin(feature, map.getProjection(grid));
    const core::rectf box = outline_.getBox();
    if (!isVisible2D(feature, map, box.getArea()) || !outline_.isBoxInView()) return;
    // Asked last, so only features that would really appear get this far.
    if (!drawn_.shallDraw(map, id, selected)) return;

    const ProjectedOutline::Points& points = outline_.projectPoints();
    const video::SColor colour = getColour(feature, map, selected);
    const Picture texture = getTexture(feature, selected);
    const int kind = feature.kind;
    const bool isArea = feature.geotype == Feature::AREA;

    Drawer2D& drawer = painter_.drawer;
    // The drawer is shared and keeps this value, so it is put back at the end. A return in between
    // would leave it changed for whatever is drawn next.
    const float usualSoftness = drawer.getDefaultPolygonAAValue();
    drawer.setDefaultPolygonAAValue(isPaved(kind) ? 0.25f : 0.33f);
    // Coastlines and borders stay lines even when stored as areas, as a fill would cover the land
    // inside them.
    if (isArea && kind != Feature::COASTLINE && !isBorder(kind)) {
        drawer.drawFilledPolygon(points, colour, box.UpperLeftCorner, box.LowerRightCorner, texture, 1);
        // Drawn after the fill, which would otherwise cover the inner half of the rim.
        if (!Feature::hasNoRim(kind))
            drawer.drawPolygon(points, selected ? selectedRim : ElementPainter::black, rimWidth,
                               rimRepeatsPerPixel, nullptr, true, 0.5f, true);
    } else {
        drawer.drawPolygon(points, colour, getLineWidth(feature, map), lineRepeatsPerPixel, texture, isArea,
                           0.5f, true);
    }
    drawer.setDefaultPolygonAAValue(usualSoftness);
}

bool GroundGeometryRenderer::isMouseOver2D(Map2D& map, const IChartElement& element, int,
                                           core::vector2di point) {
    const auto& feature = as<Feature>(element);
    // Outlines are picked only when zoomed in closely, and very long ones not at all, which bounds
    // the work for one tap.
    if (map.currentDegAreaOverScreenArea() > tappedUpTo || feature.vertices.size() > mostTappedPoints)
        return false;
    outline_.begin(feature, map.getProjection(false));
    if (!isVisible2D(feature, map, outline_.getBox().getArea())) return false;
    // An area is hit anywhere inside, even a coastline or border of which only the line is drawn.
    if (feature.geotype == Feature::AREA) return outline_.contains(point);

    const ProjectedOutline::Points& points = outline_.projectPoints();
    // Tests each stretch between neighbouring points. Starting at 1 means that an outline with one
    // point or none is never hit.
    for (u32 i = 1; i < points.size(); ++i)
        if (map.isMouseOverLine({toFloat(roundToPixel(points[i - 1])), toFloat(roundToPixel(points[i]))},
                                point))
            return true;
    return false;
}
