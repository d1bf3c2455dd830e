#include "ahrs/calibration/RestDetector.h"

#include <utility>

constexpr double windowSecs = 10;
// More than what most sensors read at rest before they are calibrated, less than in a turn
constexpr double gravityTolerance = 0.5;  // m/s²
constexpr double fastestRestDegPerSec = 2;

/// A steady turn changes the readings no more than rest does.
static bool isNoTurn(const RestDetector::Means& means) {
    return std::abs(means.acc.getLength() - oneG) < gravityTolerance &&
           means.gyro.getLength() * degreesPerRadian < fastestRestDegPerSec;
}

/// Its first sample keeps the device from counting as still before there are enough real ones.
static SampleList<Vector3d> makeList() {
    constexpr SampleListSettings settings{.resolution = rawResolutionSecs, .sigma = 1};
    const Vector3d farOff(9999);
    SampleList<Vector3d> list(settings, farOff, 0);
    list.addDerivative(settings, farOff, 0);
    return list;
}

RestDetector::RestDetector(double accThreshold, double gyroThreshold)
    : accThreshold_(accThreshold), gyroThreshold_(gyroThreshold), acc_(makeList()), gyro_(makeList()) {}

bool RestDetector::isStill() {
    return acc_.derivative()->calcLastValueBlured().getLength() < accThreshold_ &&
           gyro_.derivative()->calcLastValueBlured().getLength() * degreesPerRadian < gyroThreshold_;
}

RestDetector::Result RestDetector::add(const Vector3d& acc, const Vector3d& gyro, double time,
                                       Aircraft aircraft) {
    acc_.addSample(acc, time);
    gyro_.addSample(gyro, time);
    if (aircraft == Aircraft::Moves || !isStill()) {
        window_.reset();
        return NoRest;
    }
    if (window_ && time - window_->start < windowSecs) {
        window_->sum.acc += acc;
        window_->sum.gyro += gyro;
        ++window_->count;
        window_->isSure = window_->isSure && aircraft == Aircraft::Stands;
        return AtRest;
    }
    const auto full = std::exchange(window_, Window{time, {acc, gyro}, 1, aircraft == Aircraft::Stands});
    if (!full) return AtRest;
    const Means means = {full->sum.acc / full->count, full->sum.gyro / full->count};
    if (!full->isSure && !isNoTurn(means)) return NoRest;
    means_ = means;
    return NewMeans;
}
