/*
 * Holds two series that grow in step with the fixes, the raw accelerations waiting to be averaged
 * for them, and the rotations that lead from the blurred moment to the present. The accelerometer
 * must have been fed for a span before the fix for that span arrives, or the mean will lack
 * samples.
 */
#pragma once

#include <optional>

#include "ahrs/estimators/AGnssAccelerationEstimation.h"
#include "ahrs/series/AccelerationHistory.h"
#include "ahrs/series/DeltaRotationList.h"
#include "foundation/FIFOBuffer.h"

/// Blurs both accelerations over some fixes, and brings the attitude of that past moment up to now with the
/// gyroscope.
class Gps_and_Acc_at_high_velocities_RotationEstimation final : public AGnssAccelerationEstimation {
public:
    static constexpr auto type = IRotationEstimationFactory::GPS_AND_ACC;
    static constexpr const char* name = "gps+acc at high velocities";

    explicit Gps_and_Acc_at_high_velocities_RotationEstimation(double now);

    // The lower limit keeps a setting of zero or less from taking the width out of the blur.
    void setGPSSigmaOverT(double factor) override { gpsSigmaOverT_ = std::max(0.1, factor); }
    void setAverageAcc_abs(const Vector3d& acc, double t0, double t1) override;
    void setAverageGroundtrack(double trackDeg, double, double) override { groundTrack_ = trackDeg; }
    void setAcc_rel(const Vector3d& acc, double time) override;
    void setDeltaRotation(const Matrix3x3& rotation, double t0, double t1) override;

    bool calculateRotationMatrix(Matrix3x3& result) override;

private:
    // To be called after both series have got their sample, with the time of that sample.
    void adaptBlurToUpdate(double time);

    double gpsSigmaOverT_ = 3;
    double groundTrack_ = 0;
    AccelerationHistory accHistory_{60};
    SampleList<Vector3d> accAbsSeries_;
    SampleList<Vector3d> accRelSeries_;  // the accelerometer's means over the same spans
    // Empty until the first usable fix, whose time is needed to fill it.
    std::optional<FIFOBuffer<double>> updateTimes_;
    DeltaRotationList deltaRotations_{10};
};

using Gps_and_Acc_at_high_velocities_RotationEstimationFactory =
    RotationEstimationFactory<Gps_and_Acc_at_high_velocities_RotationEstimation>;
