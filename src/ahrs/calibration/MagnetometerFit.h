#pragma once

#include <optional>

#include "ahrs/calibration/Ransac.h"
#include "ahrs/calibration/SphereModel.h"

/// Finds the field of the iron around the magnetometer: the centre of the sphere on which its samples lie.
class MagnetometerFit {
public:
    static constexpr unsigned maxSamples = 100;

    explicit MagnetometerFit(const std::vector<Vector3d>& storedSamples);

    /// Takes an uncalibrated sample. True when the offset has been found anew.
    bool add(const Vector3d& sample);

    /// To be added to the samples.
    Vector3d getOffset() const { return -sphere_.centre; }
    std::vector<Vector3d> getSamples() const { return ransac_.getMeasurements(); }

private:
    bool detect();

    Ransac ransac_{10, maxSamples};
    SphereModel sphere_;
    std::optional<Vector3d> lastSample_;
};
