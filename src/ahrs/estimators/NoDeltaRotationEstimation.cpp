/*
 * Works out the attitude of a moment that lies a fixed delay back, where measurements from both
 * before and after it can be used, and brings it up to now with the gyroscope. The setters fill
 * series by time; each calculation first updates the state of the tracks, then reads the series at
 * that past moment. Speeds count only once tracks have been coming for longer than the delay. The
 * angle bridged by the gyroscope is kept and decides how strongly the result is followed.
 */
#include "ahrs/estimators/NoDeltaRotationEstimation.h"

#include "foundation/text/strings.h"

constexpr double lastTrackTimeoutSecs = 2;
constexpr double slowestSpeedForLastTrack = 0.25;
constexpr double largestClimbFactor = 1.5;

void NoDeltaRotationEstimation::setAverageGroundtrack(double trackDeg, double t0, double t1) {
    lastTrackTime_ = std::max(t0, t1);  // from the older time, one late fix at 1 Hz would be a time-out
    // Stored as vectors because degrees do not blend across north: the mean of 359 and 1 would be
    // 180.
    groundVectors_.addSample(trackDirection(trackDeg), std::midpoint(t0, t1));
}

void NoDeltaRotationEstimation::setAverageGroundspeed(double speed, double t0, double t1) {
    groundspeeds_.addSample(speed, std::midpoint(t0, t1));
}

void NoDeltaRotationEstimation::setAcc_rel(const Vector3d& acc, double time) {
    acc_.add(acc, time);
    accReceived_ = true;
}

void NoDeltaRotationEstimation::setDeltaRotation(const Matrix3x3& rotation, double t0, double t1) {
    deltaRotations_.addSample({rotation, t0, t1});
}

void NoDeltaRotationEstimation::setWarningLevels(WarningLevels& levels, ISensor::WarningLevel gnssLevel) {
    warningGood_ = gnssLevel == ISensor::GOOD;
    const bool isGood =
        accReceived_ && warningGood_ && noDeltaState_ == State::Tracking && !deltaRotations_.empty();
    setLevels(levels, isGood ? ISensor::GOOD : ISensor::MAYBE_WRONG, gnssLevel, accReceived_);
}

void NoDeltaRotationEstimation::updateState() {
    // The time-out comes first and holds in every state. After a gap the tracks must again arrive
    // for longer than the delay, so that the past moment does not fall into the gap.
    if (iterationTime_ - lastTrackTime_ >= lastTrackTimeoutSecs) {
        noDeltaState_ = State::NoTracks;
    } else if (noDeltaState_ == State::NoTracks) {
        noDeltaState_ = State::TracksArriving;
        trackRecentSince_ = iterationTime_;
    } else if (iterationTime_ - trackRecentSince_ > delaySecs) {
        noDeltaState_ = State::Tracking;
    }
    writeDebugLine(debugStream_, "NoDeltaState: ", static_cast<int>(noDeltaState_));
}

NoDeltaRotationEstimation::Motion NoDeltaRotationEstimation::getMotion(double time, double forwardAcc) const {
    const double speed = valueAt(groundspeeds_, time);
    // The speeds lie half a second apart, so their difference is doubled: 50 and 51 make 2 m/s².
    const double thrust = 2 * (valueAt(groundspeeds_, time + 1.25) - valueAt(groundspeeds_, time + 0.75));

    // In a climb the flight path is longer than its track over the ground.
    const double sineOfPitch = (forwardAcc + thrust) / oneG;
    const double cosineSquared = 1 - sineOfPitch * sineOfPitch;
    // A sum of 0.6 g leaves 0.64, a factor of 1.25, and makes a speed of 40 into 50. From a factor
    // of 1.5 on, a sine of about 0.75, the values are left unscaled, as they are when the sine
    // reaches one.
    const double factor = cosineSquared > 0 ? 1 / std::sqrt(cosineSquared) : 1;
    const Motion motion =
        factor < largestClimbFactor ? Motion{speed * factor, thrust * factor} : Motion{speed, thrust};
    writeDebugLine(debugStream_, "vel fac: ", factor);
    writeDebugLine(debugStream_, "thrust: ", motion.thrust, " v: ", motion.speed);
    return motion;
}

bool NoDeltaRotationEstimation::calculateRotationMatrix(Matrix3x3& result) {
    updateState();
    const bool isTracking = noDeltaState_ == State::Tracking;
    const double then = iterationTime_ - delaySecs;
    const Vector3d acc = valueAt(acc_.samples, then);
    const Motion motion = isTracking ? getMotion(then, acc.Z) : Motion();
    // Rate times speed: 0.1 rad/s at 50 m/s is 5 m/s² towards the inside of the turn.
    const Vector3d centripetal = valueAt(gyro_.samples, then).crossProduct(forwardAxis * motion.speed);
    result = Acceleration2RotationMatrix(directionOf(acc + centripetal + forwardAxis * motion.thrust));

    // Also decides for the magnetometer while there is no tracking, since the motion is then left
    // at its default.
    if (motion.speed >= slowestSpeedForLastTrack) {
        writeDebugLine(debugStream_, "Using groundvec");
        result = Matrix3x3(upAxis, directionOf(valueAt(groundVectors_, then))) * result;
        axisReliability_ = {1, 1, 1};
    } else {
        writeDebugLine(debugStream_, "Using heading");
        result = turnToMagneticHeading(result, valueAt(mag_.samples, then));
        axisReliability_ = reliabilityByCompass(warningGood_);
    }

    // Multiplied from the right, as these rotations are in the body frame, whereas the heading
    // above goes on the left.
    const Matrix3x3 since = deltaRotations_.integrate(then, iterationTime_);
    extrapolationAngle_ = rotationVectorOf(since).getLength();
    result = result * since;
    if (debugStream_ && !deltaRotations_.empty())
        writeDebugLine(debugStream_, "Extrapolation angle: ", extrapolationAngle_ * degreesPerRadian,
                       " dt: ", roundToString(delaySecs, 1));
    // The matrix is filled even when this is false.
    return isTracking;
}

double NoDeltaRotationEstimation::getConvergenceParameter() const {
    const double retention = IRotationEstimation::getConvergenceParameter();
    // The further the gyroscope had to bridge, the less the reference pulls. With a retention of
    // 0.9 and 45°, a quarter of a half turn, the root is 0.5 and the result 0.95; at a half turn
    // it is 1. The angle is that of the last calculation, which must have run before.
    return retention + (1 - retention) * std::sqrt(extrapolationAngle_ / halfTurnRadians);
}
