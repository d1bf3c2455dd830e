/*
 * Turns a typed text or a position into a list of chart element ids. A name search joins two
 * groups: elements the chart matches directly, and looser matches by single words or unaccented
 * spellings, which must then prove to have the whole text in one of their names. The airport
 * search widens a circle mile by mile until it holds enough. Both finish with orderByDistance,
 * whose set parameter also removes the duplicates that joining brings.
 */
#include "procedures/search/elementSearch.h"

#include <algorithm>
#include <cctype>
#include <functional>
#include <limits>
#include <set>

#include "charts/IChart.h"
#include "charts/elementNames.h"
#include "charts/elements/AirportElement.h"
#include "foundation/geo/geodesy.h"
#include "foundation/text/letterCase.h"
#include "foundation/text/plainSpelling.h"

// Ids for which the chart has no element are dropped, so the result can be shorter than the set.
// Without a position every distance is 0 and the order is simply that of falling ids.
static std::vector<int> orderByDistance(IChart& chart, const std::set<int>& ids,
                                        const std::optional<ChartPosition>& from) {
    std::vector<std::pair<double, int>> found;
    // Runs from the highest id down and relies on the stable sort below: ids 3, 5 and 8 at one
    // distance come out as 8, 5, 3.
    for (auto id = ids.rbegin(); id != ids.rend(); ++id)
        if (const IChartElement* element = chart.getChartElement(*id))
            found.emplace_back(from ? calcDistance2(*from, element->getPosition()) : 0, *id);
    std::ranges::stable_sort(found, {}, &std::pair<double, int>::first);
    std::vector<int> ordered;
    for (const auto& [distance, id] : found) ordered.push_back(id);
    return ordered;
}

constexpr std::size_t mostListed = 100;

static std::vector<int> pickNearest(IChart& chart, std::vector<int> ids,
                                    const std::optional<ChartPosition>& from) {
    if (from) {
        ids = chart.findNearest(std::move(ids), *from, mostListed);
    } else {
        // Without distances the highest ids are kept, the same that orderByDistance puts first.
        // Duplicates go before the cut, as they would otherwise take places from other elements,
        // and unique() finds them only in a sorted list.
        std::ranges::sort(ids, std::greater());
        ids.erase(std::ranges::unique(ids).begin(), ids.end());
        if (ids.size() > mostListed) ids.resize(mostListed);
    }
    ids = orderByDistance(chart, {ids.begin(), ids.end()}, from);
    if (ids.size() > mostListed) ids.resize(mostListed);
    return ids;
}

/// Those with all of these words in their names. The last one may be only begun.
static std::vector<int> findByWords(const IChart& chart, const std::vector<std::string>& words) {
    // The last word is matched without a practical limit, because a cut made here could lose the
    // very elements that have the other words too.
    constexpr int justThisName = 0, allThatBeginSo = std::numeric_limits<int>::max();
    std::vector<int> common;
    for (const std::string& word : words) {
        // Compares addresses, not texts, so that a word typed twice is taken as unfinished only in
        // its last place.
        const bool isLast = &word == &words.back();
        std::vector<int> ids = chart.getMatchingChartElements(word, isLast ? allThatBeginSo : justThisName);
        // The first word has nothing to be compared with yet. From the second on, only ids that
        // had all the words before stay.
        if (&word != &words.front())
            std::erase_if(ids, [&common](int id) { return !std::ranges::binary_search(common, id); });
        // The next round's binary search needs this order.
        std::ranges::sort(ids);
        common = std::move(ids);
    }
    return common;
}

/// In upper case, without accents, and with one blank before each word in place of all that separates them.
static std::vector<std::string> listPlainTexts(const std::string& text) {
    // Bytes from 0x80 up belong to UTF-8 letters beyond ASCII and are kept, since blanking them
    // would tear a letter apart.
    const auto isBetweenWords = [](unsigned char byte) { return byte < 0x80 && !std::isalnum(byte); };
    const auto areBlanks = [](char one, char next) { return one == ' ' && next == ' '; };
    std::vector<std::string> spellings = listPlainSpellings(text);
    // Keeps the list from being empty, which findElementsByName relies on when it takes the front.
    if (spellings.empty()) spellings.push_back(convertNameToUpper(text));
    for (std::string& spelling : spellings) {
        // The blank in front makes the first word look like the others: "ST. JOHN'S" becomes " ST
        // JOHN S".
        spelling.insert(0, 1, ' ');
        std::ranges::replace_if(spelling, isBetweenWords, ' ');
        spelling.erase(std::ranges::unique(spelling, areBlanks).begin(), spelling.end());
    }
    return spellings;
}

// Since plainText starts with a blank, it matches only from the start of a word: " JO" is found in
// " ST JOHN S", but " OHN" is not.
static bool hasNameWith(const IChartElement& element, const std::string& plainText) {
    for (int i = 0; i < element.getTrieInsertionNameCount(); ++i)
        for (const std::string& name : listPlainTexts(element.getTrieInsertionName(i)))
            if (name.find(plainText) != name.npos) return true;
    return false;
}

std::vector<int> findElementsByName(IChart& chart, const std::string& text,
                                    const std::optional<ChartPosition>& from) {
    std::vector<int> ids = pickNearest(chart, chart.getMatchingChartElements(text, mostListed), from);

    std::vector<int> others = findByWords(chart, listWords(text));
    for (const std::string& plain : listPlainSpellings(text)) {  // many names are written without accents
        std::ranges::copy(chart.getMatchingChartElements(plain, mostListed), std::back_inserter(others));
        std::ranges::copy(findByWords(chart, listWords(plain)), std::back_inserter(others));
    }
    // The single words may stand apart or in another order in a name, so the looser matches are
    // checked against the text as a whole. The direct ones above are not.
    const std::string plainText = listPlainTexts(text).front();
    for (const int id : pickNearest(chart, std::move(others), from))
        if (const IChartElement* element = chart.getChartElement(id);
            element && hasNameWith(*element, plainText))
            ids.push_back(id);
    // An element found both ways is listed once, and the two groups are mixed by distance.
    return orderByDistance(chart, {ids.begin(), ids.end()}, from);
}

std::vector<int> findNearestAirports(IChart& chart, const ChartPosition& from,
                                     const std::function<bool(const AirportElement&)>& isOutOfReach) {
    constexpr int largestRadiusNm = 50;
    constexpr std::size_t enough = 5;
    std::set<int> ids, outOfReach;
    bool hasRunway = false;
    // The count is checked between circles, so a circle is always finished and more than five may
    // be found. With seven strips within 4 miles but the first known runway 8.5 miles away, the
    // search goes on to 9.
    for (int radiusNm = 1; radiusNm <= largestRadiusNm && !(hasRunway && ids.size() >= enough); ++radiusNm) {
        for (const int id : chart.findChartElementsInVicinity(from, radiusNm, true, false)) {
            // Each circle contains the smaller ones again, so airports already judged are passed
            // over.
            if (ids.contains(id) || outOfReach.contains(id)) continue;
            const auto* airport = elementCast<AirportElement>(chart.getChartElement(id));
            if (!airport || !airport->isForAeroplanes()) continue;
            if (isOutOfReach(*airport)) {
                outOfReach.insert(id);
                continue;
            }
            ids.insert(id);
            hasRunway = hasRunway || !airport->runways.empty();
        }
    }
    // The two groups are ordered apart, so an airport out of reach follows even the farthest one
    // within reach.
    std::vector<int> ordered = orderByDistance(chart, ids, from);
    std::ranges::copy(orderByDistance(chart, outOfReach, from), std::back_inserter(ordered));
    return ordered;
}
