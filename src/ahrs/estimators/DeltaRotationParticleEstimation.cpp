/*
 * Splits the work in two: what depends only on the time is computed once in a pass, and each
 * candidate then just scales the speeds, shifts the forward part of gravity and builds its matrix.
 * The constants must therefore be calculated before the first candidate of every pass.
 */
#include "ahrs/estimators/DeltaRotationParticleEstimation.h"

constexpr double oldestSpeedSecs = 1;
constexpr double speedUncertainty = 0.05;

void DeltaRotationParticleEstimation::calculateMultiPassConstants() {
    moveWindow(iterationTime_ - 2, iterationTime_ - 1);
    const double newestSpeed = groundspeeds_.newest().value;
    speeds_ = warningGood_ ? getSpeeds(oldestSpeedSecs) : Speeds{newestSpeed, newestSpeed};

    const auto speedAgo = [this](double secs) { return valueAt(groundspeeds_, iterationTime_ - secs); };
    // Speeds of 50, 52 and 51 at 0, 1 and 2 seconds ago give a step of 2.
    maxSpeedStep_ = std::max(std::abs(speedAgo(1) - speedAgo(2)), std::abs(speedAgo(0) - speedAgo(1)));

    groundTrackRotation_ = chooseGroundTrack(speeds_);
    rotationSinceMid_ = rotationSinceMiddle();
}

bool DeltaRotationParticleEstimation::calculateRotationMatrix(Matrix3x3& result) {
    const double scale = 1 + speedUncertainty * weights_.speedWeight;
    Vector3d gravity =
        window().averageAcc + window().linearAcceleration(speeds_.start * scale, speeds_.end * scale);
    // Limited by gravity's own forward part: with a Z of 0.5 and a step of 2, full weight shifts
    // it by 1, not by 4.
    gravity.Z += 2 * std::min(std::abs(gravity.Z), maxSpeedStep_) * weights_.forwardWeight;

    // The field dips, so the magnetometer tells a heading only together with the present pitch and roll.
    const Matrix3x3 tilt = Acceleration2RotationMatrix(directionOf(gravity)) * rotationSinceMid_;
    result = groundTrackRotation_ ? *groundTrackRotation_ * tilt : turnToMagneticHeading(tilt, *bluredMag_);
    return hasAccAndGyro();
}
