#pragma once

#include "ahrs/FusionSettings.h"
#include "ahrs/series/TrackHistory.h"
#include "ahrs/sources/RawSources.h"

/// The low passes of accelerometer, magnetometer and gyroscope.
class InertialLists {
public:
    explicit InertialLists(const FusionSettings& settings);

    /// Without a gyroscope, the change of the fix's track stands in for the yaw rate.
    void add(const RawSample& sample, const GPS_Data& fix, double time);

    /// Gives an estimator what the sensors have delivered in this pass.
    void feed(IRotationEstimation& estimator, const RawSample& sample, double time) const;

    const Vector3d& bluredAcc() const { return bluredAcc_; }
    const Vector3d& bluredGyro() const { return bluredGyro_; }

    /// In m/s³, smoothed twice more.
    Vector3d calcAccChange() { return secondAcc_.derivative()->calcLastValueBlured(); }

private:
    SampleList<Vector3d> acc_;
    SampleList<Vector3d> secondAcc_;  // of the blurred values
    SampleList<Vector3d> mag_;
    SampleList<Vector3d> gyro_;
    TrackHistory track_;

    Vector3d bluredAcc_;
    Vector3d bluredMag_;
    Vector3d bluredGyro_;
};
