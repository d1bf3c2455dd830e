#pragma once

#include <vector>

class FlightPlan;
class IChartElementSource;

/// Airports that count only when asked for.
struct AirportFilter {
    bool includeHeliports = false;
    bool includeWithoutIdent = false;
    bool includeClosed = false;
    bool includePrivate = false;
    bool includeGliderSites = false;
};

/// Ids of the airports within half the width of the plan from its current leg on, in the order of the
/// segments that pass closest to them.
std::vector<int> findAirportsAlong(const FlightPlan& plan, IChartElementSource& chart, double widthMetres,
                                   const AirportFilter& filter);
