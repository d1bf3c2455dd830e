#include "app/LogbookHost.h"

#include "aircraft/windows/LogbookElement.h"
#include "charts/IChart.h"
#include "charts/elements/AirportElement.h"
#include "foundation/geo/geodesy.h"
#include "foundation/geo/units.h"
#include "panels/PanelManager.h"
#include "procedures/ownAircraft.h"
#include "shell/Context.h"

LogbookHost::LogbookHost(Context& context) : context_(context) {}

LogbookHost::~LogbookHost() {
    if (window_) window_->close();
}

void LogbookHost::showLogbook(LogbookManager& logbook) {
    if (window_) window_->close();
    window_ = hold(new LogbookElement(context_, logbook, [this](const std::string& page) {
        context_.panelManager->gotoManualPage(page);
        context_.panelManager->setManualVisible();
    }));
}

void LogbookHost::showMessage(const std::wstring& text) {
    context_.panelManager->setMessage(this, text, PanelManager::GREY, 10000);
}

ILogbookHost::Height LogbookHost::getHeight() const {
    const SensorManager& sensors = *context_.sensorManager;
    if (!findOwnAltitude(sensors)) return Height::Unknown;  // the last one may be from before the descent
    const std::optional<double> metres = findHeightAboveGround(sensors, context_.terrainManager);
    if (!metres) return Height::Unknown;
    return isHighAboveGround(metres) ? Height::High : Height::Low;
}

std::optional<ILogbookHost::Airport> LogbookHost::findClosestAirport(ChartPosition position,
                                                                     double radiusNM) const {
    // At the end of a long runway a helipad beside it may be nearer than the middle of the field.
    constexpr double aboutAsNearMetres = metresPerNauticalMile;
    IChart* const chart = context_.chart;
    if (!chart) return {};
    std::optional<Airport> closest;
    double closestMetres = 0;
    for (const int id : chart->findChartElementsInVicinity(position, radiusNM, true, true)) {
        const auto* airport = elementCast<AirportElement>(chart->getChartElement(id));
        if (!airport || airport->closed) continue;
        const double metres = calcDistance2(position, airport->position);
        if (closest && metres > closestMetres + aboutAsNearMetres) break;
        if (airport->isForAeroplanes()) return Airport{airport->identifier, airport->name};
        if (closest) continue;
        closest = {airport->identifier, airport->name};
        closestMetres = metres;
    }
    return closest;
}
