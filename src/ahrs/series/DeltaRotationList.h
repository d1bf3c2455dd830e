#pragma once

#include <deque>

#include "foundation/math/Matrix3x3.h"

/// How the gyroscope has turned between two times, in seconds.
struct DeltaRotation {
    Matrix3x3 rotation;
    double t0 = 0;
    double t1 = 0;
};

/// The steps of the gyroscope during the last seconds. They have to come in the order of their times.
class DeltaRotationList {
public:
    explicit DeltaRotationList(double spanSecs) : spanSecs_(spanSecs) {}

    void addSample(const DeltaRotation& step);

    /// The rotation of all steps that lie between the two times, give or take a millisecond.
    Matrix3x3 integrate(double t0, double t1) const;

    /// The same; afterwards forgets the steps that ended before `dropBefore`.
    Matrix3x3 integrate(double t0, double t1, double dropBefore);

    /// From a time up to the newest step. Forgets the steps before it.
    Matrix3x3 integrateSince(double time);

    bool empty() const { return steps_.empty(); }
    const DeltaRotation& getLast() const { return steps_.back(); }

private:
    void forgetBefore(double time);

    double spanSecs_;
    std::deque<DeltaRotation> steps_;  // oldest first
};
