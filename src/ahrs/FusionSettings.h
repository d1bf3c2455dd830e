#pragma once

#include "ahrs/estimators/IRotationEstimationFactory.h"

/// How the fusion engine gets its reference attitudes, and what it does with them.
enum class EstimationMode {
    Automatic,         // the estimator that suits the phase of flight
    GyroAndEstimator,  // the chosen estimator corrects the gyroscope
    EstimatorOnly,     // the chosen estimator's attitude as it is
    SpeedParticles,    // fifty guesses at the speed
    Combined,          // delta rotations with the ground speed, when they are valid
    ParticleGrid       // twenty-five guesses at the errors of the ground speed
};

/// What the fusion engine is made with; the defaults are the standard settings.
struct FusionSettings {
    int timeoutMs = 2000;         // of an external receiver
    int receiveBufferSize = 512;  // bytes
    double slerpPerSecond = 0.7;  // the part of its error that the gyroscope's attitude keeps after a second
    double rollContribution = 0.25;  // of the roll rate to the turn rate
    double fallbackSpeedKnots = 120;

    // Widths of the low passes, in seconds.
    double accSigma = 0.33;
    double magSigma = 0.33;
    double angularSigma = 1.5;

    bool useGPSFilter = true;
    double maxAccG = 1;  // by how much GNSS and accelerometer may disagree
    double gpsK = 1;     // blur of GNSS data, in intervals between two fixes

    EstimationMode estimationMode = EstimationMode::Automatic;
    IRotationEstimationFactory::Type estimatorType = IRotationEstimationFactory::GPS_AND_ACC_UNBLURED;

    double autoCalibFactor = 0.4;
    double restAccThreshold = 0.1;         // m/s³
    double restGyrThreshold = 0.24;        // degrees per s²
    double autoCalibRecoveryTime = 36000;  // seconds for which a calibration is trusted more than the flight

    bool attitudeEnabled = true;  // else only what GNSS tells
    bool askForGnssSource = false;
    bool externalGnss = false;
};
