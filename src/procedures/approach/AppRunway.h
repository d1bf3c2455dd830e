#pragma once

#include <optional>

class AirportElement;
class IChart;
struct IndicatedProcedure;
struct Runway;

/// The end of a runway that an approach leads to.
struct AppRunway {
    static constexpr int gone = -1;  // in place of the index of a runway that the airport no longer has

    int airportId = 0;
    int runwayIndex = 0;
    double direction = 0;  // of the landing, degrees true
    bool isEnd0 = true;

    /// The airport has to have that runway.
    static AppRunway of(int airportId, const AirportElement& airport, int runwayIndex, bool isEnd0);

    /// The offer's parameters name runway and end. None when the airport hasn't got that runway.
    static std::optional<AppRunway> fromOffer(const IndicatedProcedure& offer, const AirportElement& airport);
    void writeToOffer(IndicatedProcedure& offer) const;

    /// Null when, after a change of the chart, the id no longer names an airport with that runway. Not to be
    /// kept. The chart may be null.
    const AirportElement* findAirport(IChart* chart) const;
    const Runway& getRunway(const AirportElement& airport) const;
};
