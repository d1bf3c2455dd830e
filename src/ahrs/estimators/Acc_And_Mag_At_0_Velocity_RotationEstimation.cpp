/*
 * Takes tilt from the blurred accelerometer and heading from the ground track or the magnetometer,
 * then adds the gyroscope's turns since the last blurred sample. The setters only store, so those
 * of a pass, setIterationTime included, come before calculateRotationMatrix.
 */
#include "ahrs/estimators/Acc_And_Mag_At_0_Velocity_RotationEstimation.h"

using AtRest = Acc_And_Mag_At_0_Velocity_RotationEstimation;

constexpr double fastSpeed = 5;
constexpr double restTrackTimeoutSecs = 5;

void AtRest::setAverageGroundtrack(double trackDeg, double t0, double t1) {
    lastTrack_ = trackDeg;
    lastTrackTime_ = std::midpoint(t0, t1);
}

void AtRest::setAverageGroundspeed(double speed, double t0, double t1) {
    if (speed >= fastSpeed) lastFastTime_ = std::midpoint(t0, t1);
}

void AtRest::setBluredAcc_rel(const Vector3d& acc, double time) {
    bluredAcc_ = directionOf(acc);
    bluredTime_ = time;
}

void AtRest::setBluredMag_rel(const Vector3d& mag, double time) {
    bluredMag_ = directionOf(mag);
    bluredTime_ = time;
}

void AtRest::setDeltaRotation(const Matrix3x3& rotation, double t0, double t1) {
    deltaRotations_.addSample({rotation, t0, t1});
}

void AtRest::setWarningLevels(WarningLevels& levels, ISensor::WarningLevel gnssLevel) {
    setLevels(levels, gnssLevel, bluredMag_ ? ISensor::MAYBE_WRONG : ISensor::WRONG, bluredAcc_.has_value());
}

bool AtRest::usesGroundTrack() const {
    if (lastTrackTime_ <= 0) return false;
    // The older of the two times decides: with a track at 100 s and the last fast speed at 96, the
    // track serves until just before 101. Without a magnetometer it serves at whatever age.
    return !bluredMag_ || iterationTime_ - std::min(lastTrackTime_, lastFastTime_) < restTrackTimeoutSecs;
}

bool AtRest::calculateRotationMatrix(Matrix3x3& result) {
    // Before the first accelerometer sample the device is taken to be level.
    result = Acceleration2RotationMatrix(bluredAcc_.value_or(-upAxis));
    const bool useTrack = usesGroundTrack();
    if (!useTrack && !bluredMag_) return true;
    writeDebugLine(debugStream_, "useGt: ", useTrack, " dtgt: ", iterationTime_ - lastTrackTime_,
                   " dtgs: ", iterationTime_ - lastFastTime_, " timeout: ", restTrackTimeoutSecs);
    result = useTrack ? headingRotation(lastTrack_) * result : turnToMagneticHeading(result, *bluredMag_);
    // On the right, since these turns are in the body frame; the heading, on the left, turns in
    // the world.
    result = result * deltaRotations_.integrateSince(bluredTime_);
    return true;
}
