/*
 * Follows the measured difference at a limited speed, and sorts sudden jumps into errors to wait
 * out and changes to accept. measure() stores each fix in last_ before isDisbelieved() compares it
 * with what was believed earlier.
 */
#include "sensors/core/AltitudeDifference.h"

#include <algorithm>
#include <cmath>
#include <utility>

constexpr double longestDoubtSecs = 40, longestErrorSecs = 120, wanderFt = 50;

void AltitudeDifference::measure(double nowSecs, double altimeterFt, double satellitesFt) {
    constexpr double feetPerSecond = 0.5, feetPerFootClimbed = 0.15;
    const double differenceFt = altimeterFt - satellitesFt;
    const std::optional<Fix> before = std::exchange(last_, Fix{nowSecs, altimeterFt, differenceFt});
    if (!before || nowSecs - before->secs > longestDoubtSecs) {
        believedFt_ = differenceFt;
        steadySinceSecs_ = nowSecs;
        formerFt_.reset();
        doubtedSinceSecs_.reset();
        return;
    }
    const double slowFt = feetPerSecond * (nowSecs - before->secs);
    const double excessFt = std::abs(differenceFt - believedFt_) - wanderFt;
    double mostFt = slowFt + feetPerFootClimbed * std::abs(altimeterFt - before->altimeterFt);
    // In level flight, one second after the last fix, the limit is 0.5 ft: a difference 50 ft off
    // moves the belief by half a foot, while one 200 ft off is a jump.
    if (excessFt <= mostFt) {
        doubtedSinceSecs_.reset();
    } else if (isDisbelieved(nowSecs)) {
        mostFt = slowFt;
    } else {
        // An accepted jump of 200 ft moves the belief by 150 at once; the last 50 follow slowly.
        mostFt = excessFt;
        // Only a belief older than 80 seconds is worth returning to; a shorter one may itself stem
        // from an error.
        const bool wasSure = nowSecs - steadySinceSecs_ > 2 * longestDoubtSecs;
        if (wasSure) formerFt_ = believedFt_;
        steadySinceSecs_ = nowSecs;
        doubtedSinceSecs_.reset();
    }
    believedFt_ = std::clamp(differenceFt, believedFt_ - mostFt, believedFt_ + mostFt);
}

bool AltitudeDifference::isDisbelieved(double nowSecs) {
    // A return to the former value within 120 seconds ends the error, and is accepted without a
    // new doubt.
    const bool isRightAgain = formerFt_ && nowSecs - steadySinceSecs_ < longestErrorSecs &&
                              std::abs(last_->differenceFt - *formerFt_) < wanderFt;
    if (isRightAgain) return false;
    if (!doubtedSinceSecs_) doubtedSinceSecs_ = nowSecs;
    const double steadySecs = *doubtedSinceSecs_ - steadySinceSecs_;
    // After 10 steady seconds a jump is doubted for 10, after 300 for 40.
    return nowSecs - *doubtedSinceSecs_ < std::min(steadySecs, longestDoubtSecs);
}

void AltitudeDifference::catchUp() {
    if (last_ && !doubtedSinceSecs_) believedFt_ = last_->differenceFt;
}
