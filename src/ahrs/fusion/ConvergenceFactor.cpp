/*
 * Scales the pull of the references by a factor from 0 to 1, where a convergence of 1 means no
 * pull at all. The factor comes from the horizontal change of acceleration, its lows are held for
 * a while, and a running mean limits how long it may stay small. A calibration suspends all this
 * for 5 s.
 */
#include "ahrs/fusion/ConvergenceFactor.h"

constexpr double holdSecs = 2;
constexpr double pauseAfterCalibrationSecs = 5;

// The factor falls from 1 at this change, in m/s³, to 0 at three times as much.
constexpr double calmChange = 0.34241621434420827;
constexpr double fallPerChange = 1.4611012889902677;

// In air that stays rough, the gyroscope can't be left alone for good.
constexpr double leastLastingFactor = 0.5;

// Set back by the holding time, so no banked turn counts at the start.
ConvergenceFactor::ConvergenceFactor(double now) : bankedTurnTime_(now - holdSecs) {
    meanFactor_.add(1, now);
}

double ConvergenceFactor::apply(double convergence, const Vector3d& accChange, bool isInBankedTurn,
                                double time) {
    if (!isActive_) {
        isActive_ = time - calibrationTime_ > pauseAfterCalibrationSecs;
        meanFactor_.add(1, time);
        return convergence;
    }
    const double horizontalChange = std::hypot(accChange.X, accChange.Z);
    double factor = std::clamp(1 - (horizontalChange - calmChange) * fallPerChange, 0.0, 1.0);
    if (isInBankedTurn) bankedTurnTime_ = time;
    if (time - bankedTurnTime_ < holdSecs) {
        writeDebugLine(debugStream_, "normal convergence forced");
        factor = 1;
    }
    factor = holdMinimum(factor, time);
    // With a low mean, 0.6 becomes 0.66 and 0.3 becomes 0.5.
    if (meanFactor_.value() < leastLastingFactor) factor = std::clamp(1.1 * factor, leastLastingFactor, 1.0);
    meanFactor_.add(factor, time);
    writeDebugLine(debugStream_, "accDotHorizontal: ", horizontalChange, "\nfactor: ", factor,
                   "\nfactorFilter: ", meanFactor_.value());
    // A factor of 0.5 turns 0.98 into 0.99, which halves the pull.
    return 1 - (1 - convergence) * factor;
}

double ConvergenceFactor::holdMinimum(double factor, double time) {
    if (factor < minimum_) {
        minimumTime_ = time;
        return minimum_ = factor;
    }
    // The low is returned once more when its time is up; the next factor below 1 then sets a new
    // one.
    const double held = minimum_;
    if (time - minimumTime_ > holdSecs) minimum_ = 1;
    return held;
}

void ConvergenceFactor::OnCalibrated(double time) {
    isActive_ = false;
    calibrationTime_ = time;
}
