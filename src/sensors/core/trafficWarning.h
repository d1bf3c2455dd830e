#pragma once

#include <cstdint>
#include <map>
#include <optional>
#include <string>

#include "foundation/geo/ChartPosition.h"
#include "foundation/geo/units.h"
#include "sensors/core/ISensorHost.h"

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

/// Within so many feet of the own height others matter most.
inline constexpr int ownHeightFt = 500;

/// Whether an aircraft that is so many metres higher flies at about the own height. Whoever tells no height
/// may be there.
bool isAtOwnHeight(std::optional<double> climb, int withinFt = ownHeightFt);

enum class BandEdge { Inside, Outside };

/// Whether the target is more than `bandFt` feet above or below the own aircraft, as far as the altitudes are
/// known. `edge` tells on which side a difference of exactly `bandFt` is. 0 means no limit: then no target is
/// outside.
bool isOutsideBand(const TrafficElement& target, const OwnFlight& own, int bandFt, BandEdge edge);

/// An aircraft of which the pilot is warned.
struct Threat {
    double distance;              // metres, guessed when it doesn't send its position
    std::optional<double> climb;  // metres that it is higher

    /// What makes it the closest: an airliner far overhead isn't. 500 ft of height count as half a mile.
    double calcSeparation() const;
};
using Threats = std::map<std::uint32_t, Threat>;  // by the key in the record of the traffic

/// How urgent an aircraft at that distance is, in metres. Green: not at all.
ISensorHost::MessageLevel getDistanceLevel(double distance);

struct TrafficWarning {
    std::wstring text;
    ISensorHost::MessageLevel level;
    Threats threats;
};

/// Warns of traffic within 2 NM that isn't outside of the band, if there is any. Without an own position only
/// of targets that have none themselves.
std::optional<TrafficWarning> calcTrafficWarning(const Traffic_Data& traffic, const OwnFlight& own,
                                                 int altitudeBandFt,
                                                 const units::UnitConverter& unitConverter);

/// A line with the label, its call sign and its direction. Empty when neither of these is known.
std::wstring describeTarget(const wchar_t* label, const TrafficElement& target, const OwnFlight& own);
