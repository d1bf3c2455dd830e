/*
 * Works out gravity from the mean acceleration of the window and the acceleration of the flight
 * path, and turns the levelled attitude to the ground track or, failing that, to the magnetic
 * heading. Each calculation has to move the window first, since the turn check, the printed line
 * and the gravity sum all read it. The speeds pass through the turn check before anything uses
 * them. Track fixes feed a history of their own, whose rate is held against the yaw of the window.
 */
#include "ahrs/estimators/DeltaRotationEstimation.h"

#include <cstdio>

constexpr double windowSecs = 2;

// Without fixes, the last change of speed can't be taken to go on for ever.
constexpr double longestExtrapolationSecs = 3;

// A mean over a span belongs to its middle: a track for 10 to 11 s is stored at 10.5 s. The base
// class must get the fix too, since this override takes the place of its own.
void DeltaRotationEstimation::setAverageGroundtrack(double trackDeg, double t0, double t1) {
    track_.add(Angle0to360(trackDeg), std::midpoint(t0, t1));
    AGroundSpeedEstimation::setAverageGroundtrack(trackDeg, t0, t1);
}

bool DeltaRotationEstimation::checkForTurn() {
    // In degrees per second.
    constexpr double gentleRate = 1.5;
    constexpr double strongRate = 3;
    constexpr double steepRate = 5;
    constexpr double disagreement = 1;
    constexpr double aftermathSecs = 1;

    const Vector3d nose = window().rotation.getForwardVector();
    // A nose that has swung by 10° within the window gives 5° per second.
    const double yawRate = std::atan2(nose.X, nose.Z) * degreesPerRadian / windowSecs;
    const double rate = std::max(std::abs(yawRate), std::abs(track_.degreesPerSec));
    // Rates of 2 and 0.5 count as a turn because they disagree, 4 and 3.8 do not, and 6 counts
    // even when both agree.
    const bool isTurning =
        (rate > gentleRate && std::abs(track_.degreesPerSec - yawRate) > disagreement) || rate > steepRate;
    if (isTurning && rate > strongRate) lastStrongTurnTime_ = iterationTime_;
    const bool needsCorrection = isTurning || iterationTime_ - lastStrongTurnTime_ < aftermathSecs;
    writeDebugLine(debugStream_, "yaw/s in Delta: ", yawRate, " in gt: ", track_.degreesPerSec,
                   " diff: ", track_.degreesPerSec - yawRate, " correction: ", needsCorrection);
    return needsCorrection;
}

void DeltaRotationEstimation::printWindow(const Speeds& speeds) {
    if (iterationTime_ < nextPrintTime_) return;
    nextPrintTime_ = iterationTime_ + 1;
    const Vector3d& acc = window().averageAcc;
    const Vector3d linear = window().linearAcceleration(speeds.start, speeds.end);
    const double angleDeg = rotationVectorOf(window().rotation).getLength() * degreesPerRadian;
    std::printf("a: %f %f %f  a_lin: %f %f %f  absV0: %f  absV1: %f  alpha: %f, t0: %f, t1: %f\n", acc.X,
                acc.Y, acc.Z, linear.X, linear.Y, linear.Z, speeds.start, speeds.end, angleDeg,
                window().start, window().end);
}

bool DeltaRotationEstimation::calculateRotationMatrix(Matrix3x3& result) {
    moveWindow(iterationTime_ - windowSecs, iterationTime_);
    Speeds speeds = getSpeeds(longestExtrapolationSecs);
    // With equal speeds no change of speed is left to correct for: 50 and 60 both become 55.
    if (checkForTurn()) speeds.start = speeds.end = std::midpoint(speeds.start, speeds.end);
    printWindow(speeds);

    const Vector3d gravity = window().averageAcc + window().linearAcceleration(speeds.start, speeds.end);
    // That is gravity as the body saw it a second ago: left so, it would hold the horizon back in every roll.
    result = Acceleration2RotationMatrix(directionOf(gravity)) * rotationSinceMiddle();
    const std::optional<Matrix3x3> toTrack = chooseGroundTrack(speeds);
    writeDebugLine(debugStream_, toTrack ? "Using groundvec" : "Using heading");
    result = toTrack ? *toTrack * result : turnToMagneticHeading(result, *bluredMag_);
    return hasAccAndGyro();
}
