#pragma once

#include "ahrs/estimators/AGroundSpeedEstimation.h"

/// Gives many candidates in a pass, each with another guess at how far off the ground speed and its change
/// are. Its window is the second before the last, for which the fixes are in.
class DeltaRotationParticleEstimation final : public AGroundSpeedEstimation {
public:
    static constexpr auto type = IRotationEstimationFactory::PARTICLE_DELTA_ROTATIONS;
    static constexpr const char* name = "Particle DeltaRotations: acc+gps+mag+gyro";

    explicit DeltaRotationParticleEstimation(double now) : AGroundSpeedEstimation(now, 5.0 / 3) {}

    void calculateMultiPassConstants() override;

    void setCustomData(const CustomData& weights) override { weights_ = weights; }
    bool calculateRotationMatrix(Matrix3x3& result) override;

private:
    CustomData weights_;

    // The same for all candidates.
    Speeds speeds_;
    double maxSpeedStep_ = 0;  // within either of the last two seconds
    std::optional<Matrix3x3> groundTrackRotation_ = Matrix3x3();
    Matrix3x3 rotationSinceMid_;
};

using DeltaRotationParticleEstimationFactory = RotationEstimationFactory<DeltaRotationParticleEstimation>;
