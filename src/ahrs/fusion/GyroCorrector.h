#pragma once

#include "ahrs/fusion/ConvergenceFactor.h"
#include "ahrs/fusion/FusionExchange.h"
#include "ahrs/fusion/GyroFusion.h"
#include "ahrs/fusion/ReferenceChooser.h"
#include "ahrs/gnss/GnssPath.h"
#include "ahrs/sources/RawSources.h"

/// All that the fusion thread does to the gyroscope of the internal source: corrects its attitude, measures
/// its bias, and hands it the calibrations that are pending.
class GyroCorrector {
public:
    /// The source and the calibration have to outlive it.
    GyroCorrector(const FusionSettings& settings, IRawSource& source, Guarded<SharedCalibration>& calibration,
                  double now);

    void setDebugStream(std::ostream* stream) { convergenceFactor_.setDebugStream(stream); }

    void calibrateAtRest(const RawSample& sample, const GnssPath& gnss, double time);

    /// The source shows the result from the next pass on. `accChange` is in m/s³.
    void correct(const RawSample& sample, const GnssPath& gnss, const References& references,
                 const Vector3d& accChange, double time);

private:
    void calibrateInFlight(SensorBias& bias, double time);

    const double recoveryTime_;
    IRawSource& source_;
    Guarded<SharedCalibration>& calibration_;
    GyroFusion fusion_;
    ConvergenceFactor convergenceFactor_;
};
