#include "procedures/search/elementSearch.h"

#include <algorithm>
#include <set>

#include "charts/IChart.h"
#include "charts/elements/AirportElement.h"
#include "foundation/geo/geodesy.h"

static std::vector<int> orderByDistance(IChart& chart, const std::set<int>& ids,
                                        const std::optional<ChartPosition>& from) {
    std::vector<std::pair<double, int>> found;
    for (auto id = ids.rbegin(); id != ids.rend(); ++id)
        if (const IChartElement* element = chart.getChartElement(*id))
            found.emplace_back(from ? calcDistance2(*from, element->getPosition()) : 0, *id);
    std::ranges::stable_sort(found, {}, &std::pair<double, int>::first);
    std::vector<int> ordered;
    for (const auto& [distance, id] : found) ordered.push_back(id);
    return ordered;
}

std::vector<int> findElementsByName(IChart& chart, const std::string& text,
                                    const std::optional<ChartPosition>& from) {
    constexpr int limit = 100;
    const std::vector<int> ids = chart.getMatchingChartElements(text, limit);
    return orderByDistance(chart, {ids.begin(), ids.end()}, from);
}

std::vector<int> findNearestAirports(IChart& chart, const ChartPosition& from) {
    constexpr int largestRadiusNm = 50;
    constexpr std::size_t enough = 5;
    std::set<int> ids;
    for (int radiusNm = 1; radiusNm <= largestRadiusNm && ids.size() < enough; ++radiusNm) {
        for (const int id : chart.findChartElementsInVicinity(from, radiusNm, true, false)) {
            const auto* airport = elementCast<AirportElement>(chart.getChartElement(id));
            if (airport && !airport->heliport) ids.insert(id);
        }
    }
    return orderByDistance(chart, ids, from);
}
