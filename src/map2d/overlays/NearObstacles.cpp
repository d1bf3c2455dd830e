#include "map2d/overlays/NearObstacles.h"

#include "charts/IChartElementRenderer.h"
#include "charts/chartElementId.h"
#include "foundation/geo/units.h"
#include "map2d/chart/ChartPass.h"
#include "shell/Context.h"

void NearObstacles::render() const {
    constexpr double reachDeg = 0.25, leastClearanceMetres = 100;
    IChartElementRenderer* const renderer =
        scene_.context.getChartElementRenderer(IChartElement::OBSTRUCTION);
    const GeoBox near = GeoBox::around(scene_.view.position, reachDeg);
    const double lowestTopFt = (scene_.getAltitude() - leastClearanceMetres) / metresPerFoot;
    for (const ObstructionElement& obstacle : chart_.getTallObstacles())
        if (obstacle.topMslFt > lowestTopFt && near.contains(obstacle.position))
            renderer->render2D(obstacle, scene_.map, noChartElement, false, false);
}
