#pragma once

#include "ahrs/estimators/ATwoFixEstimation.h"

/// Compares both accelerations over exactly the span between the last two fixes, and so gives the attitude of
/// that time.
class GPSAccHighVelLowSD_RotationEstimation final : public ATwoFixEstimation {
public:
    static constexpr auto type = IRotationEstimationFactory::GPS_AND_ACC_LOW_DEVIATION;
    static constexpr const char* name = "gps+acc at high velocities (low standard deviation)";

    bool calculateRotationMatrix(Matrix3x3& result) override;
};

using GPSAccHighVelLowSD_RotationEstimationFactory =
    RotationEstimationFactory<GPSAccHighVelLowSD_RotationEstimation>;
