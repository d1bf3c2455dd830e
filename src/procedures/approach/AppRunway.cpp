#include "procedures/approach/AppRunway.h"

#include "charts/IChart.h"
#include "charts/elements/AirportElement.h"
#include "charts/elements/airport/runwayGeometry.h"
#include "foundation/text/strings.h"
#include "procedures/IProcedureFactory.h"

static bool hasRunway(const AirportElement& airport, int index) {
    return index >= 0 && index < std::ssize(airport.runways);
}

AppRunway AppRunway::of(int airportId, const AirportElement& airport, int runwayIndex, bool isEnd0) {
    AppRunway end{.airportId = airportId, .runwayIndex = runwayIndex, .isEnd0 = isEnd0};
    selectRunwayDirection(end.getRunway(airport), isEnd0, end.direction);
    return end;
}

std::optional<AppRunway> AppRunway::fromOffer(const IndicatedProcedure& offer,
                                              const AirportElement& airport) {
    const int index = convertStringTo<int>(offer.getParameter("RWY"));
    if (!hasRunway(airport, index)) return std::nullopt;
    return of(offer.chartIndex, airport, index, offer.getParameter("otherSide") == "0");
}

void AppRunway::writeToOffer(IndicatedProcedure& offer) const {
    offer.chartIndex = airportId;
    offer.parameters = {{"RWY", std::to_string(runwayIndex)}, {"otherSide", isEnd0 ? "0" : "1"}};
}

const AirportElement* AppRunway::findAirport(IChart* chart) const {
    const AirportElement* airport =
        chart ? elementCast<AirportElement>(chart->getChartElement(airportId)) : nullptr;
    return airport && hasRunway(*airport, runwayIndex) ? airport : nullptr;
}

const Runway& AppRunway::getRunway(const AirportElement& airport) const {
    return airport.runways[runwayIndex];
}
