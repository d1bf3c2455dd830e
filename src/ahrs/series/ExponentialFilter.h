#pragma once

#include <cmath>
#include <optional>

/// A first-order low pass that doesn't depend on how often it is fed. Starts with its first value.
template <class Value>
class ExponentialFilter {
public:
    /// After a second the past still weighs exp(-ratePerSec).
    explicit ExponentialFilter(double ratePerSec) : ratePerSec_(ratePerSec) {}

    /// Ignores a value that follows the last one within a millisecond. Returns value().
    const Value& add(const Value& value, double time) {
        if (lastTime_ && time - *lastTime_ <= 0.001) return value_;
        const double past = lastTime_ ? std::exp(-ratePerSec_ * (time - *lastTime_)) : 0;
        value_ = value * (1 - past) + value_ * past;
        lastTime_ = time;
        return value_;
    }

    const Value& value() const { return value_; }

private:
    double ratePerSec_;
    Value value_{};
    std::optional<double> lastTime_;
};
