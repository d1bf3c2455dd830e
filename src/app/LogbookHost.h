#pragma once

#include "aircraft/ILogbookHost.h"

class Context;

/// The application as the logbook sees it.
class LogbookHost : public ILogbookHost {
public:
    explicit LogbookHost(Context& context) : context_(context) {}

    void showMessage(const std::wstring& text) override;
    std::optional<Airport> findClosestAirport(ChartPosition position, double radiusNM) const override;

private:
    Context& context_;
};
