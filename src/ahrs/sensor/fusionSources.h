#pragma once

#include <memory>

#include "ahrs/FusionSettings.h"
#include "ahrs/box/SensorFusionClient.h"
#include "devices/SensorClock.h"
#include "devices/sensorProfiles.h"

class Context;

// Makes the sources of the attitude sensor, with the program's screen and files.

/// A client that has had data from the box. Null when the user has cancelled the search, or has closed the
/// error that follows after 6 s. All else stays alive meanwhile. The search takes real time; the clock is for
/// the client and its countdown.
std::unique_ptr<SensorFusionClient> tryConnectToNodrix(Context& context, double fallbackSpeedKnots,
                                                       const NodrixAddress& address,
                                                       const SensorClock& clock = {});

/// The same for one who only wants to know; leaves no messages behind. Always true while a sensor uses the
/// box, which sends its data to one client of a computer.
bool isNodrixInReach(Context& context, const NodrixAddress& address);

/// Warns when it is to give an attitude without raw rates.
std::unique_ptr<ISensorFusion> createInternalSensorFusion(Context& context, const FusionSettings& settings,
                                                          const RotationEstimationFactories& estimators);

/// Tries the computer's own sensors, once in a run of the program.
InternalSensors checkInternalSensorAvailability(Context& context,
                                                const RotationEstimationFactories& estimators);
