/*
 * Chains the gyroscope's small rotations into one over a span of time, using whole steps without
 * interpolation.
 */
#include "ahrs/series/DeltaRotationList.h"

constexpr double toleranceSecs = 0.001;

void DeltaRotationList::addSample(const DeltaRotation& step) {
    steps_.push_back(step);
    // Counted from the step's start, so the new step itself stays.
    forgetBefore(step.t0 - spanSecs_ - toleranceSecs);
}

Matrix3x3 DeltaRotationList::integrate(double t0, double t1) const {
    Matrix3x3 product;
    for (const DeltaRotation& step : steps_) {
        // The steps are in order of time, so no later one can fit.
        if (step.t1 > t1 + toleranceSecs) break;
        // Matrix products depend on the order: older steps stand on the left. With t0 at 1 s, a
        // step from 0.9995 s still counts, while one from 0.99 s is left out whole.
        if (step.t0 >= t0 - toleranceSecs) product = product * step.rotation;
    }
    return product;
}

Matrix3x3 DeltaRotationList::integrate(double t0, double t1, double dropBefore) {
    const Matrix3x3 product = integrate(t0, t1);
    forgetBefore(dropBefore);
    return product;
}

Matrix3x3 DeltaRotationList::integrateSince(double time) {
    // getLast() needs at least one step.
    return empty() ? Matrix3x3() : integrate(time, getLast().t1, time);
}

void DeltaRotationList::forgetBefore(double time) {
    while (!steps_.empty() && steps_.front().t1 < time) steps_.pop_front();
}
