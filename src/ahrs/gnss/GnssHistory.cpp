/*
 * Derives velocity and acceleration from successive fixes and predicts from them where the
 * aircraft is between fixes. add() must get the fixes in order of time, since each step is a
 * difference from the one before. extrapolate() only reads this state.
 */
#include "ahrs/gnss/GnssHistory.h"

#include "foundation/geo/geodesy.h"

constexpr double accDecaySecs = 6.153129380622034;  // 85 % are left after a second
constexpr double knotsPerMps = 1.9438444924406046;
constexpr double fastestVerticalSpeed = 30;
constexpr double fastestSteepVerticalSpeed = 20;  // on a path steeper than 45°

void GnssHistory::restart(const GPS_Data& fix, double time) {
    newestFix_ = fix;
    fixTimes_ = {3, time};
    velocities_ = {2, {{}, time}};
    latestAcc_ = {};
}

void GnssHistory::add(const GPS_Data& fix, double time) {
    Vector3d measured = trackDirection(fix.groundTrack) * (fix.groundSpeed * metresPerSecondPerKnot);
    // Needs the previous fix and its time, so it must run before both are replaced below.
    if (time != fixTimes_[0]) measured.Y = (fix.altitude - newestFix_.altitude) / (time - fixTimes_[0]);
    newestFix_ = fix;
    fixTimes_.push(time);

    const double velocityTime = std::midpoint(fixTimes_[1], fixTimes_[2]);
    velocityList_.addSample(measured, velocityTime);
    velocities_.push({velocityList_.calcLastValueBlured(), velocityTime});

    const double step = velocityTime - velocity(1).time;
    // The first fix after a restart gives a step of 0, because all stored times are then equal.
    latestAcc_ = step == 0 ? Vector3d() : (velocity(0).value - velocity(1).value) / step;
    accList_.addSample(latestAcc_, velocityTime - step / 2);
    bluredAcc_ = accList_.calcLastValueBlured();
}

bool GnssHistory::extrapolate(GPS_Data& fix, double secs) const {
    // The acceleration decays exponentially, so this is the whole change in velocity it can still
    // cause. Starting from 1 m/s², that is 6.15 m/s, of which 0.92 m/s come in the first second.
    const Vector3d finalChange = latestAcc_ * accDecaySecs;
    const Vector3d change = finalChange * (1 - std::exp(-secs / accDecaySecs));
    const Vector3d current = velocity(0).value + change;
    const double vertical = std::abs(current.Y);
    const double horizontal = std::hypot(current.X, current.Z);
    // 25 m/s of climb passes at 50 m/s over the ground but fails at 20 m/s.
    if (vertical > fastestVerticalSpeed || (vertical > fastestSteepVerticalSpeed && horizontal < vertical))
        return false;

    // The integral of the velocity over the time. From rest, 1 m/s² leads 0.47 m far in the first
    // second, against 0.5 m without decay.
    const Vector3d way = (velocity(0).value + finalChange) * secs - change * accDecaySecs;
    const ChartPosition position =
        Vector3df642ChartPosition({newestFix_.longitude, newestFix_.latitude}, way);
    fix.longitude = Angle0to360(position.longitude);
    fix.latitude = position.latitude;
    fix.altitude = newestFix_.altitude + way.Y;
    fix.groundSpeed = horizontal * knotsPerMps;
    return true;
}
