/*
 * Keeps just the latest value of each input and aligns the body's acceleration with that of the
 * flight path when asked. Nothing is blurred further, matched in time or carried forward by the
 * gyroscope, so the times that come with the inputs are dropped.
 */
#pragma once

#include "ahrs/estimators/AGnssAccelerationEstimation.h"

/// Compares the newest accelerations as they come, and so gives the attitude of a moment ago.
class GPSAccHighVelNoBlur_RotationEstimation final : public AGnssAccelerationEstimation {
public:
    static constexpr auto type = IRotationEstimationFactory::GPS_AND_ACC_UNBLURED;
    static constexpr const char* name = "unblured gps+acc at high velocities";

    void setAverageAcc_abs(const Vector3d& acc, double, double) override { accAbs_ = acc; }
    void setAverageGroundtrack(double trackDeg, double, double) override { groundTrack_ = trackDeg; }
    void setBluredAcc_rel(const Vector3d& acc, double) override {
        bluredAcc_ = acc;
        accReceived_ = true;
    }

    bool calculateRotationMatrix(Matrix3x3& result) override {
        // Decided before the matrix is written, so a refusal here leaves it as it came.
        if (isFlat(accAbs_) || isFlat(directionOf(bluredAcc_))) return false;
        result = alignWithFlightPath(bluredAcc_, accAbs_, groundTrack_);
        return accReceived_ && bluredAcc_.getLength() > weightlessAcc && isFixAccepted();
    }

private:
    Vector3d bluredAcc_ = accAtRest;
    // The opposite sign is meant: the accelerometer at rest shows the reverse of the one g upwards
    // that the path's acceleration contains.
    Vector3d accAbs_ = -accAtRest;
    double groundTrack_ = 0;
};

using GPSAccHighVelNoBlur_RotationEstimationFactory =
    RotationEstimationFactory<GPSAccHighVelNoBlur_RotationEstimation>;
