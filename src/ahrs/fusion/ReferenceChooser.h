#pragma once

#include <vector>

#include "ahrs/FusionSettings.h"
#include "ahrs/fusion/FlightRegime.h"

/// The reference attitudes of one pass.
struct References {
    std::vector<Matrix3x3> attitudes;
    WarningLevels levels;  // the estimator's opinion of attitude and heading; WRONG without one
    double convergence = 0;
    Vector3d reliability;
    const IRotationEstimation* estimator = nullptr;  // null for the grid
    bool allowGyroCalibration = false;
};

/// Asks the estimator that the settings and the phase of flight call for.
class ReferenceChooser {
public:
    /// The estimators have to outlive it; some may be null.
    ReferenceChooser(const FusionSettings& settings, const RotationEstimations& estimators)
        : settings_(settings),
          estimators_(estimators),
          particleTopSpeed_(settings.fallbackSpeedKnots * metresPerSecondPerKnot) {}

    void setParticleTopSpeed(double speed) { particleTopSpeed_ = speed; }
    void setDebugStream(std::ostream* stream) { debugStream_ = stream; }

    /// Valid until the next call.
    const References& choose(FlightRegime::Regime regime, ISensor::WarningLevel gnssLevel);

private:
    enum class Path { Single, Combined, Particles, Grid };

    struct Choice {
        Path path;
        IRotationEstimationFactory::Type type;
    };

    Choice getChoice(FlightRegime::Regime regime) const;

    void askOnce(IRotationEstimation& estimator);
    void askForValid(IRotationEstimation& estimator);
    void askForSpeeds(IRotationEstimation& estimator);
    void askForGrid(IRotationEstimation& estimator);
    /// Whether it is valid.
    bool addAttitude(IRotationEstimation& estimator);

    const FusionSettings settings_;
    const RotationEstimations& estimators_;
    double particleTopSpeed_;
    References references_;
    std::ostream* debugStream_ = nullptr;
};
