#pragma once

#include <optional>

#include "foundation/geo/ChartPosition.h"
#include "foundation/irrlicht.h"
#include "foundation/math/SmoothingFilter.h"

class GPS_Data;

/// Whether position, altitude and velocity of a fix can be relied on.
bool isGoodFix(const GPS_Data& fix);

/// Moves the aircraft on between two fixes, with the velocity and the fading acceleration of the last ones.
/// Times are in seconds.
class DeadReckoning {
public:
    struct Estimate {
        ChartPosition position;
        double groundSpeedKt;
    };

    explicit DeadReckoning(double now);

    void addFix(const GPS_Data& fix, double now);

    /// Only after three good fixes in a row, and for five seconds.
    std::optional<Estimate> estimate(double now) const;

private:
    using Vector = irr::core::vector3d<double>;  // x east, z north

    int goodFixes_ = 0;
    ChartPosition position_;
    double fixTime_;
    double previousFixTime_;

    SmoothingFilter<Vector> smoothing_;
    Vector velocity_;  // m/s
    double velocityTime_;
    Vector acceleration_;
};
