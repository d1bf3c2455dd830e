#pragma once

#include <functional>
#include <optional>
#include <string>
#include <vector>

#include "foundation/geo/ChartPosition.h"

class AirportElement;
class IChart;

// Both give each id once, the nearest first, and of those at one distance the higher id.

/// The elements with a name that begins with the text, which is in upper case. Where more than 100 names do,
/// the first 100 of those with just that name. Of a text of several words also those that have it within
/// their names, up to 100. Without a position all are taken to be equally far away.
std::vector<int> findElementsByName(IChart& chart, const std::string& text,
                                    const std::optional<ChartPosition>& from);

/// The airports within the fewest whole miles that hold five, one of them with a known runway, up to 50 NM.
/// Only those for aeroplanes. Many of the others are grass strips, but some are glaciers. Those that are out
/// of reach come last and don't count.
std::vector<int> findNearestAirports(
    IChart& chart, const ChartPosition& from,
    const std::function<bool(const AirportElement&)>& isOutOfReach = [](const auto&) { return false; });
