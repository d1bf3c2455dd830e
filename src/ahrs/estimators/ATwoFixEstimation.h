/*
 * Holds the two newest tracks, ground speeds and vertical speeds, alongside recent accelerometer
 * samples. Derived classes take the two fixes as velocities, with the mean track and the mean
 * acceleration over the same time.
 */
#pragma once

#include <optional>

#include "ahrs/estimators/AGnssAccelerationEstimation.h"
#include "ahrs/series/AccelerationHistory.h"
#include "foundation/FIFOBuffer.h"

/// Base of the estimators that work out the acceleration themselves, from the last two fixes.
class ATwoFixEstimation : public AGnssAccelerationEstimation {
public:
    void setAverageVel_abs(const Vector3d& velocity, double t0, double t1) override;
    void setAverageGroundtrack(double trackDeg, double t0, double t1) override;
    void setAverageGroundspeed(double speed, double t0, double t1) override;
    void setAcc_rel(const Vector3d& acc, double time) override;

protected:
    struct Fix {
        double time;
        double groundspeed;
        Vector3d velocity;
    };

    Fix newestFix() const { return getFix(0); }
    Fix previousFix() const { return getFix(1); }
    double meanTrackDeg() const;

    /// What the accelerometer has measured between the two.
    std::optional<Vector3d> takeMeanAcc();

private:
    struct Entry {
        double value = 0;
        double time = 0;
    };

    static void file(FIFOBuffer<Entry>& ring, double value, double t0, double t1);
    // Age 0 is the newest entry, 1 the one before.
    Fix getFix(int age) const;

    AccelerationHistory accHistory_{30};
    // Until two fixes are in, the rings still yield zeros at time 0, so such an entry is no
    // measurement.
    FIFOBuffer<Entry> lastTracks_{2, {0, 0}};
    FIFOBuffer<Entry> lastGroundspeeds_{2, {0, 0}};
    FIFOBuffer<Entry> lastVerticalSpeeds_{2, {0, 0}};
};
