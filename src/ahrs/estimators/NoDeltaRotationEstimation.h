#pragma once

#include "ahrs/estimators/IRotationEstimationFactory.h"
#include "ahrs/series/DeltaRotationList.h"
#include "foundation/math/SmoothingFilter.h"

/// Works out the attitude of a moment 2.75 s ago from single samples, when the fixes around it are in, and
/// brings it up to now with the gyroscope.
class NoDeltaRotationEstimation final : public IRotationEstimation {
public:
    static constexpr auto type = IRotationEstimationFactory::NO_DELTA_ROTATIONS;
    static constexpr const char* name = "No DeltaRotations";

    explicit NoDeltaRotationEstimation(double now) : lastTrackTime_(now - 4) {}

    void setAverageGroundtrack(double trackDeg, double t0, double t1) override;
    void setAverageGroundspeed(double speed, double t0, double t1) override;
    void setIterationTime(double time) override { iterationTime_ = time; }
    void setAcc_rel(const Vector3d& acc, double time) override;
    void setMag_rel(const Vector3d& mag, double time) override { mag_.add(mag, time); }
    void setGyro_rel(const Vector3d& radiansPerSec, double time) override { gyro_.add(radiansPerSec, time); }
    void setDeltaRotation(const Matrix3x3& rotation, double t0, double t1) override;

    void setWarningLevels(WarningLevels& levels, ISensor::WarningLevel gnssLevel) override;
    bool calculateRotationMatrix(Matrix3x3& result) override;
    /// The further the gyroscope had to carry the attitude, the less it counts.
    double getConvergenceParameter() const override;
    Vector3d getAxisReliability() const override { return axisReliability_; }
    bool usableForGyroCalibration() const override { return true; }

private:
    static constexpr double delaySecs = 2.75;
    static constexpr double seriesSigma = 1.9166666666666665;  // keeps 5.75 s
    static constexpr SampleListSettings seriesSettings{rawResolutionSecs, seriesSigma};

    struct FilteredSeries {
        void add(const Vector3d& value, double time) { samples.addSample(filter.add(value, time), time); }

        SmoothingFilter<Vector3d> filter{0.1};
        SampleList<Vector3d> samples{seriesSettings, {}, 0};
    };

    /// Along the flight path.
    struct Motion {
        double speed = 0;
        double thrust = 0;  // m/s²
    };

    enum class State { NoTracks, TracksArriving, Tracking };  // by number in the debug text

    void updateState();
    Motion getMotion(double time, double forwardAcc) const;

    double iterationTime_ = 0;
    FilteredSeries acc_;
    FilteredSeries mag_;
    FilteredSeries gyro_;
    bool accReceived_ = false;
    DeltaRotationList deltaRotations_{2 * delaySecs};

    SampleList<double> groundspeeds_{{0.1, seriesSigma}, 0, 0};
    SampleList<Vector3d> groundVectors_{seriesSettings, {}, 0};
    double lastTrackTime_;
    double trackRecentSince_ = 0;
    State noDeltaState_ = State::NoTracks;
    bool warningGood_ = false;

    Vector3d axisReliability_;
    double extrapolationAngle_ = 0;  // radians
};

using NoDeltaRotationEstimationFactory = RotationEstimationFactory<NoDeltaRotationEstimation>;
