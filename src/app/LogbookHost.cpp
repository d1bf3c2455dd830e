#include "app/LogbookHost.h"

#include "panels/PanelManager.h"
#include "shell/Context.h"

void LogbookHost::showMessage(const std::wstring& text) {
    context_.panelManager->setMessage(this, text, PanelManager::GREY, 10000);
}

/// None, as long as there are no charts.
std::optional<ILogbookHost::Airport> LogbookHost::findClosestAirport(ChartPosition, double) const {
    return {};
}
