#pragma once

#include <optional>
#include <string>

#include "ahrs/calibration/SensorBias.h"
#include "ahrs/estimators/IRotationEstimation.h"
#include "ahrs/fusion/Guarded.h"
#include "ahrs/fusion/IMUData.h"

struct FusionResults {
    FusionResults() { warnings.fill(ISensor::WRONG); }

    IMUData records;
    WarningLevels warnings;
};

struct FusionMessage {
    std::string text;
    bool isUrgent = false;
    int durationMs = 0;
};

/// The calibration of the internal source. What is pending has yet to be handed to it by the fusion thread.
struct SharedCalibration {
    Matrix3x3 matrix;
    bool isMatrixPending = false;

    SensorBias bias;
    bool isBiasPending = false;
    // When it was last measured on request and at rest, in whole seconds.
    double manualTime = 0;
    double restTime = 0;

    bool isInProgress = false;  // the main thread measures, and the source is its to calibrate
};

/// Which sensors deliver.
struct SensorStatus {
    bool gnss = false;
    bool isGnssReliable = false;
    bool accelerometer = false;
    bool gyroscope = false;
    bool magnetometer = false;
    bool pressure = false;
    bool areAllConnected = false;
};

/// All that the main thread and the fusion thread share. Nobody holds two of the locks; a source's own lock
/// may be taken under that of the calibration.
struct FusionExchange {
    Guarded<FusionResults> results;
    Guarded<FusionMessage> message;  // the last one; its text is cleared when it is taken
    Guarded<std::optional<SensorStatus>> status;
    Guarded<std::optional<double>> newFallbackSpeedKnots;
    Guarded<SharedCalibration> calibration;
};
