/*
 * Draws obstacles on the map and in the 3D view, tinted by how far the aircraft is above their
 * tops. The top stored in the ElementInfo gives a first answer, and the loaded element then gives
 * the final one, both through isObstacleShown. Since visibility and colour depend on altitude, a
 * drawn map goes stale as the aircraft climbs or sinks, and looksDifferent decides when that
 * matters. The two 3D models are shared between obstacles, so the colour has to be set before
 * drawing each one.
 */
#include "renderers/ObstructionRenderer.h"

#include <algorithm>
#include <cmath>
#include <cstdio>

#include "charts/elements/ObstructionElement.h"
#include "charts/elements/altitudeCodes.h"
#include "charts/elements/base/DetailsPage.h"
#include "foundation/geo/geodesy.h"
#include "foundation/geo/units.h"
#include "foundation/text/utf8.h"
#include "graphics/materials/MaterialManager.h"
#include "map2d/Map2D.h"
#include "map2d/view/pixels.h"
#include "shell/Context.h"
#include "view3d/Map3D.h"

using namespace irr;

namespace {

constexpr double obstaclesUpTo = 15;  // zoom measure
constexpr double largestClearanceFt = 1100;
constexpr int smallestHeightFt = 20, largestLowIconFt = 1000;
constexpr double toleratedClimbMetres = 20;  // before the colours on the map are renewed
constexpr double obstacleScale = 0.6, obstacleHighlightScale = 2;
constexpr u32 obstacleSketchColour = 0xff0046ff;

constexpr int smallestKnownHeightFt = 10;  // others reach down to sea level in the 3D view
constexpr float widestModelMetres = 200;
constexpr double smallestSolidAngle = 0.0005;

// Exactly 1000 ft still counts as low. The choice sets both the icon and the 3D model.
bool isHigh(const ObstructionElement& obstacle) { return obstacle.heightAglFt > largestLowIconFt; }

// There is no lower limit: a top above the aircraft gives a negative difference and passes. At
// 1000 m, about 3281 ft, a top at 2200 ft is near enough, with 1081 ft between, and one at 2000 ft
// is not, with 1281 ft.
bool isNearBelow(double altitudeMetres, double topFt) {
    return altitudeMetres / metresPerFoot - topFt <= largestClearanceFt;
}

// The stored altitude decodes to metres, while the tests here compare feet.
double decodeTopFt(const ElementInfo& info) {
    return decode16BitAltitude(readKindInfo(info)) / metresPerFoot;
}

bool showsObstacles(const Map2D& map) {
    return map.getOptions().terrainEnable && map.currentDegAreaOverScreenArea() <= obstaclesUpTo;
}

bool isObstacleShown(const Map2D& map, double altitudeMetres, double topFt) {
    return showsObstacles(map) && (map.getOptions().lowObstacles || isNearBelow(altitudeMetres, topFt));
}

// The 3D view has no zoom limit; render3D drops obstacles that would look too small instead.
bool isObstacleShown(const Map3D& map, double topFt) {
    return map.getOptions().terrain &&
           (map.getOptions().lowObstacles || isNearBelow(map.getAltitude(), topFt));
}

bool isObstacleInView(const Map2D& map, const ObstructionElement& obstacle, bool grid) {
    // With `grid` the projection's extended bounds count, otherwise just what the view shows.
    const GeoBox drawn =
        grid ? map.getProjection(true).getExtendedBounds() : map.getView().getVisibleBounds();
    return isObstacleShown(map, map.getAltitude(), obstacle.topMslFt) && drawn.contains(obstacle.position);
}

// Compares the map as drawn at `tilesAltitude` with how it would look now. Appearing or vanishing
// counts at once, a mere change of colour only after more than 20 m: from 1000 m, a climb to 1015
// m changes nothing but one to 1025 m does. An obstacle hidden at both altitudes does not count,
// however large the climb.
bool looksDifferent(const Map2D& map, double topFt, double tilesAltitude, double currentAltitude) {
    const bool wasShown = isObstacleShown(map, tilesAltitude, topFt);
    if (wasShown != isObstacleShown(map, currentAltitude, topFt)) return true;
    return wasShown && std::abs(currentAltitude - tilesAltitude) > toleratedClimbMetres;
}

}  // namespace

ObstructionRenderer::ObstructionRenderer(Context& context)
    : ElementRenderer(context),
      highIcon_(painter_.load("high_obstruction_white_border")),
      lowIcon_(painter_.load("low_obstruction_white_border")),
      highModel_(context, "high_obstruction"),
      lowModel_(context, "obstruction") {
    // The models wear the same pictures as the map icons. Lighting has to be on, and ECM_NONE set,
    // for the material colours from setColor3D to take effect instead of the vertex colours.
    // Clamping keeps the opposite edge of the picture from bleeding in at the borders, and without
    // culling a model can be seen from both sides.
    for (const auto& [model, icon] : {std::pair(&highModel_, highIcon_), {&lowModel_, lowIcon_}})
        model->changeMaterials([&](video::SMaterial& material) {
            material.MaterialType = context.materialManager->getMaterialType("Alpha");
            material.Lighting = true;
            material.BackfaceCulling = false;
            material.ColorMaterial = video::ECM_NONE;
            material.setTexture(0, icon);
            for (video::SMaterialLayer& layer : material.TextureLayer)
                layer.TextureWrapU = layer.TextureWrapV = video::ETC_CLAMP;
        });
}

// Green rises first, and red fades once green is full, so the scale passes through yellow instead
// of a dark mixture. At 107 m `spare` is 61, which gives red 255 and green 128; at 183.25 m it is
// 137.25, which gives red 128 and green 255. Clamping holds the end colours beyond the scale, also
// for a negative clearance.
video::SColor ObstructionRenderer::calcColor(double clearanceMetres) {
    constexpr double marginMetres = 46, redFadesOverMetres = 91.5, greenRisesOverMetres = 61;
    const auto toChannel = [](double share) {
        return static_cast<u32>(std::clamp(share, 0.0, 1.0) * 255 + 0.5);
    };
    const double spare = clearanceMetres - marginMetres;
    return {255, toChannel(2 - spare / redFadesOverMetres), toChannel(spare / greenRisesOverMetres - 0.5), 0};
}

ObstructionRenderer::Picture ObstructionRenderer::getIcon(const ObstructionElement& obstacle) const {
    return isHigh(obstacle) ? highIcon_ : lowIcon_;
}

bool ObstructionRenderer::isPotentiallyRenderable(int, Map2D& map, const ElementInfo& info) {
    // Rounds to whole feet, as the conversion from stored metres leaves fractions that could tip
    // the comparison at the limit.
    return isObstacleShown(map, map.getAltitude(), std::round(decodeTopFt(info)));
}

void ObstructionRenderer::render2D(const IChartElement& element, Map2D& map, int id, bool grid,
                                   bool selected) {
    const auto& obstacle = as<ObstructionElement>(element);
    if (!isObstacleInView(map, obstacle, grid)) return;
    // Stands before the highlight, so a selected obstacle under 20 ft leaves no mark either.
    // renderEdge2D and will2DMapChange keep to the same limit.
    if (obstacle.heightAglFt < smallestHeightFt) {
        std::printf("Small obstacle: %i Adapt Conversion!!!\n", id);
        return;
    }

    if (selected)
        painter_.drawHighlight(map.calcScreenCoordinates(obstacle.position, grid),
                               obstacleHighlightScale * map.getSymbolSize(), {0.5f, 0.625f});
    drawIcons(obstacle, map, grid, 1, {0.5f, 1},
              calcColor(map.getAltitude() - obstacle.topMslFt * metresPerFoot));
}

/// One ahead is as red as the slopes behind it.
void ObstructionRenderer::renderEdge2D(const IChartElement& element, Map2D& map) {
    const auto& obstacle = as<ObstructionElement>(element);
    // The black shape is 1.5 times as large as the icon, and its anchor lies higher than the foot
    // so that it sticks out all round: with an icon side of 1, it reaches 0.29 above, 0.21 below
    // and 0.25 to either side.
    if (obstacle.heightAglFt >= smallestHeightFt && isObstacleInView(map, obstacle, false))
        drawIcons(obstacle, map, false, 1.5, {0.5f, 0.86f}, ElementPainter::black);
}

/// On the panel they cover those in the chart's tiles, which are turned as a whole.
void ObstructionRenderer::drawIcons(const ObstructionElement& obstacle, const Map2D& map, bool grid,
                                    double scale, core::vector2df anchor, video::SColor colour) const {
    const core::vector2di foot = map.calcScreenCoordinates(obstacle.position, grid);
    const int side = static_cast<int>(obstacleScale * map.getSymbolSize());
    // The offset is added before the point is turned, so the two icons of a group stay side by
    // side relative to the chart. With `grid` there is no turning here, neither of the point nor
    // of the icon.
    const auto drawIcon = [&](int offset, int width) {
        const core::vector2di point(foot.X + offset, foot.Y);
        painter_.draw(getIcon(obstacle), grid ? point : roundToPixel(map.getView().turn(toFloat(point))),
                      {static_cast<int>(scale * width), static_cast<int>(scale * side)}, anchor, colour,
                      grid ? 0 : static_cast<float>(map.getTopTrack()));
    };
    // A group is two icons of full height and half width, which together fill the place of a
    // single one. A side of 30 gives widths of 15 at offsets of -7 and 7. The offsets do not grow
    // with `scale`, so an enlarged pair keeps its centres.
    if (!obstacle.group) return drawIcon(0, side);
    drawIcon(-side / 4, side / 2);
    drawIcon(side / 4, side / 2);
}

bool ObstructionRenderer::may2DMapPotentiallyChange(Map2D& map, const ElementInfo& info, double tilesAltitude,
                                                    double currentAltitude) {
    // Works from the ElementInfo alone, so the height above ground is not considered;
    // will2DMapChange adds that test once the element is at hand.
    return looksDifferent(map, decodeTopFt(info), tilesAltitude, currentAltitude);
}

bool ObstructionRenderer::will2DMapChange(Map2D& map, const IChartElement& element, double tilesAltitude,
                                          double currentAltitude) {
    const auto& obstacle = as<ObstructionElement>(element);
    // Obstacles under 20 ft are not drawn, so no change of altitude can alter the map on their
    // account.
    return obstacle.heightAglFt >= smallestHeightFt &&
           looksDifferent(map, obstacle.topMslFt, tilesAltitude, currentAltitude);
}

bool ObstructionRenderer::isMouseOver2D(Map2D& map, const IChartElement& element, int,
                                        core::vector2di point) {
    const auto& obstacle = as<ObstructionElement>(element);
    if (!isObstacleShown(map, map.getAltitude(), obstacle.topMslFt) || !isInPanel(map, point)) return false;
    const core::vector2di offset = point - map.calcScreenCoordinates(obstacle.position, false);
    const double side = obstacleScale * map.getSymbolSize();
    // The icon stands on its position, so the area reaches up from the foot and not around it: a
    // side of 30 covers 15 pixels to the left and right and 30 upwards. Screen Y grows downwards,
    // hence the negative range.
    return std::abs(offset.X) <= side / 2 && offset.Y >= -side && offset.Y <= 0;
}

bool ObstructionRenderer::isPotentiallyRenderable3D(int, Map3D& map, const ElementInfo& info) {
    return isObstacleShown(map, decodeTopFt(info));
}

// All four colours are set, so that the tint holds whichever part of the lighting reaches a
// surface.
void ObstructionRenderer::setColor3D(SceneModel& model, video::SColor colour) {
    model.changeMaterials([&](video::SMaterial& material) {
        material.AmbientColor = material.DiffuseColor = material.EmissiveColor = material.SpecularColor =
            colour;
    });
}

void ObstructionRenderer::render3D(const IChartElement& element, Map3D& map, int) {
    const auto& obstacle = as<ObstructionElement>(element);
    if (!isObstacleShown(map, obstacle.topMslFt)) return;
    // Empty when the position is not in view, which ends the drawing before any model is touched.
    const std::optional<double> distance = getDistanceInView(map, obstacle.position);
    if (!distance) return;

    const double top = obstacle.topMslFt * metresPerFoot, clearance = map.getAltitude() - top;
    // Below 10 ft the height above ground is taken as unknown, and the top altitude stands in for
    // it. `top - height` is then 0, so the model reaches down to sea level.
    const auto height = static_cast<float>(
        obstacle.heightAglFt >= smallestKnownHeightFt ? obstacle.heightAglFt * metresPerFoot : top);
    const float width = std::min(height, widestModelMetres);
    // Compares the face of the model with the squared slant distance, which avoids a square root.
    // One 100 m high and wide is drawn up to about 4.5 km away; one 300 m high is 200 m wide and
    // is drawn up to about 11 km.
    if (width * height < smallestSolidAngle * (*distance * *distance + clearance * clearance)) return;

    SceneModel& model = isHigh(obstacle) ? highModel_ : lowModel_;
    setColor3D(model, calcColor(clearance));
    const core::vector3df foot =
        ChartPosition2Vector3df(map.getPosition(), obstacle.position, static_cast<float>(top - height));
    // The model measures a metre each way, so the scale is its size in metres. The halves of a
    // group move half a width to either side and just touch; unlike the map icons, they keep their
    // full width.
    const core::vector3df scale(width, height, width), aside(width / 2, 0, 0);
    if (!obstacle.group) return model.draw(map, foot, scale);
    model.draw(map, foot + aside, scale);
    model.draw(map, foot - aside, scale);
}

void ObstructionRenderer::renderSketch(const IChartElement& element, const core::recti& area) {
    // A sketch has no aircraft altitude to go by, so a fixed colour replaces calcColor.
    painter_.drawSketchSymbol(getIcon(as<ObstructionElement>(element)), area, obstacleSketchColour);
}

std::string ObstructionRenderer::getSelectionListLabel(const IChartElement& element,
                                                       const units::UnitConverter& converter) {
    return formatAltitudeWithUnit(as<ObstructionElement>(element).topMslFt, converter) + " MSL";
}

ObstructionRenderer::Titles ObstructionRenderer::getTitles(const IChartElement& element,
                                                           const units::UnitConverter& converter) {
    const auto& obstacle = as<ObstructionElement>(element);
    return {convertUtf8ToWString("Altitude MSL: " + formatAltitudeWithUnit(obstacle.topMslFt, converter) +
                                 " AGL: " + formatAltitudeWithUnit(obstacle.heightAglFt, converter)),
            L"Obstacle"};
}
