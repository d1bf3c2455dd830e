#pragma once

#include <optional>

#include "ahrs/series/motion.h"

/// Tells from accelerometer and gyroscope when the device lies still, and what they read meanwhile.
class RestDetector {
public:
    enum Result {
        AtRest,
        NewMeans,  // at rest for another ten seconds
        NoRest
    };

    struct Means {
        Vector3d acc;
        Vector3d gyro;
    };

    /// How fast the readings may change: in m/s³, and in degrees per s².
    RestDetector(double accThreshold, double gyroThreshold);

    /// What others know of it.
    enum class Aircraft { Moves, MayStand, Stands };
    /// A cheap gyroscope turns fast at rest. Only where the aircraft surely stands, that is taken for rest.
    Result add(const Vector3d& acc, const Vector3d& gyro, double time, Aircraft aircraft);

    /// Of the last full ten seconds.
    const Means& getMeans() const { return means_; }

private:
    struct Window {
        double start;
        Means sum;
        int count;
        bool isSure;  // the aircraft has stood all the time
    };

    bool isStill();

    double accThreshold_;
    double gyroThreshold_;
    SampleList<Vector3d> acc_;
    SampleList<Vector3d> gyro_;
    std::optional<Window> window_;  // while at rest
    Means means_;
};
