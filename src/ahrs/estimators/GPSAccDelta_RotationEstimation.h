#pragma once

#include "ahrs/estimators/ATwoFixEstimation.h"
#include "ahrs/series/DeltaRotationList.h"

/// Takes the acceleration of the flight path between the last two fixes out of the measured one, which leaves
/// gravity. It takes the wings for level in doing so, and therefore shows steep turns too shallow.
class GPSAccDelta_RotationEstimation final : public ATwoFixEstimation {
public:
    static constexpr auto type = IRotationEstimationFactory::GPS_AND_ACC_DELTA_ROTATIONS;
    static constexpr const char* name = "gps+acc DeltaRotations";

    void setGPSFilterRating(GPS_Filter::QualityRating rating) override { gpsFilterRating_ = rating; }
    void setIterationTime(double time) override { iterationTime_ = time; }
    void setDeltaRotation(const Matrix3x3& rotation, double t0, double t1) override;

    void setWarningLevels(WarningLevels& levels, ISensor::WarningLevel gnssLevel) override;
    bool calculateRotationMatrix(Matrix3x3& result) override;

private:
    /// In the frame that points along the mean direction of motion.
    static Vector3d pathAcceleration(const Fix& previous, const Fix& newest);

    bool warningGood_ = false;
    double iterationTime_ = 0;
    GPS_Filter::QualityRating gpsFilterRating_ = GPS_Filter::RATING_GOOD;
    DeltaRotationList deltaRotations_{10};
    SampleList<Vector3d> gravitySeries_{{.resolution = 0.05, .sigma = 1.0 / 3}, {}, 0};
};

using GPSAccDelta_RotationEstimationFactory = RotationEstimationFactory<GPSAccDelta_RotationEstimation>;
