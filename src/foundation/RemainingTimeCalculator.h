#pragma once

/// Estimates how long an operation still takes from how far it has come. Smooths, so that the estimate is
/// calm.
class RemainingTimeCalculator {
public:
    /// Takes in no more than one progress in `minimumInterval`. All times in seconds.
    RemainingTimeCalculator(double startProgress, double startTime, double minimumInterval);

    /// `progress` runs from 0 to 1.
    void update(double progress, double time);

    bool hasRemainingTime() const { return remainingTime_ > 0.1; }
    double getRemainingTime() const { return remainingTime_; }

private:
    void addRate(double rate, double time);

    double lastProgress_;
    double lastTime_;
    double minimumInterval_;
    double remainingTime_ = 0;
    double smoothedRate_ = 0;  // progress per second
    double rateTime_ = 0;
    bool rateKnown_ = false;
};
