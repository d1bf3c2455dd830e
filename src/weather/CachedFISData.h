#pragma once

#include <array>
#include <memory>
#include <string>

#include "weather/reports/IChartElementReport.h"

/// The latest METAR or SPECI and the latest TAF of one airport. Times are those of getSecs().
class CachedFISData {
public:
    explicit CachedFISData(double time) : time_(time) {}

    /// Whether it is too early to ask for newer reports, even when there are none.
    bool isValid(double now) const;
    bool empty() const;
    bool isAnyTranslatable() const;

    /// Null when there is none of that kind.
    IChartElementReport* getReport(IChartElementReport::Type type) const {
        return reports_[type].report.get();
    }

    /// True when there was one of its kind. What a recording has told came when that was played so far.
    bool replaceReport(std::unique_ptr<IChartElementReport> report, double time, float playPosition = 0);
    /// The one that is here is still the latest of its kind.
    void confirmReport(IChartElementReport::Type type, double time);
    /// Newer reports were asked for at that time, and all have come: deletes what was outdated then and isn't
    /// among them. True when there was any.
    bool renew(double requestTime);
    /// The recording goes on from there: deletes what it told later. True when there was any.
    bool rewind(float playPosition);

private:
    struct Told {
        std::unique_ptr<IChartElementReport> report;
        double time = 0;         // when it was told last
        float playPosition = 0;  // where it was told first
    };

    std::array<Told, 2> reports_;  // by type
    double time_;
};

/// The entry's reports as the children of a page's `\R`, see hti.h. Empty when there is nothing to show.
std::string calcHTITranslation(const CachedFISData* entry, bool withMetar, bool withTaf, bool rawOnly);
