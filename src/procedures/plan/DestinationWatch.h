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
    /// Once a frame. The airport is the current leg's target, or null. An empty reminder is none.
    void update(IScreen& screen, const Aircraft& aircraft, const AirportElement* airport,
                const std::wstring& reminder);
    /// The plan leads on from there, but he may circle down to it. It stays the destination until he has
    /// landed, climbed, or left it.
    void OnPassed(const AirportElement& airport);

private:
    struct Field {
        ChartPosition position;
        int elevationFt;
    };
    struct Heights {
        double lowestFt, highestFt;  // after the lowest
        bool haveRisen() const;
    };

    bool isReminderDue(double heightFt, bool isOnGround);

    const char warningOwner_ = 0;  // the two messages are told apart by these addresses
    const char reminderOwner_ = 0;
    std::optional<Field> passed_;
    std::optional<Heights> flown_;  // near the airport, since he was reminded or stood there
};
