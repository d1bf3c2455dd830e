/*
 * Adds the acceleration of the path between two fixes to the accelerometer's mean, blurs the
 * direction of the sum over time and levels the attitude with it. The mean track then gives the
 * heading, and the gyroscope's rotations since the middle of the two fixes bring the result up to
 * now. The matrix is filled in every case; only the return value tells whether the fixes were fit
 * for it.
 */
#include "ahrs/estimators/GPSAccDelta_RotationEstimation.h"

namespace {

constexpr double slowestSpeed = 1;
constexpr double oldestFixSecs = 1.5;

/// With level wings.
Matrix3x3 frameAlong(const Vector3d& direction) {
    // Takes from the up axis its part along the direction, which must have length one. For (0,
    // 0.6, 0.8) this leaves (0, 0.64, -0.48), and so (0, 0.8, -0.6) once normalised.
    return {directionOf(upAxis - direction * direction.Y), direction};
}

/// From one direction of motion to the other, seen from the first. None when either is too slow to tell.
Matrix3x3 turnBetween(const Vector3d& from, const Vector3d& to) {
    if (from.getLength() < slowestSpeed || to.getLength() < slowestSpeed) return {};
    // The transpose undoes the first frame, so the second direction is seen from there.
    return frameAlong(directionOf(frameAlong(directionOf(from)).getTranspose() * to));
}

}  // namespace

void GPSAccDelta_RotationEstimation::setDeltaRotation(const Matrix3x3& rotation, double t0, double t1) {
    deltaRotations_.addSample({rotation, t0, t1});
}

void GPSAccDelta_RotationEstimation::setWarningLevels(WarningLevels& levels,
                                                      ISensor::WarningLevel gnssLevel) {
    warningGood_ = gnssLevel == ISensor::GOOD;
    ATwoFixEstimation::setWarningLevels(levels, gnssLevel);
}

Vector3d GPSAccDelta_RotationEstimation::pathAcceleration(const Fix& previous, const Fix& newest) {
    // Two fixes of the same time would divide by zero.
    if (newest.time == previous.time) return {};
    const Matrix3x3 halfTurn = halfOf(turnBetween(previous.velocity, newest.velocity));
    Vector3d acc =
        velocityChange(halfTurn, previous.groundspeed, newest.groundspeed) / (newest.time - previous.time);
    acc.Y = std::clamp(acc.Y, -2 * oneG, 2 * oneG);
    return acc;
}

bool GPSAccDelta_RotationEstimation::calculateRotationMatrix(Matrix3x3& result) {
    const Fix newest = newestFix();
    const Fix previous = previousFix();
    const double middle = std::midpoint(previous.time, newest.time);
    const Vector3d gravity = takeMeanAcc().value_or(accAtRest) + pathAcceleration(previous, newest);
    // Stored as a direction, so that a moment of high load weighs no more than a calm one.
    gravitySeries_.addSample(directionOf(gravity), middle);

    // The mean of directions is shorter than they are.
    const Matrix3x3 levelled = Acceleration2RotationMatrix(directionOf(gravitySeries_.calcLastValueBlured()));
    result = headingRotation(meanTrackDeg()) * levelled * deltaRotations_.integrateSince(middle);

    const bool isMoving = std::min(newest.groundspeed, previous.groundspeed) >= slowestSpeed;
    const bool isFixGood = isFixAccepted() && warningGood_ && gpsFilterRating_ == GPS_Filter::RATING_GOOD &&
                           iterationTime_ - newest.time < oldestFixSecs;
    return isMoving && isFixGood && accReceived_;
}
