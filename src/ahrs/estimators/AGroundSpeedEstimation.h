#pragma once

#include "ahrs/estimators/AWindowEstimation.h"

/// Base of the window estimators that have their speeds from GNSS.
class AGroundSpeedEstimation : public AWindowEstimation {
public:
    void setAverageGroundtrack(double trackDeg, double t0, double t1) override;
    void setAverageGroundspeed(double speed, double t0, double t1) override;

    void setWarningLevels(WarningLevels& levels, ISensor::WarningLevel gnssLevel) override;

protected:
    struct Speeds {
        double start = 0;
        double end = 0;
    };

    /// Keeps as many fixes as a list with this blur would.
    AGroundSpeedEstimation(double now, double seriesSigma);

    /// At the ends of the window. Both are the newest speed when that is older than `maxAgeSecs`.
    Speeds getSpeeds(double maxAgeSecs) const;

    /// The turn to the ground track in the middle of the window, or nothing when the magnetometer knows
    /// better. Sets the axis reliability.
    std::optional<Matrix3x3> chooseGroundTrack(const Speeds& speeds);

    SampleList<double> groundspeeds_;
    bool warningGood_ = true;

private:
    SampleList<Vector3d> groundVectors_;
    double lastGoodTime_ = 0;
};
