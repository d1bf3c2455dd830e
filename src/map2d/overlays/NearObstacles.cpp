#include "map2d/overlays/NearObstacles.h"

#include <limits>
#include <optional>

#include "charts/IChartElementRenderer.h"
#include "charts/chartElementId.h"
#include "foundation/geo/geodesy.h"
#include "foundation/geo/units.h"
#include "foundation/math/angles.h"
#include "map2d/chart/ChartPass.h"
#include "map2d/view/pixels.h"
#include "panels/PanelManager.h"
#include "shell/Context.h"

using namespace irr;

template <class Draw>
void NearObstacles::forEach(Draw draw) const {
    constexpr double reachDeg = 0.25, leastClearanceMetres = 100;
    const GeoBox near = GeoBox::around(scene_.view.position, reachDeg);
    const double lowestTopFt = (scene_.getAltitude() - leastClearanceMetres) / metresPerFoot;
    for (const ObstructionElement& obstacle : chart_.getTallObstacles())
        if (obstacle.topMslFt > lowestTopFt && near.contains(obstacle.position)) draw(obstacle);
}

void NearObstacles::render() const {
    IChartElementRenderer* const renderer =
        scene_.context.getChartElementRenderer(IChartElement::OBSTRUCTION);
    const ChartPosition own = scene_.view.position;
    std::optional<ChartPosition> ahead;
    double distance = std::numeric_limits<double>::max();
    forEach([&](const ObstructionElement& obstacle) { renderer->renderEdge2D(obstacle, scene_.map); });
    forEach([&](const ObstructionElement& obstacle) {
        renderer->render2D(obstacle, scene_.map, noChartElement, false, false);
        const double metres = calcDistance2(own, obstacle.position);
        if (metres >= distance || !isAhead(obstacle.position)) return;
        ahead = obstacle.position;
        distance = metres;
    });
    if (ahead) keepInSight(*ahead);
}

bool NearObstacles::isAhead(const ChartPosition& place) const {
    constexpr double withinDeg = 20;
    const double bearing = calcBearing2(scene_.view.position, place);
    return std::abs(Angle180(bearing - scene_.view.getTrack())) < withinDeg;
}

void NearObstacles::keepInSight(const ChartPosition& place) const {
    const core::position2di foot = roundToPixel(scene_.view.getSeenPoint(place));
    const core::vector2di reach(scene_.sizes.symbol / 2);
    scene_.context.panelManager->keepInSight({foot - reach, foot + reach});
}
