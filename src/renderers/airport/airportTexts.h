#pragma once

// What an airport is called on the map and in lists, in UTF-8.

#include <string>
#include <string_view>

#include "charts/Frequency.h"

class AirportElement;

/// Whether the word stands between separators or ends of the text. Letter case counts.
bool isWordInside(std::string_view text, std::string_view word);

/// The station that a pilot would call first. The airport has at least one.
const FrequencyMap::value_type& findBestFrequencyForIndication(const AirportElement& airport);

/// Identifier and name, or what kind of airport it is.
std::string createAirportTitle(const AirportElement& airport);

/// Beside its symbol: the identifier, and on a near map the name above it.
std::string createAirportLabel(const AirportElement& airport, double zoomMeasure);
