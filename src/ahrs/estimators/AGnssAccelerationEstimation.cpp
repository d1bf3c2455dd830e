/*
 * Builds an attitude from two frames, one around the up vector in the body and one around that in
 * the world, and rates it by whether the GNSS fix was accepted.
 */
#include "ahrs/estimators/AGnssAccelerationEstimation.h"

/// The frame with this up vector whose forward vector lies above or below the level one.
static Matrix3x3 frameAround(const Vector3d& up, Vector3d forward) {
    // For a level forward this makes the two perpendicular: up (0, 0.8, 0.6) and forward (0, 0, 1)
    // give Y = -0.75, and -0.6 + 0.6 = 0.
    forward.Y = -forward.dotProduct(up) / up.Y;
    return {up, directionOf(forward)};
}

void AGnssAccelerationEstimation::setWarningLevels(WarningLevels& levels, ISensor::WarningLevel gnssLevel) {
    const bool isGood = accReceived_ && gnssLevel == ISensor::GOOD;
    setLevels(levels, isGood ? ISensor::GOOD : ISensor::MAYBE_WRONG, gnssLevel, accReceived_);
}

Vector3d AGnssAccelerationEstimation::getAxisReliability() const {
    return isFixAccepted() ? Vector3d(1, 1, 1) : Vector3d(0.1, 0, 0);
}

bool AGnssAccelerationEstimation::isFlat(const Vector3d& vector) { return std::abs(vector.Y) < 0.02; }

Matrix3x3 AGnssAccelerationEstimation::alignWithFlightPath(const Vector3d& measuredAcc,
                                                           const Vector3d& accAbs, double trackDeg) {
    const Matrix3x3 inBody = frameAround(directionOf(-measuredAcc), forwardAxis);
    const Matrix3x3 inWorld = frameAround(directionOf(accAbs), trackDirection(trackDeg));
    return inWorld * inBody.getTranspose();
}
