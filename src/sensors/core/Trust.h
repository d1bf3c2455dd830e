#pragma once

#include "sensors/records/ISensorData.h"

class ISensor;
class SensorManager;

/// How far a value can be relied on, best first. Every instrument makes the difference plain at a glance.
enum class Trust {
    Good,
    Doubtful,  // the source isn't sure of it, or the user has made it up to plan a flight
    Old,       // the source has fallen silent
    None,      // there is no value
};

/// Whether anything may still go by the value.
constexpr bool isLive(Trust trust) { return trust <= Trust::Doubtful; }

/// Of the data that the default source has.
Trust getTrust(const SensorManager& sensors, ISensorData::Type type);

/// The same for any sensor in use.
Trust getTrust(const SensorManager& sensors, ISensor* source, ISensorData::Type type);

/// After so many seconds without a new measurement a value is old. Satellite receivers measure once a second,
/// and a report may get lost; other aircraft are heard less often.
double getSilenceLimit(ISensorData::Type type);

/// Whether the source doesn't call its data wrong. A recording may: it isn't the actual situation, but there
/// to be watched.
bool isVouchedFor(const ISensor& source, ISensorData::Type type);

/// The default source has measured it, and nothing new has come for too long, whatever its warning says.
bool hasFallenSilent(const SensorManager& sensors, ISensorData::Type type);
