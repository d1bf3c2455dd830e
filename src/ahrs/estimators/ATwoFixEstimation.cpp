/*
 * Files the averages of each fix by the middle of their span and joins entries of equal age into
 * velocities.
 */
#include "ahrs/estimators/ATwoFixEstimation.h"

void ATwoFixEstimation::file(FIFOBuffer<Entry>& ring, double value, double t0, double t1) {
    // A span must not start before the newest entry: after 10 to 11 s, filed at 10.5, the same
    // span is refused and 11 to 12 is taken.
    if (t0 >= ring[0].time - 0.0001) ring.push({value, std::midpoint(t0, t1)});
}

void ATwoFixEstimation::setAverageVel_abs(const Vector3d& velocity, double t0, double t1) {
    file(lastVerticalSpeeds_, velocity.Y, t0, t1);
}

void ATwoFixEstimation::setAverageGroundtrack(double trackDeg, double t0, double t1) {
    file(lastTracks_, trackDeg, t0, t1);
}

void ATwoFixEstimation::setAverageGroundspeed(double speed, double t0, double t1) {
    file(lastGroundspeeds_, speed, t0, t1);
}

void ATwoFixEstimation::setAcc_rel(const Vector3d& acc, double time) {
    accHistory_.add(acc, time);
    accReceived_ = true;
}

ATwoFixEstimation::Fix ATwoFixEstimation::getFix(int age) const {
    // Entries match by age alone, so the three setters need the same spans.
    const Entry& speed = lastGroundspeeds_[age];
    const Vector3d level = trackDirection(lastTracks_[age].value) * speed.value;
    return {speed.time, speed.value, level + upAxis * lastVerticalSpeeds_[age].value};
}

double ATwoFixEstimation::meanTrackDeg() const {
    // A plain mean of 350 and 10 degrees would be 180, the opposite way.
    return lastTracks_[1].value + 0.5 * AngleDiff(lastTracks_[0].value, lastTracks_[1].value);
}

std::optional<Vector3d> ATwoFixEstimation::takeMeanAcc() {
    const auto [start, end] = std::minmax(lastGroundspeeds_[0].time, lastGroundspeeds_[1].time);
    return accHistory_.takeMean(start, end);
}
