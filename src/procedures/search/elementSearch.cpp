#include "procedures/search/elementSearch.h"

#include <algorithm>
#include <functional>
#include <set>

#include "charts/IChart.h"
#include "charts/elements/AirportElement.h"
#include "foundation/geo/geodesy.h"

static std::vector<int> orderByDistance(IChart& chart, const std::set<int>& ids, const ChartPosition& from) {
    std::vector<std::pair<double, int>> found;
    for (auto id = ids.rbegin(); id != ids.rend(); ++id)
        if (const IChartElement* element = chart.getChartElement(*id))
            found.emplace_back(calcDistance2(from, element->getPosition()), *id);
    std::ranges::stable_sort(found, {}, &std::pair<double, int>::first);
    std::vector<int> ordered;
    for (const auto& [distance, id] : found) ordered.push_back(id);
    return ordered;
}

std::vector<int> findElementsByName(IChart& chart, const std::string& text,
                                    const std::optional<ChartPosition>& from) {
    constexpr std::size_t limit = 100;
    std::vector<int> ids = chart.getMatchingChartElements(text, limit);
    if (from) {
        ids = chart.findNearest(std::move(ids), *from, limit);
        ids = orderByDistance(chart, {ids.begin(), ids.end()}, *from);
    } else {
        std::ranges::sort(ids, std::greater());
        ids.erase(std::ranges::unique(ids).begin(), ids.end());
    }
    if (ids.size() > limit) ids.resize(limit);
    return ids;
}

std::vector<int> findNearestAirports(IChart& chart, const ChartPosition& from) {
    constexpr int largestRadiusNm = 50;
    constexpr std::size_t enough = 5;
    std::set<int> ids;
    bool hasRunway = false;
    for (int radiusNm = 1; radiusNm <= largestRadiusNm && !(hasRunway && ids.size() >= enough); ++radiusNm) {
        for (const int id : chart.findChartElementsInVicinity(from, radiusNm, true, false)) {
            const auto* airport = elementCast<AirportElement>(chart.getChartElement(id));
            if (!airport || !airport->isForAeroplanes()) continue;
            ids.insert(id);
            hasRunway = hasRunway || !airport->runways.empty();
        }
    }
    return orderByDistance(chart, ids, from);
}
