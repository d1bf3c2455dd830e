#pragma once

#include <array>

#include "ahrs/debugText.h"
#include "ahrs/gnss/GPS_Filter.h"
#include "ahrs/series/motion.h"
#include "sensors/core/ISensor.h"

/// By ISensorData::Type.
using WarningLevels = std::array<ISensor::WarningLevel, ISensorData::typeCount>;

/// Works out a reference attitude from raw measurements, under one assumption about how the aircraft moves.
/// The fusion thread feeds all estimators in every pass, in the order of the setters, and asks one of them.
/// "_rel" is in the body frame, "_abs" in the world; see motion.h.
class IRotationEstimation {
public:
    /// Which of several candidates the next calculation gives; each from -1 to 1.
    struct CustomData {
        double forwardWeight = 0;
        double speedWeight = 0;
    };

    virtual ~IRotationEstimation() = default;

    // Settings.

    /// The airspeed to assume when nothing better is known.
    virtual void setFallbackSpeed(double /*speed*/) {}
    virtual void setUserConvergenceParameter(double retention) { userConvergenceParameter_ = retention; }
    /// How much to blur GNSS data, as a multiple of the time between two fixes.
    virtual void setGPSSigmaOverT(double /*factor*/) {}
    /// Where some estimators tell how each calculation went. Borrowed; null is nowhere.
    void setDebugStream(std::ostream* stream) { debugStream_ = stream; }

    // In every pass.

    virtual void setGPSFilterResult(GPS_Filter::FilterResult) {}
    virtual void setGPSFilterRating(GPS_Filter::QualityRating) {}

    // With every new fix, for the span between two times. The last two get the later time first.

    /// The acceleration of the flight path, plus one g upwards.
    virtual void setAverageAcc_abs(const Vector3d& /*acc*/, double /*t0*/, double /*t1*/) {}
    virtual void setAverageVel_abs(const Vector3d& /*velocity*/, double /*t0*/, double /*t1*/) {}
    virtual void setAverageGroundtrack(double /*trackDeg*/, double /*t0*/, double /*t1*/) {}
    virtual void setAverageGroundspeed(double /*speed*/, double /*t0*/, double /*t1*/) {}

    // In every pass, as far as the sensor delivers. Blurred vectors come with the mean time of their samples.

    virtual void setIterationTime(double /*time*/) {}
    virtual void setAcc_rel(const Vector3d& /*acc*/, double /*time*/) {}
    virtual void setBluredAcc_rel(const Vector3d& /*acc*/, double /*time*/) {}
    virtual void setMag_rel(const Vector3d& /*mag*/, double /*time*/) {}
    virtual void setBluredMag_rel(const Vector3d& /*mag*/, double /*time*/) {}
    virtual void setGyro_rel(const Vector3d& /*radiansPerSec*/, double /*time*/) {}
    virtual void setBluredGyro_rel(const Vector3d& /*radiansPerSec*/, double /*time*/) {}
    virtual void setDeltaRotation(const Matrix3x3& /*rotation*/, double /*t0*/, double /*t1*/) {}
    /// Prepares what all candidates of the pass have in common.
    virtual void calculateMultiPassConstants() {}

    // For the one that is asked.

    /// Sets the levels of attitude, heading and acceleration.
    virtual void setWarningLevels(WarningLevels& levels, ISensor::WarningLevel gnssLevel) = 0;
    virtual void setCustomData(const CustomData&) {}

    /// The attitude, into a matrix that comes as the identity. When false, the matrix is a guess or
    /// untouched.
    virtual bool calculateRotationMatrix(Matrix3x3& result) = 0;

    /// The part of its difference to this reference that the gyroscope's attitude keeps after a second.
    virtual double getConvergenceParameter() const { return userConvergenceParameter_; }
    /// How well the rotation around each axis of the body is known, 0 to 1.
    virtual Vector3d getAxisReliability() const { return {}; }
    virtual bool usableForGyroCalibration() const { return false; }

protected:
    static void setLevels(WarningLevels& levels, ISensor::WarningLevel attitude,
                          ISensor::WarningLevel heading, bool hasAcc) {
        levels[ISensorData::ATTITUDE] = attitude;
        levels[ISensorData::HEADING] = heading;
        levels[ISensorData::ACCELERATION] = hasAcc ? ISensor::GOOD : ISensor::WRONG;
    }

    /// With the heading from the magnetometer.
    static Vector3d reliabilityByCompass(bool isGnssGood) { return {1, 0.1, isGnssGood ? 1 : 0.5}; }

    std::ostream* debugStream_ = nullptr;

private:
    double userConvergenceParameter_ = 0;
};
