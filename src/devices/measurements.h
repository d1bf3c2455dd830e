#pragma once

#include <cmath>
#include <cstdint>

#include "foundation/geo/earth.h"
#include "sensors/records/Acceleration_Data.h"
#include "sensors/records/Attitude_Data.h"

// From the numbers that devices send to records.

/// False for what isn't a number, and for what nothing on board measures in any unit. One such value would
/// spoil everything that is smoothed with it.
template <class... Values>
bool areMeasurements(Values... values) {
    return ((std::abs(values) <= 1e6) && ...);
}

/// In metres. No altimeter setting goes with more, and no land lies deeper.
inline bool isAltitude(double altitude) {
    constexpr double lowest = -1000, endOfAtmosphere = 44330;
    return altitude > lowest && altitude < endOfAtmosphere;
}

inline bool isPosition(double longitude, double latitude) { return isOnEarth({longitude, latitude}); }

/// In radians. Positive angles turn the nose to the right and up, and the right wing down.
inline Attitude_Data makeAttitude(double heading, double pitch, double roll, std::uint32_t timeStamp) {
    Attitude_Data attitude(createYawMatrix(heading) * createPitchMatrix(-pitch) * createRollMatrix(-roll));
    attitude.timeStamp = timeStamp;
    return attitude;
}

inline Acceleration_Data makeAcceleration(double x, double y, double z, std::uint32_t timeStamp) {
    Acceleration_Data acceleration(x, y, z);
    acceleration.timeStamp = timeStamp;
    return acceleration;
}
