#include "devices/flybox/DeadReckoning.h"

#include <algorithm>
#include <utility>

#include "devices/measurements.h"
#include "foundation/geo/geodesy.h"
#include "foundation/geo/units.h"
#include "foundation/math/angles.h"
#include "sensors/records/GPS_Data.h"

constexpr int goodFixesNeeded = 3;
constexpr double longestSecs = 5;
constexpr double velocitySecsToATenth = 1;
constexpr double fadingSecs = 6.153129380622034;  // the acceleration loses 15 % a second

bool isGoodFix(const GPS_Data& fix) {
    return fix.pdop < 5 && fix.fixQuality != 0 && fix.satellites > 3 && fix.status != 0 &&
           fix.altitudeAvailable && fix.positionAvailable && (fix.trackAvailable || fix.groundSpeed > 5);
}

DeadReckoning::DeadReckoning(double now)
    : fixTime_(now), previousFixTime_(now), smoothing_(velocitySecsToATenth), velocityTime_(now) {}

void DeadReckoning::addFix(const GPS_Data& fix, double now) {
    if (!areMeasurements(fix.groundSpeed, fix.groundTrack)) {
        goodFixes_ = 0;
        return;
    }
    goodFixes_ = isGoodFix(fix) ? std::min(goodFixes_ + 1, goodFixesNeeded) : 0;
    position_ = {fix.longitude, fix.latitude};
    const double time = 0.5 * fixTime_ + 0.5 * previousFixTime_;
    previousFixTime_ = std::exchange(fixTime_, now);

    const double speed = fix.groundSpeed * metresPerSecondPerKnot, track = fix.groundTrack / degreesPerRadian;
    const Vector velocity = smoothing_.add({speed * std::sin(track), 0, speed * std::cos(track)}, time);
    acceleration_ = time > velocityTime_ ? (velocity - velocity_) / (time - velocityTime_) : Vector();
    velocity_ = velocity;
    velocityTime_ = time;
}

std::optional<DeadReckoning::Estimate> DeadReckoning::estimate(double now) const {
    const double elapsed = now - fixTime_;
    if (goodFixes_ < goodFixesNeeded || elapsed > longestSecs) return {};

    const Vector wholeGain = acceleration_ * fadingSecs;  // of velocity, until the acceleration has faded
    const Vector gain = wholeGain * (1 - std::exp(-elapsed / fadingSecs));
    const Vector way = (velocity_ + wholeGain) * elapsed - gain * fadingSecs;
    ChartPosition position = Vector3df642ChartPosition(position_, way);
    position.longitude = Angle180(position.longitude);  // as the fixes have it
    return Estimate{position, (velocity_ + gain).getLength() / metresPerSecondPerKnot};
}
