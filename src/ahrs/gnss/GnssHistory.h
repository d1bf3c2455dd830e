#pragma once

#include "ahrs/series/motion.h"
#include "foundation/FIFOBuffer.h"
#include "sensors/records/GPS_Data.h"

/// The last three fixes, and the smoothed velocity and acceleration that follow from them.
class GnssHistory {
public:
    struct Velocity {
        Vector3d value;
        double time = 0;
    };

    explicit GnssHistory(double now) : fixTimes_(3, now), velocities_(2, {{}, now}) {}

    /// As if the aircraft had stood at this fix all the time.
    void restart(const GPS_Data& fix, double time);
    void add(const GPS_Data& fix, double time);

    // Age 0 is the newest.
    const GPS_Data& newestFix() const { return newestFix_; }
    double fixTime(int age) const { return fixTimes_[age]; }
    const Velocity& velocity(int age) const { return velocities_[age]; }

    /// Smoothed once more, and with one g upwards added.
    Vector3d absoluteAcceleration() const { return bluredAcc_ - accAtRest; }

    /// Sets position, altitude and ground speed to what they will be some time after the newest fix, if the
    /// acceleration dies away. False, and nothing is set, when the aircraft would then rise or fall
    /// incredibly.
    bool extrapolate(GPS_Data& fix, double secs) const;

private:
    GPS_Data newestFix_;
    FIFOBuffer<double> fixTimes_;
    FIFOBuffer<Velocity> velocities_;
    Vector3d latestAcc_;
    Vector3d bluredAcc_;
    SampleList<Vector3d> velocityList_{{.resolution = 0.05, .sigma = 2.0 / 3}, {}, 0};
    SampleList<Vector3d> accList_{{.resolution = 0.05, .sigma = 1}, {}, 0};
};
