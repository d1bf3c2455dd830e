/*
 * Stores the latest blurred vectors and an assumed speed, from which each calculation starts
 * afresh; no history is kept. A missing vector does not stop the calculation: without an
 * acceleration that at rest is used, without a yaw rate the bank is zero, and without a magnetic
 * field no heading is applied. Only the missing acceleration or yaw rate makes the result count as
 * invalid.
 */
#pragma once

#include <optional>

#include "ahrs/estimators/IRotationEstimationFactory.h"

/// For coordinated turns at the fallback speed: the bank follows from the yaw rate. Needs no GNSS.
class Gyro_acc_mag_at_Vno_RotationEstimation final : public IRotationEstimation {
public:
    static constexpr auto type = IRotationEstimationFactory::GYRO_ACC_MAG_AT_VNO;
    static constexpr const char* name = "gyro+acc+mag at Vno";

    void setFallbackSpeed(double speed) override { fallbackSpeed_ = speed; }
    void setBluredAcc_rel(const Vector3d& acc, double) override { bluredAcc_ = acc; }
    void setBluredMag_rel(const Vector3d& mag, double) override { bluredMag_ = mag; }
    void setBluredGyro_rel(const Vector3d& radiansPerSec, double) override { bluredGyro_ = radiansPerSec; }

    void setWarningLevels(WarningLevels& levels, ISensor::WarningLevel gnssLevel) override;
    bool calculateRotationMatrix(Matrix3x3& result) override;
    Vector3d getAxisReliability() const override { return {1, 0.1, 0.1}; }

private:
    // About 62 m/s, until a setting replaces it.
    double fallbackSpeed_ = 120 * metresPerSecondPerKnot;
    std::optional<Vector3d> bluredAcc_;
    std::optional<Vector3d> bluredMag_;
    std::optional<Vector3d> bluredGyro_;
};

using Gyro_acc_mag_at_Vno_RotationEstimationFactory =
    RotationEstimationFactory<Gyro_acc_mag_at_Vno_RotationEstimation>;
