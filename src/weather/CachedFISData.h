#pragma once

#include <array>
#include <memory>
#include <string>

#include "weather/reports/IChartElementReport.h"

/// The METAR and the TAF that came last for one airport. Times are those of getSecs().
class CachedFISData {
public:
    explicit CachedFISData(double time) : time_(time) {}

    /// Whether it is too early to ask for newer reports, even when there are none.
    bool isValid(double now) const;
    bool empty() const;
    bool isAnyTranslatable() const;

    /// Null when there is none of that kind.
    IChartElementReport* getReport(IChartElementReport::Type type) const { return reports_[type].get(); }

    /// True when there was one of its kind.
    bool replaceReport(std::unique_ptr<IChartElementReport> report, double time);
    void deleteReports() { reports_ = {}; }

private:
    std::array<std::unique_ptr<IChartElementReport>, 2> reports_;  // by type
    double time_;
};

/// The entry's reports as the children of a page's `\R`, see hti.h. Empty when there is nothing to show.
std::string calcHTITranslation(const CachedFISData* entry, bool withMetar, bool withTaf, bool rawOnly);
