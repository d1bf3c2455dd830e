#pragma once

#include <optional>
#include <string>

#include "foundation/geo/ChartPosition.h"

class AirportElement;
class IScreen;

/// Warns of the ground near the airport that the aircraft is flying to, and reminds the pilot once before
/// each landing there.
class DestinationWatch {
public:
    struct Aircraft {
        ChartPosition position;
        double altitudeMetres;
        std::optional<double> aboveGroundMetres;  // stands in where nobody knows the airport's elevation
        double groundSpeedKnots;                  // not a number when it is unknown
    };
    /// Once a frame while the current leg leads to an airport. An empty reminder is none.
    void update(IScreen& screen, const Aircraft& aircraft, const AirportElement& airport,
                const std::wstring& reminder);

private:
    const char warningOwner_ = 0;  // the two messages are told apart by these addresses
    const char reminderOwner_ = 0;
    bool reminderShown_ = false;
};
