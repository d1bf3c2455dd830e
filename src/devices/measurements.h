#pragma once

#include <cstdint>

#include "sensors/records/Acceleration_Data.h"
#include "sensors/records/Attitude_Data.h"
#include "sensors/records/plausibility.h"

// From the numbers that devices send to records.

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
