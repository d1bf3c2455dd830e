/*
 * Hands out samples as if sensors had just measured them. play() stores a sample and turns two
 * matrices by its calibrated rates: the whole attitude, and the rotation since that was last
 * fetched. play(), getCalibration() and the setters lock the mutex themselves; the other getters
 * leave that to the caller, between receiveAndLockData() and unLock(). A setter called in between
 * would lock a mutex that its thread already holds.
 */
#include "PlayedSource.h"

#include <utility>

#include "foundation/math/Quaternion.h"

void PlayedSource::play(const FlightSample& sample) {
    const std::lock_guard lock(mutex_);
    if (!std::exchange(hasSample_, true)) deltaStart_ = sample_.time = sample.time;
    // Needs the time of the sample before, so it precedes the assignment. The first sample gets a
    // step of 0 and turns nothing.
    const double step = sample.time - sample_.time;
    sample_ = sample;
    if (sample.newFix) fix_ = *sample.newFix;

    Vector3d rates;
    getGyro(rates);
    const Vector3d axis = directionOf(rates);
    const Matrix3x3 turn =
        Quaternion().fromAngleAxis(axis.X, axis.Y, axis.Z, rates.getLength() * step).toMatrix();
    integrated_ = integrated_ * turn;
    delta_ = delta_ * turn;
}

PlayedSource::Calibration PlayedSource::getCalibration() const {
    const std::lock_guard lock(mutex_);
    return calibration_;
}

bool PlayedSource::getGPS(GPS_Data& fix) {
    fix = fix_;
    return true;
}

bool PlayedSource::getAcc(Vector3d& acc) {
    // The bias changes the length and keeps the direction: with 0.1, a reading of 9.7 becomes 9.8.
    acc = calibration_.installation * (sample_.acc + directionOf(sample_.acc) * calibration_.bias.accLength);
    return hasSample_;
}

bool PlayedSource::getGyro(Vector3d& radiansPerSec) {
    radiansPerSec = calibration_.installation * (sample_.gyro + calibration_.bias.gyro);
    return hasSample_;
}

bool PlayedSource::getMag(Vector3d& mag) {
    mag = calibration_.installation * (sample_.mag + calibration_.magOffset);
    return hasSample_;
}

bool PlayedSource::getUnCalibratedMag(Vector3d& mag) {
    mag = sample_.mag;
    return hasSample_ && isMagRaw_;
}

bool PlayedSource::getIntegratedMatrix(Matrix3x3& attitude) {
    attitude = integrated_;
    return hasSample_;
}

bool PlayedSource::getDeltaMatrix(Matrix3x3& rotation, double& t0, double& t1) {
    // Fetching starts a new rotation, so successive calls give adjoining intervals: t1 of one is
    // t0 of the next.
    rotation = std::exchange(delta_, {});
    t1 = sample_.time;
    t0 = std::exchange(deltaStart_, t1);
    return hasSample_;
}

void PlayedSource::setInterpolatedMatrix(const Matrix3x3& attitude) {
    const std::lock_guard lock(mutex_);
    // delta_ counts from the last getDeltaMatrix(), so the attitude has to be that at the t1 of
    // that call.
    integrated_ = attitude * delta_;  // which has come since the attitude was read
}

void PlayedSource::setCalibrationBias(const Vector3d& gyroBias, double accLengthBias) {
    const std::lock_guard lock(mutex_);
    calibration_.bias = {gyroBias, accLengthBias};
}

void PlayedSource::setMagCalibration(const Vector3d& offset) {
    const std::lock_guard lock(mutex_);
    calibration_.magOffset = offset;
}

void PlayedSource::setCalibrationMatrix(const Matrix3x3& installation) {
    const std::lock_guard lock(mutex_);
    calibration_.installation = installation;
}
