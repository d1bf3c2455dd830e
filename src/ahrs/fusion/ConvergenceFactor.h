#pragma once

#include "ahrs/debugText.h"
#include "ahrs/series/motion.h"
#include "foundation/math/SmoothingFilter.h"

/// Lets the references pull less while the acceleration changes sideways or along the aircraft, as it does
/// when taxiing, taking off and braking: they are at their worst then.
class ConvergenceFactor {
public:
    explicit ConvergenceFactor(double now);

    void setDebugStream(std::ostream* stream) { debugStream_ = stream; }

    /// The convergence parameter to use instead of the given one. `accChange` is in m/s³. In a banked turn
    /// with good GNSS it stays as it is.
    double apply(double convergence, const Vector3d& accChange, bool isInBankedTurn, double time);

    /// After a calibration the attitude has to find its place again, at full speed.
    void OnCalibrated(double time);

private:
    double holdMinimum(double factor, double time);

    bool isActive_ = true;
    double calibrationTime_ = 0;
    double bankedTurnTime_;
    double minimum_ = 1;
    double minimumTime_ = 0;
    SmoothingFilter<double> meanFactor_{90};
    std::ostream* debugStream_ = nullptr;
};
