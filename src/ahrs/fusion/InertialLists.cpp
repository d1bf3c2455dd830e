#include "ahrs/fusion/InertialLists.h"

/// A list narrower than its resolution would keep no sample at all.
static SampleListSettings blurOver(double sigma) {
    return {rawResolutionSecs, std::max(rawResolutionSecs, sigma)};
}

InertialLists::InertialLists(const FusionSettings& settings)
    : acc_(blurOver(settings.accSigma), -upAxis, 0),
      secondAcc_(blurOver(settings.accSigma), -upAxis, 0),
      mag_(blurOver(settings.magSigma), -upAxis, 0),
      gyro_(blurOver(settings.angularSigma), {}, 0),
      bluredAcc_(-upAxis) {
    secondAcc_.addDerivative(blurOver(0.667), {}, 0);
}

void InertialLists::add(const RawSample& sample, const GPS_Data& fix, double time) {
    if (sample.acc) {
        acc_.addSample(*sample.acc, time);
        bluredAcc_ = acc_.calcLastValueBlured();
        secondAcc_.addSample(bluredAcc_, acc_.bluredTime());
    }
    if (sample.mag) {
        mag_.addSample(*sample.mag, time);
        bluredMag_ = mag_.calcLastValueBlured();
    }
    if (sample.gyro) {
        gyro_.addSample(*sample.gyro, time);
        bluredGyro_ = gyro_.calcLastValueBlured();
    } else {
        track_.add(fix.groundTrack, fix.timeStamp / 1000.0, TrackHistory::turnRateResolutionSecs);
        bluredGyro_ = upAxis * (track_.degreesPerSec / degreesPerRadian);
    }
}

void InertialLists::feed(IRotationEstimation& estimator, const RawSample& sample, double time) const {
    estimator.setIterationTime(time);
    if (sample.acc) {
        estimator.setAcc_rel(*sample.acc, time);
        estimator.setBluredAcc_rel(bluredAcc_, acc_.bluredTime());
    }
    if (sample.mag) {
        estimator.setMag_rel(*sample.mag, time);
        estimator.setBluredMag_rel(bluredMag_, mag_.bluredTime());
    }
    if (sample.gyro) {
        estimator.setGyro_rel(*sample.gyro, time);
        estimator.setBluredGyro_rel(bluredGyro_, gyro_.bluredTime());
        estimator.setDeltaRotation(sample.delta.rotation, sample.delta.t0, sample.delta.t1);
    }
    estimator.calculateMultiPassConstants();
}
