/*
 * Gathers rotations and accelerations and sums them up for a window of time, again only after new
 * samples or a move.
 */
#include "ahrs/estimators/AWindowEstimation.h"

void AWindowEstimation::setAcc_rel(const Vector3d& acc, double time) {
    accHistory_.add(acc, time);
    accReceived_ = true;
    isWindowMeasured_ = false;
}

void AWindowEstimation::setDeltaRotation(const Matrix3x3& rotation, double t0, double t1) {
    deltaRotations_.addSample({rotation, t0, t1});
    deltaRotationReceived_ = true;
    isWindowMeasured_ = false;
}

void AWindowEstimation::moveWindow(double start, double end) {
    if (isWindowMeasured_ && start == window_.start && end == window_.end) return;
    window_.start = start;
    window_.end = end;
    window_.rotation = deltaRotations_.integrate(start, end, start);
    window_.halfRotation = halfOf(window_.rotation);
    // With no mean for the window the former one stays, at first accAtRest.
    window_.averageAcc = accHistory_.takeMean(start, end).value_or(window_.averageAcc);
    isWindowMeasured_ = true;
}

Matrix3x3 AWindowEstimation::rotationSinceMiddle() const {
    // Ends a second late so that rotations stamped just after the iteration time count too.
    return deltaRotations_.integrate(window_.middle(), iterationTime_ + 1);
}
