#include "map2d/chart/AltitudeWatch.h"

#include <cmath>

#include "charts/IChartElementRenderer.h"
#include "map2d/chart/areaWalk.h"
#include "shell/Context.h"

constexpr double farthestView = 15;  // see MapView::currentDegAreaOverScreenArea()
constexpr double leastChangeMetres = 76.2;

bool AltitudeWatch::checkChange(const GeoBox& box) {
    IChart* const chart = scene_.context.chart;
    const double altitude = scene_.getAltitude();
    if (!chart || scene_.view.currentDegAreaOverScreenArea() > farthestView ||
        !(std::abs(altitude - checkedAltitude_) > leastChangeMetres))
        return false;
    const bool changed =
        findElement(*chart, findAreas(*chart, box, 0.5), box,
                    [&](int id, const ElementInfo& info) { return changes(id, info, box, altitude); });
    checkedAltitude_ = altitude;
    return changed;
}

bool AltitudeWatch::changes(int id, const ElementInfo& info, const GeoBox& box, double altitude) const {
    IChartElementRenderer* const byInfo = scene_.context.getChartElementRenderer(getElementType(info));
    if (byInfo && !byInfo->may2DMapPotentiallyChange(scene_.map, info, checkedAltitude_, altitude))
        return false;
    const MapScene::Drawable drawable = scene_.load(id);
    return drawable && box.contains(drawable.element->getPosition()) &&
           drawable.renderer->will2DMapChange(scene_.map, *drawable.element, checkedAltitude_, altitude);
}
