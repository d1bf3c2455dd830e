#include "renderers/airport/airportTexts.h"

#include <algorithm>

#include "charts/elements/AirportElement.h"
#include "foundation/text/letterCase.h"
#include "renderers/base/texts.h"

/// Words in the name of a station, the best first. Older packages write "UNIC" for "UNICOM", and "AFIS" also
/// for the service of a whole region.
constexpr std::string_view ownName = "NAME";  // stands for the airport's name or identifier
constexpr std::string_view frequencyPriority[] = {"TWR",  "TOWER", "INFO",  "CTAF",     "UNICOM",
                                                  "UNIC", "MF",    ownName, "RDO",      "RADIO",
                                                  "AFIS", "TFC",   "MULT",  "SAFETYCOM"};

constexpr double airportNamesBelow = 0.21;  // zoom measure

bool isWordInside(std::string_view text, std::string_view word) {
    constexpr std::string_view separators = ".:,; \t-_/\\()[]=!?";
    constexpr std::size_t inOtherWord = std::string_view::npos;
    std::size_t matched = 0;
    for (const char letter : text) {
        const bool isSeparator = separators.find(letter) != separators.npos;
        if (matched < word.size() && letter == word[matched])
            ++matched;
        else if (matched == word.size() && isSeparator)
            return true;
        else
            matched = isSeparator ? 0 : inOtherWord;
    }
    return matched == word.size();
}

static bool isNamedAfter(const std::string& station, const std::string& name) {
    const std::string upper = convertNameToUpper(name);
    return !name.empty() && (isWordInside(station, upper) || isWordInside(upper, station));
}

/// The place in frequencyPriority of the best word that it holds; the table's size for none.
static std::size_t rankStation(const std::string& name, const AirportElement& airport) {
    const std::string station = convertNameToUpper(name);
    const auto holds = [&](std::string_view keyword) {
        if (keyword != ownName) return isWordInside(station, keyword);
        return isNamedAfter(station, airport.name) || isNamedAfter(station, airport.identifier);
    };
    return std::ranges::find_if(frequencyPriority, holds) - frequencyPriority;
}

const FrequencyMap::value_type& findBestFrequencyForIndication(const AirportElement& airport) {
    // Of two with the same keyword the shorter name wins, and otherwise the first.
    return *std::ranges::min_element(airport.comFrequencies, {}, [&](const FrequencyMap::value_type& group) {
        const std::size_t rank = rankStation(group.first, airport);
        return std::pair(rank, rank < std::size(frequencyPriority) ? group.first.size() : 0);
    });
}

std::string createAirportTitle(const AirportElement& airport) {
    const std::string title = joinIdentifierAndName(airport.identifier, airport.name);
    if (!title.empty()) return title;
    return std::string(airport.isPrivate ? "Private " : "") + (airport.heliport ? "Heliport" : "Airport");
}

std::string createAirportLabel(const AirportElement& airport, double zoomMeasure) {
    if (zoomMeasure >= airportNamesBelow) return airport.identifier;
    std::string label = shortenName(airport.name);
    if (label != airport.name) label += "..";
    return airport.identifier.empty() ? label : label + "\n" + airport.identifier;
}
