/*
 * Wraps the weather manager so that tests can file reports, start requests and read the outcome as
 * plain values. The callbacks note what the manager tells, and the getters look up an entry by id
 * and join the tokens of its report again.
 */
#pragma once

#include <gtest/gtest.h>

#include "weather/FISDataManager.h"
#include "weather/reports/AMetarTafBase.h"
#include "weather/sources/FISWebSource.h"

/// The weather manager without a screen. Its chart has XAAA, XBBB and XCCC, with the ids 1 to 3.
struct Forecaster {
    explicit Forecaster(const std::string& address = "https://weather.invalid")
        : manager(
              std::make_unique<FISWebSource>([address] { return address; }),
              {.findStation = findStation,
               .OnDataChanged = [this](bool newReport) { notices.push_back(newReport); },
               .OnRequestEnded = [this](const char* error) { ends.emplace_back(error ? error : "filed"); }}) {
    }

    static int findStation(const std::string& identifier) {
        return identifier == "XAAA" ? 1 : identifier == "XBBB" ? 2 : identifier == "XCCC" ? 3 : noStation;
    }

    /// Empty when there is no such report.
    std::string getText(int elementId, IChartElementReport::Type type) {
        // Either step may find nothing: no entry for the id, or no report of this type in it. The
        // cast holds for METAR and TAF, the two types asked for below.
        const CachedFISData* const entry = manager.getCachedFISData(elementId);
        const auto* const report = entry ? static_cast<AMetarTafBase*>(entry->getReport(type)) : nullptr;
        return report ? report->tokenToString() : "";
    }
    std::string getMetar(int elementId) { return getText(elementId, IChartElementReport::METAR); }
    std::string getTaf(int elementId) { return getText(elementId, IChartElementReport::TAF); }

    std::vector<bool> notices;
    std::vector<std::string> ends;  // of requests
    // Declared last, so that the lists its callbacks fill are built before it and outlive it.
    FISDataManager manager;
};
