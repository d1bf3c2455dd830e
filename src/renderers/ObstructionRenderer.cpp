#include "renderers/ObstructionRenderer.h"

#include <algorithm>
#include <cmath>
#include <cstdio>

#include "charts/elements/ObstructionElement.h"
#include "charts/elements/altitudeCodes.h"
#include "charts/elements/base/DetailsPage.h"
#include "foundation/geo/aviation.h"
#include "foundation/text/utf8.h"
#include "map2d/Map2D.h"

using namespace irr;

namespace {

constexpr double obstaclesUpTo = 15;  // zoom measure
constexpr double largestClearanceFt = 1100;
constexpr int smallestHeightFt = 20, largestLowIconFt = 1000;
constexpr double toleratedClimbMetres = 20;  // before the colours on the map are renewed
constexpr double obstacleScale = 0.6, obstacleHighlightScale = 2;
constexpr u32 obstacleSketchColour = 0xff0046ff;

bool isNearBelow(double altitudeMetres, double topFt) {
    return altitudeMetres / metresPerFoot - topFt <= largestClearanceFt;
}

double decodeTopFt(const ElementInfo& info) {
    return decode16BitAltitude(readKindInfo(info)) / metresPerFoot;
}

bool showsObstacles(const Map2D& map) {
    return map.getOptions().terrainEnable && map.currentDegAreaOverScreenArea() <= obstaclesUpTo;
}

bool isObstacleShown(const Map2D& map, double altitudeMetres, double topFt) {
    return showsObstacles(map) && (map.getOptions().lowObstacles || isNearBelow(altitudeMetres, topFt));
}

bool looksDifferent(const Map2D& map, double topFt, double tilesAltitude, double currentAltitude) {
    const bool wasShown = isObstacleShown(map, tilesAltitude, topFt);
    if (wasShown != isObstacleShown(map, currentAltitude, topFt)) return true;
    return wasShown && std::abs(currentAltitude - tilesAltitude) > toleratedClimbMetres;
}

}  // namespace

ObstructionRenderer::ObstructionRenderer(Context& context)
    : ElementRenderer(context),
      highIcon_(painter_.load("high_obstruction_white_border")),
      lowIcon_(painter_.load("low_obstruction_white_border")) {}

video::SColor ObstructionRenderer::calcColor(double clearanceMetres) {
    constexpr double marginMetres = 46, redFadesOverMetres = 91.5, greenRisesOverMetres = 61;
    const auto toChannel = [](double share) {
        return static_cast<u32>(std::clamp(share, 0.0, 1.0) * 255 + 0.5);
    };
    const double spare = clearanceMetres - marginMetres;
    return {255, toChannel(2 - spare / redFadesOverMetres), toChannel(spare / greenRisesOverMetres - 0.5), 0};
}

ObstructionRenderer::Picture ObstructionRenderer::getIcon(const ObstructionElement& obstacle) const {
    return obstacle.heightAglFt > largestLowIconFt ? highIcon_ : lowIcon_;
}

bool ObstructionRenderer::isPotentiallyRenderable(int, Map2D& map, const ElementInfo& info) {
    return isObstacleShown(map, map.getAltitude(), std::round(decodeTopFt(info)));
}

void ObstructionRenderer::render2D(const IChartElement& element, Map2D& map, int id, bool grid,
                                   bool selected) {
    const auto& obstacle = as<ObstructionElement>(element);
    const double altitude = map.getAltitude();
    if (!isObstacleShown(map, altitude, obstacle.topMslFt) || !map.isInside(obstacle.position, 0, 0, grid))
        return;
    if (obstacle.heightAglFt < smallestHeightFt) {
        std::printf("Small obstacle: %i Adapt Conversion!!!\n", id);
        return;
    }

    const core::vector2di foot = map.calcScreenCoordinates(obstacle.position, grid);
    if (selected) painter_.drawHighlight(foot, obstacleHighlightScale * map.getSymbolSize(), {0.5f, 0.625f});
    const int side = static_cast<int>(obstacleScale * map.getSymbolSize());
    const auto drawIcon = [&](int offset, int width) {
        painter_.draw(getIcon(obstacle), {foot.X + offset, foot.Y}, {width, side}, {0.5f, 1},
                      calcColor(altitude - obstacle.topMslFt * metresPerFoot));
    };
    if (!obstacle.group) return drawIcon(0, side);
    drawIcon(-side / 4, side / 2);
    drawIcon(side / 4, side / 2);
}

bool ObstructionRenderer::may2DMapPotentiallyChange(Map2D& map, const ElementInfo& info, double tilesAltitude,
                                                    double currentAltitude) {
    return looksDifferent(map, decodeTopFt(info), tilesAltitude, currentAltitude);
}

bool ObstructionRenderer::will2DMapChange(Map2D& map, const IChartElement& element, double tilesAltitude,
                                          double currentAltitude) {
    const auto& obstacle = as<ObstructionElement>(element);
    return obstacle.heightAglFt >= smallestHeightFt &&
           looksDifferent(map, obstacle.topMslFt, tilesAltitude, currentAltitude);
}

bool ObstructionRenderer::isMouseOver2D(Map2D& map, const IChartElement& element, int,
                                        core::vector2di point) {
    const auto& obstacle = as<ObstructionElement>(element);
    if (!isObstacleShown(map, map.getAltitude(), obstacle.topMslFt) || !isInPanel(map, point)) return false;
    const core::vector2di offset = point - map.calcScreenCoordinates(obstacle.position, false);
    const double side = obstacleScale * map.getSymbolSize();
    return std::abs(offset.X) <= side / 2 && offset.Y >= -side && offset.Y <= 0;
}

void ObstructionRenderer::renderSketch(const IChartElement& element, const core::recti& area) {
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
