#pragma once

#include "ahrs/estimators/AGroundSpeedEstimation.h"
#include "ahrs/series/TrackHistory.h"

/// The estimator for normal flight, over the last two seconds. Not for aerobatics: the accelerometer is
/// averaged in the turning body frame, which fails once the aircraft rotates by more than about 60° in that
/// time.
class DeltaRotationEstimation final : public AGroundSpeedEstimation {
public:
    static constexpr auto type = IRotationEstimationFactory::DELTA_ROTATIONS;
    static constexpr const char* name = "DeltaRotations: acc+gps+mag+gyro";

    explicit DeltaRotationEstimation(double now) : AGroundSpeedEstimation(now, 2) {}

    void setAverageGroundtrack(double trackDeg, double t0, double t1) override;

    bool calculateRotationMatrix(Matrix3x3& result) override;

private:
    /// Whether the aircraft turns or has just done so. In a wind that alone changes the ground speed.
    bool checkForTurn();
    void printWindow(const Speeds& speeds);

    TrackHistory track_;
    double lastStrongTurnTime_ = 0;
    double nextPrintTime_ = 0;
};

using DeltaRotationEstimationFactory = RotationEstimationFactory<DeltaRotationEstimation>;
