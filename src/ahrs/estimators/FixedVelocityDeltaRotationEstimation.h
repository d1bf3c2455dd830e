#pragma once

#include "ahrs/estimators/AWindowEstimation.h"
#include "ahrs/series/TrackHistory.h"

/// Assumes the fallback speed instead of a measured one; pitch and roll are those of a second ago. Asking it
/// again with another speed is cheap.
class FixedVelocityDeltaRotationEstimation final : public AWindowEstimation {
public:
    static constexpr auto type = IRotationEstimationFactory::FIXED_VELOCITY_DELTA_ROTATIONS;
    static constexpr const char* name = "Fixed Velocity DeltaRotations: acc+gps+mag+gyro";

    FixedVelocityDeltaRotationEstimation() : AWindowEstimation(4) {}

    void setFallbackSpeed(double speed) override { fallbackSpeed_ = speed; }
    /// -1 is no track.
    void setAverageGroundtrack(double trackDeg, double t0, double t1) override;
    void setAverageGroundspeed(double speed, double t0, double t1) override;

    void setWarningLevels(WarningLevels& levels, ISensor::WarningLevel gnssLevel) override;
    bool calculateRotationMatrix(Matrix3x3& result) override;

private:
    /// The track as it will be by now, if it can stand for the heading.
    std::optional<double> extrapolateTrack();

    double fallbackSpeed_ = 120 * metresPerSecondPerKnot;
    TrackHistory track_;
    double lastFastTime_ = 0;
};

using FixedVelocityDeltaRotationEstimationFactory =
    RotationEstimationFactory<FixedVelocityDeltaRotationEstimation>;
