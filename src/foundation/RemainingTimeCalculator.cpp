#include "foundation/RemainingTimeCalculator.h"

#include <cmath>

RemainingTimeCalculator::RemainingTimeCalculator(double startProgress, double startTime,
                                                 double minimumInterval)
    : lastProgress_(startProgress), lastTime_(startTime), minimumInterval_(minimumInterval) {}

void RemainingTimeCalculator::update(double progress, double time) {
    const double interval = time - lastTime_;
    if (!(interval > minimumInterval_)) return;
    // A standstill counts once it is over, as part of a longer interval.
    if (!(progress > lastProgress_ + 1e-4)) return;

    addRate((progress - lastProgress_) / interval, (lastTime_ + time) / 2);
    lastTime_ = time;
    lastProgress_ = progress;
    if (smoothedRate_ > 1e-6) remainingTime_ = (1 - progress) / smoothedRate_;
}

void RemainingTimeCalculator::addRate(double rate, double time) {
    constexpr double decay = 0.23025850929940456;  // per second: the weight falls to a tenth in 10 s
    if (!rateKnown_) {
        smoothedRate_ = rate;
        rateKnown_ = true;
    } else if (time - rateTime_ > minimumInterval_ / 2) {
        const double weight = std::exp(-decay * (time - rateTime_));
        smoothedRate_ = (1 - weight) * rate + weight * smoothedRate_;
    } else {
        return;
    }
    rateTime_ = time;
}
