/*
 * Collects ground speeds and tracks in two series and reads them back for the window of the base
 * class. Each pass needs setIterationTime and setWarningLevels before chooseGroundTrack, which
 * goes by both.
 */
#include "ahrs/estimators/AGroundSpeedEstimation.h"

constexpr double rotationSpanSecs = 10;
constexpr double trackTimeoutSecs = 3;
constexpr double slowestSpeedForTrack = 2.5;

AGroundSpeedEstimation::AGroundSpeedEstimation(double now, double seriesSigma)
    : AWindowEstimation(rotationSpanSecs),
      groundspeeds_({rawResolutionSecs, seriesSigma}, 0, now),
      groundVectors_({rawResolutionSecs, seriesSigma}, forwardAxis, now) {}

void AGroundSpeedEstimation::setAverageGroundtrack(double trackDeg, double t0, double t1) {
    // A value averaged over a span belongs to its middle: 10 to 11 s is filed at 10.5. As a
    // vector, the track has no jump between 359 and 0 degrees.
    groundVectors_.addSample(trackDirection(trackDeg), std::midpoint(t0, t1));
}

void AGroundSpeedEstimation::setAverageGroundspeed(double speed, double t0, double t1) {
    groundspeeds_.addSample(speed, std::midpoint(t0, t1));
}

void AGroundSpeedEstimation::setWarningLevels(WarningLevels& levels, ISensor::WarningLevel gnssLevel) {
    warningGood_ = gnssLevel == ISensor::GOOD;
    setLevels(levels, hasAccAndGyro() && warningGood_ ? ISensor::GOOD : ISensor::MAYBE_WRONG, gnssLevel,
              hasAcc());
}

AGroundSpeedEstimation::Speeds AGroundSpeedEstimation::getSpeeds(double maxAgeSecs) const {
    const auto newest = groundspeeds_.newest();
    if (iterationTime_ - newest.time > maxAgeSecs) return {newest.value, newest.value};
    return {valueAt(groundspeeds_, window().start), valueAt(groundspeeds_, window().end)};
}

std::optional<Matrix3x3> AGroundSpeedEstimation::chooseGroundTrack(const Speeds& speeds) {
    if (warningGood_) lastGoodTime_ = iterationTime_;
    // A short spell of bad levels does not drop the track: if the last good one came at 100 s, it
    // serves until just before 103.
    const bool isTrackGood = iterationTime_ - lastGoodTime_ < trackTimeoutSecs &&
                             std::min(speeds.start, speeds.end) > slowestSpeedForTrack;
    // Without a magnetometer even a poor track is used, as there is no compass to turn to.
    if (!isTrackGood && bluredMag_) {
        axisReliability_ = reliabilityByCompass(warningGood_);
        return {};
    }
    axisReliability_ = {1, 1, 1};
    return Matrix3x3(upAxis, directionOf(valueAt(groundVectors_, window().middle())));
}
