#pragma once

#include <optional>

#include "ahrs/estimators/IRotationEstimationFactory.h"
#include "ahrs/series/AccelerationHistory.h"
#include "ahrs/series/DeltaRotationList.h"

/// Base of the estimators that take an aircraft to fly where its nose points. With the speeds at both ends of
/// a window of time, the gyroscope then tells the acceleration of the flight path, and so where gravity is,
/// even in a turn.
class AWindowEstimation : public IRotationEstimation {
public:
    void setIterationTime(double time) override { iterationTime_ = time; }
    void setAcc_rel(const Vector3d& acc, double time) override;
    void setBluredMag_rel(const Vector3d& mag, double) override { bluredMag_ = mag; }
    void setDeltaRotation(const Matrix3x3& rotation, double t0, double t1) override;

    Vector3d getAxisReliability() const override { return axisReliability_; }
    bool usableForGyroCalibration() const override { return true; }

protected:
    /// Vectors are in the body frame of its middle.
    struct Window {
        double start = 0;
        double end = 1;
        Matrix3x3 rotation;
        Matrix3x3 halfRotation;
        Vector3d averageAcc = accAtRest;

        double middle() const { return std::midpoint(start, end); }
        Vector3d linearAcceleration(double startSpeed, double endSpeed) const {
            return velocityChange(halfRotation, startSpeed, endSpeed) / (end - start);
        }
    };

    explicit AWindowEstimation(double rotationSpanSecs) : deltaRotations_(rotationSpanSecs) {}

    /// Forgets all samples before the start.
    void moveWindow(double start, double end);
    const Window& window() const { return window_; }
    Matrix3x3 rotationSinceMiddle() const;

    bool hasAcc() const { return accReceived_; }
    bool hasAccAndGyro() const { return accReceived_ && deltaRotationReceived_; }

    double iterationTime_ = 0;
    std::optional<Vector3d> bluredMag_;
    Vector3d axisReliability_;

private:
    AccelerationHistory accHistory_{60};
    DeltaRotationList deltaRotations_;
    bool accReceived_ = false;
    bool deltaRotationReceived_ = false;
    Window window_;
    bool isWindowMeasured_ = false;  // with all samples so far
};
