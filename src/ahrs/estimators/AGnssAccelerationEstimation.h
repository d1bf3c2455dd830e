#pragma once

#include "ahrs/estimators/IRotationEstimationFactory.h"

/// Base of the estimators that compare the accelerometer with the acceleration that GNSS sees.
class AGnssAccelerationEstimation : public IRotationEstimation {
public:
    void setGPSFilterResult(GPS_Filter::FilterResult result) override { gpsFilterResult_ = result; }

    void setWarningLevels(WarningLevels& levels, ISensor::WarningLevel gnssLevel) override;
    Vector3d getAxisReliability() const override;
    bool usableForGyroCalibration() const override { return true; }

protected:
    bool isFixAccepted() const { return gpsFilterResult_ != GPS_Filter::REJECTED; }

    /// Whether the vector lies too flat to tell up from down.
    static bool isFlat(const Vector3d& vector);

    /// The attitude that turns the measured acceleration against the absolute one, and the nose to the track.
    /// Neither may be flat.
    static Matrix3x3 alignWithFlightPath(const Vector3d& measuredAcc, const Vector3d& accAbs,
                                         double trackDeg);

    bool accReceived_ = false;

private:
    GPS_Filter::FilterResult gpsFilterResult_ = GPS_Filter::REJECTED;
};
