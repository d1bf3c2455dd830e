#pragma once

#include <gmock/gmock.h>

#include <optional>

#include "charts/ChartDatabase.h"
#include "charts/areas/AreaLeaf.h"
#include "charts/elements/WaypointElement.h"
#include "charts/elements/elementFactories.h"
#include "support/chartPackages.h"
#include "support/fromHex.h"

/// The leaf from 8.5° E 50.5° N to 9° E 50° N, and a place in it.
inline constexpr int homeLeaf = 17979;
inline constexpr ChartPosition homePosition{8.57, 50.03};

inline WaypointElement makeWaypoint(const std::string& name, ChartPosition position = homePosition) {
    WaypointElement waypoint;
    waypoint.identifier = name;
    waypoint.position = position;
    return waypoint;
}

/// A chart database on a folder of its own, without a window.
class ChartFolder : public testing::Test {
protected:
    /// As at a start of the program.
    void start(const std::string& vendor = "Test", int cacheSize = 100) {
        computed.clear();
        chart.emplace(getElementFactories(),
                      ChartDatabase::Folders{home.path(".Aurilon/ChartData/"), home.path("customElements/")},
                      cacheSize,
                      ChartLoadingObserver{.showProgress = [this](const SubChart& package, double) {
                          computed.insert(package.getName());
                      }});
        chart->loadSCIs(vendor);
    }

    /// Empty for anything but a waypoint.
    std::string getName(int id) {
        const auto* waypoint = elementCast<WaypointElement>(chart->getChartElement(id));
        return waypoint ? waypoint->identifier : "";
    }
    std::vector<int> find(const std::string& text) { return chart->getMatchingChartElements(text, 100); }
    std::vector<int> getIds(int leaf = homeLeaf) { return chart->getLeaf(leaf)->getElements(); }

    const TemporaryFolder home;
    std::optional<ChartDatabase> chart;
    std::set<std::string> computed;  // packages whose static area data were, at the last start
};
