#pragma once

#include "ahrs/calibration/MagnetometerFit.h"
#include "ahrs/fusion/GyroCorrector.h"
#include "ahrs/fusion/ResultWriter.h"

/// The work of the fusion thread, one pass at a time. It reads no clock, so a flight can be run through it as
/// fast as the processor allows.
class FusionLoop {
public:
    /// The estimators and the exchange have to outlive it.
    FusionLoop(const FusionSettings& settings, RawSources sources, const RotationEstimations& estimators,
               FusionExchange& exchange, const std::vector<Vector3d>& magSamples, double now);

    /// Where every pass tells what it and the estimators have decided. Borrowed; null is nowhere.
    void setDebugStream(std::ostream* stream);

    /// From the sources to the exchange.
    void runPass(double time);

    /// For any thread, as far as the source's own lock allows.
    IRawSource& getInternalSource() const { return sources_.internal(); }

    /// To be kept for the next start.
    std::vector<Vector3d> getMagSamples() const { return magnetometerFit_.getSamples(); }

private:
    void takeFallbackSpeed();
    void handOverMessage(const RawSample& sample);
    void handOverStatus(const RawSample& sample);

    const bool isAttitudeEnabled_;
    const bool isEstimatorOnly_;
    RawSources sources_;
    const RotationEstimations& estimators_;
    FusionExchange& exchange_;

    MagnetometerFit magnetometerFit_;
    GnssPath gnss_;
    InertialLists inertialLists_;
    FlightRegime regime_;
    ReferenceChooser referenceChooser_;
    GyroCorrector gyroCorrector_;
    ResultWriter resultWriter_;

    bool isFirstPass_ = true;
    std::string messageText_;  // kept for its memory
    std::ostream* debugStream_ = nullptr;
};
