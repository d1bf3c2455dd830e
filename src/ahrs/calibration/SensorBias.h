#pragma once

#include "ahrs/series/motion.h"

/// What a source adds to its readings, in the frame of the device.
struct SensorBias {
    /// For sensors that read this much at rest.
    static SensorBias fromRest(const Vector3d& gyro, double accLength) { return {-gyro, oneG - accLength}; }

    bool operator==(const SensorBias&) const = default;

    Vector3d gyro;         // rad/s
    double accLength = 0;  // m/s²
};
