#pragma once

/// Lets the first few events of each second through, so that a flood can't fill the console.
class RateLimit {
public:
    explicit RateLimit(int perSecond) : perSecond_(perSecond) {}

    /// Whether this event is one of them.
    bool take(double nowSecs) {
        if (const auto second = static_cast<long>(nowSecs); second != second_) {
            second_ = second;
            taken_ = 0;
        }
        if (taken_ == perSecond_) return false;
        ++taken_;
        return true;
    }

private:
    const int perSecond_;
    long second_ = 0;
    int taken_ = 0;
};
