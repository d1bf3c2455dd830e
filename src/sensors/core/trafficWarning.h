#pragma once

#include <optional>
#include <string>

#include "foundation/geo/ChartPosition.h"
#include "sensors/core/ISensorHost.h"

class Traffic_Data;
namespace units {
class UnitConverter;
}

/// What is known of the own flight when others come near.
struct OwnFlight {
    ISensorHost::OwnAircraft aircraft;
    ChartPosition position;
    std::optional<double> altitude;  // metres, as indicated
    double seaLevelPressure = 0;     // hPa
    std::optional<double> heading;   // degrees
};

struct TrafficWarning {
    std::wstring text;
    ISensorHost::MessageLevel level;
};

/// Warns of traffic within 2 NM that is at most `altitudeBandFt` higher or lower, if there is any.
std::optional<TrafficWarning> calcTrafficWarning(const Traffic_Data& traffic, const OwnFlight& own,
                                                 int altitudeBandFt,
                                                 const units::UnitConverter& unitConverter);
