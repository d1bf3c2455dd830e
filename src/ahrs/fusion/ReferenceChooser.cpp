#include "ahrs/fusion/ReferenceChooser.h"

using Factory = IRotationEstimationFactory;

ReferenceChooser::Choice ReferenceChooser::getChoice(FlightRegime::Regime regime) const {
    constexpr Choice combined{Path::Combined, Factory::DELTA_ROTATIONS};
    constexpr Choice particles{Path::Particles, Factory::FIXED_VELOCITY_DELTA_ROTATIONS};
    switch (settings_.estimationMode) {
        case EstimationMode::GyroAndEstimator:
        case EstimationMode::EstimatorOnly:
            return {Path::Single, settings_.estimatorType};
        case EstimationMode::SpeedParticles:
            return particles;
        case EstimationMode::Combined:
            return combined;
        case EstimationMode::ParticleGrid:
            return {Path::Grid, Factory::PARTICLE_DELTA_ROTATIONS};
        case EstimationMode::Automatic:
            break;
    }
    if (regime == FlightRegime::Moving) return combined;
    if (regime == FlightRegime::MovingWithoutGnss) return {Path::Single, Factory::DELTA_ROTATIONS};
    if (regime == FlightRegime::Slow) return {Path::Single, Factory::ACC_AND_MAG_AT_REST};
    return particles;
}

const References& ReferenceChooser::choose(FlightRegime::Regime regime, ISensor::WarningLevel gnssLevel) {
    writeDebugLine(debugStream_, "rState:", static_cast<int>(regime),
                   " mode: ", static_cast<int>(settings_.estimationMode));
    const auto [path, type] = getChoice(regime);
    IRotationEstimation* estimator = estimators_[type].get();
    references_.attitudes.clear();
    references_.levels.fill(ISensor::WRONG);
    references_.convergence = settings_.slerpPerSecond;
    references_.reliability = {};
    references_.estimator = path == Path::Grid ? nullptr : estimator;
    references_.allowGyroCalibration = false;
    if (!estimator) return references_;

    estimator->setWarningLevels(references_.levels, gnssLevel);
    switch (path) {
        case Path::Single:
            askOnce(*estimator);
            break;
        case Path::Combined:
            askForValid(*estimator);
            break;
        case Path::Particles:
            askForSpeeds(*estimator);
            break;
        case Path::Grid:
            askForGrid(*estimator);
            break;
    }
    references_.convergence = estimator->getConvergenceParameter();
    if (path == Path::Single)
        writeDebugLine(debugStream_, "single refrot slerpPerSecond: ", references_.convergence);
    if (!references_.attitudes.empty()) references_.reliability = estimator->getAxisReliability();
    return references_;
}

bool ReferenceChooser::addAttitude(IRotationEstimation& estimator) {
    Matrix3x3 attitude;
    const bool isValid = estimator.calculateRotationMatrix(attitude);
    const bool isUntouched = !isValid && attitude.elements == Matrix3x3().elements;
    if (isUntouched || !isFinite(attitude)) return false;
    references_.attitudes.push_back(attitude);
    return isValid;
}

void ReferenceChooser::askOnce(IRotationEstimation& estimator) {
    const bool isAutomatic = settings_.estimationMode == EstimationMode::Automatic;
    references_.allowGyroCalibration =
        addAttitude(estimator) && (isAutomatic || estimator.usableForGyroCalibration());
}

void ReferenceChooser::askForValid(IRotationEstimation& estimator) {
    references_.allowGyroCalibration = addAttitude(estimator);
    if (!references_.allowGyroCalibration) references_.attitudes.clear();
}

void ReferenceChooser::askForSpeeds(IRotationEstimation& estimator) {
    constexpr int particles = 50;
    for (int i = 0; i < particles; ++i) {
        estimator.setFallbackSpeed(particleTopSpeed_ * i / (particles - 1));
        addAttitude(estimator);
    }
    writeDebugLine(debugStream_, "particles:", particles, " maxV: ", particleTopSpeed_);
}

void ReferenceChooser::askForGrid(IRotationEstimation& estimator) {
    constexpr double weights[] = {1, 0.5, 0, -0.5, -1};
    references_.allowGyroCalibration = true;
    for (const double forwardWeight : weights)
        for (const double speedWeight : weights) {
            estimator.setCustomData({forwardWeight, speedWeight});
            if (!addAttitude(estimator)) references_.allowGyroCalibration = false;
        }
}
