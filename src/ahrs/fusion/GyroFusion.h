#pragma once

#include <optional>
#include <span>

#include "ahrs/calibration/RestDetector.h"
#include "ahrs/calibration/SensorBias.h"

/// Pulls the attitude integrated from the gyroscope towards reference attitudes, and finds the gyroscope's
/// offset: at rest from its readings, in flight from the corrections that it keeps needing.
class GyroFusion {
public:
    /// A calibration is trusted more than the corrections for `recoveryTime` seconds.
    GyroFusion(double autoCalibFactor, double restAccThreshold, double restGyrThreshold, double recoveryTime,
               double now);

    /// Blends 40 times a second at most, and not without a reference: false then, and `out` stays. `base` is
    /// the part of the difference that is kept after a second. References count less the more their pitch and
    /// roll differ from the gyroscope's. The estimator is only compared with that of the last call.
    bool fuseN(double time, const Matrix3x3& gyroMatrix, std::span<const Matrix3x3> references, double base,
               const void* estimator, const Vector3d& reliability, Matrix3x3& out);

    /// Gives what to add to the gyroscope's bias, and starts anew, when the corrections have been going on
    /// for `minWindowSecs` and their rate changes by no more than `maxRateChange` degrees per s².
    bool checkGyroOffset(double time, Vector3d& offset, double minWindowSecs, double maxRateChange);

    /// `isSpeedSure` is false for a speed from before, or none.
    RestDetector::Result detectRest(const Vector3d& acc, const Vector3d& gyro, double groundSpeedKnots,
                                    bool isSpeedSure, double time);
    /// What to add to the bias after detectRest() has found new means.
    SensorBias getRestParams() const;

    /// That of the installation, with which the source turns its readings.
    void setCalibrationMatrix(const Matrix3x3& matrix) { toDevice_ = matrix.getTranspose(); }
    void OnManuallyCalibrated(double manualTime, double restTime);
    void resetAutoCalib(double time);

    /// Of a reference that differs by an angle in radians.
    static double angle2weight(double angle);

private:
    static constexpr double longAgo = -315576000;  // ten years

    void autoCalib(const Matrix3x3& gyroMatrix, const Matrix3x3& fused, double time, double step);
    void restartWindow(double time);

    const double autoCalibFactor_;
    const double recoveryTime_;
    Matrix3x3 toDevice_;
    double lastManualCalibration_ = longAgo;
    double lastRestCalibration_ = longAgo;

    double lastFusionTime_;
    const void* estimator_ = nullptr;
    double estimatorChangeTime_;
    Vector3d reliability_;

    // The corrections since the window began, as rotation vectors in the frame of the device.
    double windowStart_;
    Vector3d correction_;
    std::optional<Vector3d> correctionRate_;
    std::optional<Vector3d> rateChange_;

    RestDetector rest_;
};
