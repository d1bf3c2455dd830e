#pragma once

#include <optional>
#include <vector>

#include "ahrs/calibration/CalibrationFile.h"
#include "ahrs/fusion/FusionExchange.h"
#include "ahrs/fusion/FusionPlatform.h"

/// The main thread's part of the calibration: its file, the installation angles, and the measurement of the
/// gyroscope that the user asks for. Nothing is saved that wasn't loaded before.
class Calibrator {
public:
    /// The platform and the shared calibration have to outlive it.
    Calibrator(const FusionPlatform& platform, Guarded<SharedCalibration>& shared, double recoveryTime);

    /// Hands the stored calibration to the fusion thread; later calls hand over the current one again.
    void load();
    /// With what the fusion thread has learnt meanwhile.
    void save();

    /// Those in use.
    const InstallationAngles& getAngles() const { return angles_; }
    void setAngles(const InstallationAngles& angles);
    void revertAngles() { setAngles(savedAngles_); }
    void saveAngles();

    /// Counts down for 5 s, then measures for 10 s while the device rests. False, and all stays as it was,
    /// when the source is null or its gyroscope delivers nothing.
    [[nodiscard]] bool gyroCalibration(IRawSource* source);

    std::vector<Vector3d> magSamples;  // while no fusion thread has them

private:
    struct RestReadings {
        std::optional<Vector3d> gyro;
        std::optional<double> accLength;
    };

    void waitSeconds(const std::wstring& text) const;
    RestReadings measure(IRawSource& source) const;

    const FusionPlatform& platform_;
    Guarded<SharedCalibration>& shared_;
    const double longAgo_;  // for calibration times that hold nothing back any more
    const CalibrationFile file_;
    bool isLoaded_ = false;
    SensorBias storedBias_;  // as loaded or saved last
    InstallationAngles angles_;
    InstallationAngles savedAngles_;
};
