#pragma once

#include <optional>
#include <string>

#include "foundation/geo/ChartPosition.h"
#include "foundation/geo/units.h"
#include "sensors/core/ISensorHost.h"
#include "sensors/core/KnownThreats.h"

class Traffic_Data;
class TrafficElement;
namespace units {
class UnitConverter;
}

/// What is known of the own flight when others come near.
struct OwnFlight {
    ISensorHost::OwnAircraft aircraft;  // none when the display is set to another one
    std::optional<ChartPosition> position;
    std::optional<double> altitude;  // metres, above the level at which the air has the pressure below
    double seaLevelPressure = standardPressure;
    bool isPressureSetByHand = false;      // then it may be far from the true one
    std::optional<double> heightAboveSea;  // metres, whatever the pressure is there
    std::optional<double> heading;         // degrees
};

/// The receiver on board hears the own transponder as well, and maybe a second sender with an address of its
/// own.
bool isSameAircraft(const TrafficElement& target, const ISensorHost::OwnAircraft& own);

/// Whether the display is set to the aircraft that the receiver knows as the own one. It may still be set to
/// that of the last flight, which is somebody else's now.
bool isProfileOf(const TrafficElement& own, const ISensorHost::OwnAircraft& profile);

/// Metres that the target is higher. None when one of the two altitudes is unknown.
std::optional<double> calcClimb(const TrafficElement& target, const OwnFlight& own);

enum class BandEdge { Inside, Outside };

/// Whether the target is more than `bandFt` feet above or below the own aircraft, as far as the altitudes are
/// known. `edge` tells on which side a difference of exactly `bandFt` is. 0 means no limit: then no target is
/// outside.
bool isOutsideBand(const TrafficElement& target, const OwnFlight& own, int bandFt, BandEdge edge);

struct TrafficWarning {
    std::wstring text;
    ISensorHost::MessageLevel level;
    KnownThreats::Levels threats;
};

/// Warns of traffic within 2 NM that isn't outside of the band, if there is any. Without an own position only
/// of targets that have none themselves.
std::optional<TrafficWarning> calcTrafficWarning(const Traffic_Data& traffic, const OwnFlight& own,
                                                 int altitudeBandFt,
                                                 const units::UnitConverter& unitConverter);
