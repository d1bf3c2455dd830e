/*
 * Levels the attitude with the mean acceleration of the window and an assumed speed, then turns it
 * to the extrapolated ground track or to the magnetic heading. Measured speeds never enter the
 * sum; they only decide whether the track may be used.
 */
#include "ahrs/estimators/FixedVelocityDeltaRotationEstimation.h"

constexpr double fixedWindowSecs = 2;
constexpr double noTrack = -1;
constexpr double fixedFastSpeed = 5;
constexpr double fixedExtrapolationSecs = 3;
constexpr double fixedTrackTimeoutSecs = 6;
constexpr double fastestSpeedToReport = 1;  // else a pass that tries fifty speeds writes fifty lines

void FixedVelocityDeltaRotationEstimation::setAverageGroundtrack(double trackDeg, double t0, double t1) {
    if (trackDeg == noTrack) {
        // Forgetting the whole history keeps a rate from being formed across the gap.
        track_ = {};
    } else {
        track_.add(trackDeg, std::midpoint(t0, t1));
    }
}

void FixedVelocityDeltaRotationEstimation::setAverageGroundspeed(double speed, double t0, double t1) {
    if (speed > fixedFastSpeed) lastFastTime_ = std::midpoint(t0, t1);
}

void FixedVelocityDeltaRotationEstimation::setWarningLevels(WarningLevels& levels, ISensor::WarningLevel) {
    setLevels(levels, ISensor::MAYBE_WRONG, ISensor::MAYBE_WRONG, hasAcc());
}

std::optional<double> FixedVelocityDeltaRotationEstimation::extrapolateTrack() {
    if (!track_.trackDeg) return {};
    const double age = iterationTime_ - track_.time;
    const double trackDeg = *track_.trackDeg + age * track_.degreesPerSec;
    // Freezes the track where it has got to, but keeps its time, so that the age goes on growing.
    // A track of 90° that turns by 2° per second and is first seen too old at 3.5 s stays at 97°
    // until the time-out at 6 s.
    if (age > fixedExtrapolationSecs) {
        track_.trackDeg = trackDeg;
        track_.degreesPerSec = 0;
    }
    // The track needs both a recent fix and recent fast flight, as a slow aircraft may point
    // elsewhere than it moves.
    if (age >= fixedTrackTimeoutSecs || iterationTime_ - lastFastTime_ >= fixedTrackTimeoutSecs) return {};
    return trackDeg;
}

bool FixedVelocityDeltaRotationEstimation::calculateRotationMatrix(Matrix3x3& result) {
    moveWindow(iterationTime_ - fixedWindowSecs, iterationTime_);
    // The same speed at both ends means no speeding up or slowing down.
    const Vector3d gravity =
        window().averageAcc + window().linearAcceleration(fallbackSpeed_, fallbackSpeed_);
    result = Acceleration2RotationMatrix(directionOf(gravity));

    const std::optional<double> trackDeg = extrapolateTrack();
    if (fallbackSpeed_ <= fastestSpeedToReport)
        writeDebugLine(debugStream_, trackDeg ? "using groundtrack" : "using heading");
    if (trackDeg) {
        result = headingRotation(*trackDeg) * result;
        axisReliability_ = {1, 0.5, 1};
    } else {
        result = turnToMagneticHeading(result, bluredMag_.value_or(Vector3d()));
        axisReliability_ = {1, 0.1, 1};
    }
    return hasAccAndGyro();
}
