#pragma once

#include <string>

#include "procedures/ownAircraft.h"

class IScreen;

/// Warns of the ground near the airport that the aircraft is flying to, and reminds the pilot once before
/// each landing there.
class DestinationWatch {
public:
    /// Once a frame while the current leg leads to an airport. An empty reminder is none.
    void update(IScreen& screen, const FlightState& aircraft, const ChartPosition& airport, int elevationFt,
                const std::wstring& reminder);

private:
    const char warningOwner_ = 0;  // the two messages are told apart by these addresses
    const char reminderOwner_ = 0;
    bool reminderShown_ = false;
};
