/*
 * Each fix adds one sample to two series, the acceleration of the path and the accelerometer's
 * mean over the same span. Their blur is then fitted to the pace of the fixes. A calculation
 * aligns the two blurred values along the ground track and adds the rotations since their common
 * time.
 */
#include "ahrs/estimators/Gps_and_Acc_at_high_velocities_RotationEstimation.h"

using AtHighSpeed = Gps_and_Acc_at_high_velocities_RotationEstimation;

constexpr SampleListSettings firstBlur{.resolution = rawResolutionSecs, .sigma = 1};

AtHighSpeed::Gps_and_Acc_at_high_velocities_RotationEstimation(double now)
    : accAbsSeries_(firstBlur, -accAtRest, now - 1), accRelSeries_(firstBlur, accAtRest, now - 1) {}

void AtHighSpeed::setAverageAcc_abs(const Vector3d& acc, double t0, double t1) {
    const auto [start, end] = std::minmax(t0, t1);
    if (start + 1e-8 >= end) return;
    const double middle = std::midpoint(start, end);
    accAbsSeries_.addSample(acc, middle);
    // When the accelerometer gave nothing for the span, its last mean is repeated, so that both
    // series keep the same times and their blurs stay comparable.
    accRelSeries_.addSample(accHistory_.takeMean(start, end).value_or(accRelSeries_.newest().value), middle);
    adaptBlurToUpdate(middle);
}

void AtHighSpeed::adaptBlurToUpdate(double time) {
    constexpr int intervals = 3;
    if (!updateTimes_) {  // as if there had been one each second
        updateTimes_.emplace(intervals + 1, 0.0);
        // Oldest first, so that the entry read below is the oldest one.
        for (int secs = intervals; secs > 0; --secs) updateTimes_->push(time - secs);
    }
    updateTimes_->push(time);
    // The mean spacing of the last three updates, times the factor. At the first fix this is 3 / 3
    // * 3 = 3 s; with fixes 0.2 s apart it settles at 0.6 s.
    const double sigma = (time - (*updateTimes_)[intervals]) / intervals * gpsSigmaOverT_;
    accAbsSeries_.setWindow(rawResolutionSecs, sigma);
    accRelSeries_.setWindow(rawResolutionSecs, sigma);
}

void AtHighSpeed::setAcc_rel(const Vector3d& acc, double time) {
    accHistory_.add(acc, time);
    accReceived_ = true;
}

void AtHighSpeed::setDeltaRotation(const Matrix3x3& rotation, double t0, double t1) {
    deltaRotations_.addSample({rotation, t0, t1});
}

bool AtHighSpeed::calculateRotationMatrix(Matrix3x3& result) {
    const Vector3d accAbs = accAbsSeries_.calcLastValueBlured();
    const Vector3d accRel = accRelSeries_.calcLastValueBlured();
    if (isFlat(directionOf(accAbs)) || isFlat(directionOf(accRel))) return false;
    // One blurred time serves for both, as their samples share times and window.
    result = alignWithFlightPath(accRel, accAbs, groundTrack_) *
             deltaRotations_.integrateSince(accAbsSeries_.bluredTime());
    return accRel.getLength() > weightlessAcc && isFixAccepted();
}
