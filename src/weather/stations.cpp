#include "weather/stations.h"

#include <algorithm>

#include "charts/IChart.h"
#include "foundation/text/strings.h"

int getExactEleIdx(IChart& chart, std::string_view identifier) {
    constexpr int maxCandidates = 10;
    const std::string name = stripSpaces(identifier);
    for (const int id : chart.getMatchingChartElements(name, maxCandidates)) {
        const IChartElement* const element = chart.getChartElement(id);
        if (element && element->getTrieInsertionName(0) == name) return id;
    }
    return noStation;
}

std::vector<WeatherStation> findTypedStations(IChart& chart, std::string_view text) {
    std::string words = convertStringToUpper(text);
    const auto isSeparator = [](char ch) { return (ch < '0' || ch > '9') && (ch < 'A' || ch > 'Z'); };
    std::ranges::replace_if(words, isSeparator, ' ');

    std::vector<WeatherStation> stations;
    for (const std::string& word : parseSeparatedString(words, ' ')) {
        const int id = word.empty() ? noStation : getExactEleIdx(chart, word);
        if (id != noStation) stations.push_back({id, word});
    }
    return stations;
}
