#pragma once

#include "aircraft/ILogbookHost.h"
#include "foundation/Counted.h"

class Context;
class LogbookElement;

/// The application as the logbook sees it.
class LogbookHost : public ILogbookHost {
public:
    explicit LogbookHost(Context& context);
    /// Closes the logbook's window.
    ~LogbookHost() override;

    void showMessage(const std::wstring& text) override;
    void showLogbook(LogbookManager& logbook) override;
    Height getHeight() const override;
    std::optional<Airport> findClosestAirport(ChartPosition position, double radiusNM) const override;

private:
    Context& context_;
    Counted<LogbookElement> window_;  // the one opened last
};
