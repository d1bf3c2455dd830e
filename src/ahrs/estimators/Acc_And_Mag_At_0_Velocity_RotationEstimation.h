/*
 * Keeps the latest track and blurred directions with their times, so that calculateRotationMatrix
 * can choose between track and compass by age and turn the result forward to now.
 */
#pragma once

#include <optional>

#include "ahrs/estimators/IRotationEstimationFactory.h"
#include "ahrs/series/DeltaRotationList.h"

/// For an aircraft that doesn't accelerate: the accelerometer points down.
class Acc_And_Mag_At_0_Velocity_RotationEstimation final : public IRotationEstimation {
public:
    static constexpr auto type = IRotationEstimationFactory::ACC_AND_MAG_AT_REST;
    static constexpr const char* name = "acc+mag at v=0";

    void setAverageGroundtrack(double trackDeg, double t0, double t1) override;
    void setAverageGroundspeed(double speed, double t0, double t1) override;
    void setIterationTime(double time) override { iterationTime_ = time; }
    void setBluredAcc_rel(const Vector3d& acc, double time) override;
    void setBluredMag_rel(const Vector3d& mag, double time) override;
    void setDeltaRotation(const Matrix3x3& rotation, double t0, double t1) override;

    void setWarningLevels(WarningLevels& levels, ISensor::WarningLevel gnssLevel) override;
    bool calculateRotationMatrix(Matrix3x3& result) override;
    // The heading, a turn about the vertical Y axis, counts for a tenth of the tilt.
    Vector3d getAxisReliability() const override { return {1, 0.1, 1}; }
    bool usableForGyroCalibration() const override { return true; }

private:
    bool usesGroundTrack() const;

    double iterationTime_ = -1;
    double lastTrack_ = -1;
    // A time of 0 or less means that no track has come yet.
    double lastTrackTime_ = -1;
    // Far enough back that at time 0 ten seconds seem to have passed, twice the timeout, so the
    // compass is preferred until a fast speed comes.
    double lastFastTime_ = -10;

    // Directions.
    std::optional<Vector3d> bluredAcc_;
    std::optional<Vector3d> bluredMag_;
    double bluredTime_ = 0;  // of the one that came last

    DeltaRotationList deltaRotations_{10};
};

using Acc_And_Mag_At_0_Velocity_RotationEstimationFactory =
    RotationEstimationFactory<Acc_And_Mag_At_0_Velocity_RotationEstimation>;
