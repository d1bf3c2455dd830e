/*
 * Answers from the last record handed to setData(), with the record's own flags as validity. Only
 * the rotation is computed here: each record's rate times the time since the one before, collected
 * until getDeltaMatrix() takes it.
 */
#include "ahrs/sources/ForwardedRawDataSource.h"

#include <utility>

#include "foundation/math/Quaternion.h"

// lastDataTime_ is read from clock_, so clock_ must stay declared before it. The first record's
// rotation counts from here.
ForwardedRawDataSource::ForwardedRawDataSource(SensorClock clock)
    : clock_(std::move(clock)), lastDataTime_(clock_.getSecs()) {
    record_.acc = accAtRest;
    record_.mag = forwardAxis;
    record_.accAvail = record_.gyrAvail = record_.magAvail = record_.gpsAvail = true;
}

void ForwardedRawDataSource::setData(const Raw_Data* record) {
    if (!record) return;
    record_ = *record;
    const double now = clock_.getSecs();
    // A rate of 0.1 rad/s, 0.5 s after the last record, gives 0.05 rad. A null record returns
    // earlier and leaves lastDataTime_ alone, so the next one covers that time as well.
    const double angle = record_.gyr.getLength() * (now - std::exchange(lastDataTime_, now));
    const Vector3d axis = directionOf(record_.gyr);
    // Multiplied from the right, because the gyroscope measures about the axes of the body as it's
    // turned by then.
    delta_.rotation = delta_.rotation * Quaternion().fromAngleAxis(axis.X, axis.Y, axis.Z, angle).toMatrix();
}

bool ForwardedRawDataSource::getGPS(GPS_Data& fix) {
    fix = record_.gps;
    return record_.gpsAvail;
}

bool ForwardedRawDataSource::getAcc(Vector3d& acc) {
    acc = record_.acc;
    return record_.accAvail;
}

bool ForwardedRawDataSource::getGyro(Vector3d& radiansPerSec) {
    radiansPerSec = record_.gyr;
    return record_.gyrAvail;
}

bool ForwardedRawDataSource::getMag(Vector3d& mag) {
    mag = record_.mag;
    return record_.magAvail;
}

bool ForwardedRawDataSource::receiveUnCorrectedAcc(Vector3d& acc) {
    acc = accAtRest;
    return record_.accAvail;
}

bool ForwardedRawDataSource::getIntegratedMatrix(Matrix3x3& attitude) {
    attitude = interpolated_;
    return record_.gyrAvail;
}

bool ForwardedRawDataSource::getDeltaMatrix(Matrix3x3& rotation, double& t0, double& t1) {
    constexpr double shortestSpanSecs = 1e-6;
    // Taking the rotation resets it, so no turn is handed out twice.
    rotation = std::exchange(delta_.rotation, {});
    t0 = std::exchange(delta_.t0, delta_.t1 - shortestSpanSecs);
    t1 = delta_.t1;
    return record_.gyrAvail;
}
