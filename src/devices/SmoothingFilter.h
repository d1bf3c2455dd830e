#pragma once

#include <cmath>

/// Smooths values that come at any intervals: an old one counts less the older it is.
template <class Value>
class SmoothingFilter {
public:
    /// An old value counts for a tenth after this time.
    explicit SmoothingFilter(double secondsToATenth) : decay_(std::log(10) / secondsToATenth) {}

    /// Takes the value measured at a time in seconds, and returns the smoothed one.
    Value add(const Value& value, double now) {
        constexpr double shortest = 0.001;
        if (isFirst_) {
            isFirst_ = false;
            smoothed_ = value;
            time_ = now;
        } else if (now - time_ > shortest) {
            const double kept = std::exp(-decay_ * (now - time_));
            smoothed_ = value * (1 - kept) + smoothed_ * kept;
            time_ = now;
        }
        return smoothed_;
    }

private:
    double decay_;  // per second
    bool isFirst_ = true;
    Value smoothed_{};
    double time_ = 0;
};
