#pragma once

#include <cmath>
#include <optional>

/// Smooths values that come at any intervals: the older one is, the less it counts. Starts with its first
/// value.
template <class Value>
class SmoothingFilter {
public:
    /// Of what a value counts, this share is left after that many seconds.
    explicit SmoothingFilter(double secs, double shareLeft = 0.1) : decay_(-std::log(shareLeft) / secs) {}

    /// Takes the value measured at a time in seconds, but none within a millisecond of the last. Returns
    /// value().
    const Value& add(const Value& value, double time) {
        constexpr double shortestSecs = 0.001;
        if (lastTime_ && !(time - *lastTime_ > shortestSecs)) return value_;
        const double kept = lastTime_ ? std::exp(-decay_ * (time - *lastTime_)) : 0;
        value_ = value * (1 - kept) + value_ * kept;
        lastTime_ = time;
        return value_;
    }

    const Value& value() const { return value_; }

private:
    double decay_;  // per second
    Value value_{};
    std::optional<double> lastTime_;
};
