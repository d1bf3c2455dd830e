#include "map2d/chart/AltitudeWatch.h"

#include <cmath>

#include "charts/IChartElementRenderer.h"
#include "charts/elements/base/OutlineElement.h"
#include "map2d/chart/ChartPass.h"
#include "map2d/chart/TileGrid.h"
#include "map2d/chart/areaWalk.h"
#include "shell/Context.h"

constexpr double leastChangeMetres = 76.2;

bool AltitudeWatch::checkChange() {
    IChart* const chart = scene_.context.chart;
    const double altitude = scene_.getAltitude();
    if (!chart || !(std::abs(altitude - pass_.getAltitude()) > leastChangeMetres)) return false;
    const GeoBox box = grid_.getSurroundings();
    const bool changed =
        findElement(*chart, findAreas(*chart, box, 0.5), box,
                    [&](int id, const ElementInfo& info) { return changes(id, info, altitude); });
    pass_.setAltitude(altitude);
    return changed;
}

bool AltitudeWatch::changes(int id, const ElementInfo& info, double altitude) const {
    const double drawnFor = pass_.getAltitude();
    IChartElementRenderer* const byInfo = scene_.context.getChartElementRenderer(getElementType(info));
    if (byInfo && !byInfo->may2DMapPotentiallyChange(scene_.map, info, drawnFor, altitude)) return false;
    const MapScene::Drawable drawable = scene_.load(id);
    return drawable && isOnTiles(*drawable.element) &&
           drawable.renderer->will2DMapChange(scene_.map, *drawable.element, drawnFor, altitude);
}

/// Symbols reach in from a little outside. An airspace may lie over all tiles, its corners far away.
bool AltitudeWatch::isOnTiles(const IChartElement& element) const {
    const auto* const outline = dynamic_cast<const OutlineElement*>(&element);
    if (!outline || !outline->boundingBox.valid)
        return grid_.getSurroundings().contains(element.getPosition());
    const BoundingBox& extent = outline->boundingBox;
    return grid_.getBounds().overlaps(GeoBox::between(extent.northWest, extent.southEast));
}
