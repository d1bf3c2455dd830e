#include "app/LogbookHost.h"

#include "charts/IChart.h"
#include "charts/elements/AirportElement.h"
#include "panels/PanelManager.h"
#include "shell/Context.h"

void LogbookHost::showMessage(const std::wstring& text) {
    context_.panelManager->setMessage(this, text, PanelManager::GREY, 10000);
}

std::optional<ILogbookHost::Airport> LogbookHost::findClosestAirport(ChartPosition position,
                                                                     double radiusNM) const {
    IChart* const chart = context_.chart;
    if (!chart) return {};
    const std::vector<int> ids = chart->findChartElementsInVicinity(position, radiusNM, true, true);
    const auto* airport =
        ids.empty() ? nullptr : elementCast<AirportElement>(chart->getChartElement(ids.front()));
    if (!airport) return {};
    return Airport{airport->identifier, airport->name};
}
