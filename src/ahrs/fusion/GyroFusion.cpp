#include "ahrs/fusion/GyroFusion.h"

#include <utility>

#include "foundation/math/Quaternion.h"

namespace {

constexpr double shortestStepSecs = 0.025;
// So long after a change of the estimator, corrections tell nothing of the gyroscope.
constexpr double settlingSecs = 30;
constexpr double fullWindowSecs = 120;
constexpr double fastestRestKnots = 1;
constexpr double slerpThreshold = 0.05;

/// A weighted mean of rotations, one slerp at a time.
class RotationMean {
public:
    void add(const Quaternion& rotation, double weight) {
        if (totalWeight_ == 0) {
            mean_ = rotation;
        } else if (totalWeight_ + weight >= 1e-6) {
            mean_.slerp(mean_, rotation, weight / (totalWeight_ + weight), slerpThreshold);
        } else {
            return;
        }
        totalWeight_ += weight;
    }

    Matrix3x3 toMatrix() const { return mean_.toMatrix(); }

private:
    Quaternion mean_;
    double totalWeight_ = 0;
};

/// Rises from 0 over a hundredth at half the time to 1.
double recovery(double partOfTime) { return std::pow(std::clamp(partOfTime, 0.0, 1.0), 6.6439); }

}  // namespace

GyroFusion::GyroFusion(double autoCalibFactor, double restAccThreshold, double restGyrThreshold,
                       double recoveryTime, double now)
    : autoCalibFactor_(autoCalibFactor),
      recoveryTime_(recoveryTime),
      lastFusionTime_(now),
      estimatorChangeTime_(now),
      windowStart_(now),
      rest_(restAccThreshold, restGyrThreshold) {}

double GyroFusion::angle2weight(double angle) {
    return std::max(std::pow(1 - angle / halfTurnRadians, 32), 1e-7);
}

bool GyroFusion::fuseN(double time, const Matrix3x3& gyroMatrix, std::span<const Matrix3x3> references,
                       double base, const void* estimator, const Vector3d& reliability, Matrix3x3& out) {
    if (std::exchange(estimator_, estimator) != estimator) {
        estimatorChangeTime_ = time;
        restartWindow(time);
    }
    reliability_ = reliability;
    const double step = time - lastFusionTime_;
    if (step < shortestStepSecs) return false;
    lastFusionTime_ = time;  // the next reference doesn't make up for the time without one
    if (references.empty()) return false;

    const Quaternion gyro(gyroMatrix);
    const Quaternion gyroTilt(removeHeadingFromMatrix(gyroMatrix));
    const double pull = 1 - std::pow(base, step);
    RotationMean mean;
    for (const Matrix3x3& reference : references)
        mean.add(Quaternion().slerp(gyro, Quaternion(reference), pull, slerpThreshold),
                 angle2weight(gyroTilt.angleWith(Quaternion(removeHeadingFromMatrix(reference)))));
    const Matrix3x3 fused = mean.toMatrix();
    if (!isFinite(fused)) return false;

    out = fused;
    if (time - estimatorChangeTime_ > settlingSecs) {
        autoCalib(gyroMatrix, fused, time, step);
    } else {
        windowStart_ = time;
    }
    return true;
}

void GyroFusion::autoCalib(const Matrix3x3& gyroMatrix, const Matrix3x3& fused, double time, double step) {
    if (time <= windowStart_) return;
    correction_ += toDevice_ * rotationVectorOf(gyroMatrix.getTranspose() * fused);
    const Vector3d rate = correction_ / (time - windowStart_);
    if (correctionRate_) rateChange_ = (rate - *correctionRate_) / step;
    correctionRate_ = rate;
}

bool GyroFusion::checkGyroOffset(double time, Vector3d& offset, double minWindowSecs, double maxRateChange) {
    offset = {};
    const double elapsed = time - windowStart_;
    if (elapsed <= minWindowSecs || !rateChange_) return false;
    const double change =
        std::max({std::abs(rateChange_->X), std::abs(rateChange_->Y), std::abs(rateChange_->Z)});
    if (change * degreesPerRadian > maxRateChange) return false;

    const double strength = std::min(elapsed / fullWindowSecs, 1.0) * autoCalibFactor_ *
                            recovery((time - lastManualCalibration_) / recoveryTime_) *
                            recovery(2.5 * (time - lastRestCalibration_) / recoveryTime_);
    if (!std::isfinite(strength)) return false;
    offset = *correctionRate_ * reliability_ * strength;
    restartWindow(time);
    return true;
}

RestDetector::Result GyroFusion::detectRest(const Vector3d& acc, const Vector3d& gyro,
                                            double groundSpeedKnots, bool isSpeedSure, double time) {
    using enum RestDetector::Aircraft;
    const bool mayRest =
        time - lastManualCalibration_ > 0.5 * recoveryTime_ && groundSpeedKnots < fastestRestKnots;
    return rest_.add(acc, toDevice_ * gyro, time, !mayRest ? Moves : isSpeedSure ? Stands : MayStand);
}

SensorBias GyroFusion::getRestParams() const {
    return SensorBias::fromRest(rest_.getMeans().gyro, rest_.getMeans().acc.getLength());
}

void GyroFusion::OnManuallyCalibrated(double manualTime, double restTime) {
    lastManualCalibration_ = manualTime;
    lastRestCalibration_ = restTime;
}

void GyroFusion::resetAutoCalib(double time) {
    reliability_ = {};
    restartWindow(time);
}

void GyroFusion::restartWindow(double time) {
    windowStart_ = time;
    correction_ = {};
    correctionRate_.reset();
    rateChange_.reset();
}
