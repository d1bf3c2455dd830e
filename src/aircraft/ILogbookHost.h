#pragma once

#include <optional>
#include <string>

#include "foundation/geo/ChartPosition.h"

class LogbookManager;

/// What the logbook needs of the application around it.
class ILogbookHost {
public:
    struct Airport {
        std::string identifier, name;  // either may be empty
    };

    enum class Height {
        Unknown,
        Low,
        High,  // certainly too high to have landed
    };

    virtual ~ILogbookHost() = default;

    /// Tells the pilot something for a few seconds.
    virtual void showMessage(const std::wstring& text) = 0;

    /// Opens the window in which the pilot reads and corrects it.
    virtual void showLogbook(LogbookManager& logbook) = 0;

    /// Of the aircraft above the ground.
    virtual Height getHeight() const = 0;

    /// The airport closest to the position, if there is one within the radius.
    virtual std::optional<Airport> findClosestAirport(ChartPosition position, double radiusNM) const = 0;
};
