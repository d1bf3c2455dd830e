#pragma once

#include <deque>
#include <optional>

#include "ahrs/series/motion.h"

/// The accelerometer's samples of the last seconds, for means over spans that move forward in time.
class AccelerationHistory {
public:
    explicit AccelerationHistory(double spanSecs) : spanSecs_(spanSecs) {}

    /// Skips a sample that follows the newest one within a millisecond.
    void add(const Vector3d& acc, double time);

    /// The mean from t0 to t1, with the first and the last sample held to the ends. Forgets the samples
    /// before t0. Nothing when none is left, or when the span is empty.
    std::optional<Vector3d> takeMean(double t0, double t1);

    void forgetBefore(double time);

private:
    struct Entry {
        Vector3d acc;
        double time;
    };

    double spanSecs_;
    std::deque<Entry> entries_;  // oldest first
};
