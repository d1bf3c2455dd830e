#pragma once

#include <memory>
#include <string>

#include "weather/reports/ReportIssue.h"

/// A report about a chart element, such as the weather at an airport. Main thread only.
class IChartElementReport {
public:
    /// Also the index of a report in its station's cache entry.
    enum Type { METAR, TAF };

    virtual ~IChartElementReport() = default;

    /// Whether it can be put into plain language.
    virtual bool isTranslatable() const { return true; }
    /// Commands of a hypertext page: the bare text, or each line followed by its meaning. Those of several
    /// lines need a `\R` around them.
    virtual std::string calcHTITranslation(bool raw) const = 0;

    virtual Type getType() const = 0;
    virtual ReportIssue getIssue() const = 0;
    virtual std::unique_ptr<IChartElementReport> newCopy() const = 0;
};
