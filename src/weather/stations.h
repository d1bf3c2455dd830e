#pragma once

#include <limits>
#include <string>
#include <string_view>
#include <vector>

class IChart;

inline constexpr int noStation = std::numeric_limits<int>::min();

/// An airport that may report its weather.
struct WeatherStation {
    int elementId;
    std::string identifier;
};

/// The id of the chart element with just this identifier, or noStation. Blanks around it don't count.
int getExactEleIdx(IChart& chart, std::string_view identifier);

/// The stations that a user has typed, in that order. All but letters and digits separates identifiers; those
/// that the chart doesn't know are left out.
std::vector<WeatherStation> findTypedStations(IChart& chart, std::string_view text);
