#pragma once

#include <string>
#include <vector>

#include "ahrs/ISensorFusion.h"
#include "ahrs/calibration/SensorBias.h"

/// Where the fusion engine keeps its calibration. Saving replaces only the keys of what is saved. The file
/// has its vectors in the natural orientation of the device, the engine in that of the screen.
class CalibrationFile {
public:
    /// All zero where the file has nothing.
    struct Contents {
        SensorBias bias;
        InstallationAngles angles;
        std::vector<Vector3d> magSamples;
    };

    CalibrationFile(std::string path, const Matrix3x3& screenOrientation)
        : path_(std::move(path)), screenOrientation_(screenOrientation) {}

    Contents load() const;

    [[nodiscard]] bool save(const InstallationAngles& angles) const;
    /// Without samples, those in the file stay.
    [[nodiscard]] bool save(const SensorBias& bias, const std::vector<Vector3d>& magSamples) const;

private:
    std::string path_;
    Matrix3x3 screenOrientation_;
};

/// Turns vectors of the device into those of the aircraft.
Matrix3x3 createInstallationMatrix(const InstallationAngles& angles);
