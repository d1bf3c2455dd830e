/*
 * Finds the elements under a point in two passes. The walk through the chart's areas yields
 * candidates from a box around the position, sorted out by their infos; those left are loaded, and
 * their renderers say whether the point hits them. The hits are then ordered by priority and
 * reduced to ids.
 */
#include "map2d/chart/selection.h"

#include <algorithm>

#include "charts/IChartElementRenderer.h"
#include "map2d/chart/areaWalk.h"
#include "map2d/view/pixels.h"
#include "shell/Context.h"

namespace {

constexpr double searchReachDeg = 0.25;

struct Hit {
    int priority;
    int id;
};

void checkSelection(const MapScene& scene, int id, irr::core::vector2di point, std::vector<Hit>& hits) {
    // An id that is already a hit isn't loaded again, so none comes twice in the result.
    if (std::ranges::find(hits, id, &Hit::id) != hits.end()) return;
    const MapScene::Drawable drawable = scene.load(id);
    if (drawable && drawable.renderer->isMouseOver2D(scene.map, *drawable.element, id, point))
        hits.push_back({drawable.renderer->getSelectPriority(*drawable.element), id});
}

}  // namespace

std::vector<int> findElementsAt(const MapScene& scene, ChartPosition position) {
    IChart* const chart = scene.context.chart;
    if (!chart) return {};
    const GeoBox box = GeoBox::around(position, searchReachDeg);
    const irr::core::vector2di point = roundToPixel(scene.view.getProjection().project(position));
    std::vector<Hit> hits;
    findElement(*chart, findAreas(*chart, box, 1), box, [&](int id, const ElementInfo& info) {
        IChartElementRenderer* const renderer = scene.context.getChartElementRenderer(getElementType(info));
        if (renderer && renderer->isPotentiallyRenderable(id, scene.map, info))
            checkSelection(scene, id, point, hits);
        // True would end the walk at the first element; all that lie under the point are wanted.
        return false;
    });
    // Stable, so that hits of equal priority stay in the order of the walk.
    std::ranges::stable_sort(hits, std::greater(), &Hit::priority);

    std::vector<int> ids;
    for (const Hit& hit : hits) ids.push_back(hit.id);
    return ids;
}
