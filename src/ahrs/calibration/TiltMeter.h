#pragma once

#include "ahrs/calibration/CalibrationFile.h"
#include "foundation/math/SampleList.h"

/// Tells from the last seconds of acceleration how a device at rest is tilted.
class TiltMeter {
public:
    struct Reading {
        /// Whether the angles can be trusted.
        bool isAtRest() const;

        irr::core::vector3d<double> down;  // of length 1 or 0
        double gStrength = 0;              // m/s²
        double pitchDeg = 0;
        double rollDeg = 0;
    };

    /// The acceleration is in the aircraft's frame, as it comes of those installation angles.
    Reading add(const irr::core::vector3d<double>& acceleration, const InstallationAngles& angles,
                double now);

private:
    SampleList<irr::core::vector3d<double>> samples_{{.resolution = 0.01, .sigma = 3}};
};
