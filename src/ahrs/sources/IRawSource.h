#pragma once

#include <cstdint>
#include <string>

#include "ahrs/series/motion.h"
#include "sensors/records/GPS_Data.h"

/// Raw measurements for the fusion engine. Getters give the latest value, and true when it is valid; they are
/// called between receiveAndLockData() and unLock(). The fusion thread and, during a calibration, the main
/// thread call the setters without that lock, so a source takes it there itself.
class IRawSource {
public:
    virtual ~IRawSource() = default;

    virtual std::string getName() const = 0;

    virtual void receiveAndLockData(std::uint32_t nowMs) = 0;
    virtual void unLock() = 0;

    virtual bool getConnectivity() const { return true; }
    /// False once the device has shown that it has nothing of use.
    virtual bool getCompatibility() const { return true; }

    /// False when no fix will ever come, whatever getGPS() answers.
    virtual bool hasReceiver() const { return true; }
    virtual bool getGPS(GPS_Data& fix) = 0;
    virtual std::string getRawNMEA() { return {}; }

    // In the frame of the aircraft, with all calibrations applied.
    virtual bool getAcc(Vector3d& /*acc*/) { return false; }
    virtual bool getGyro(Vector3d& /*radiansPerSec*/) { return false; }
    virtual bool getMag(Vector3d& /*mag*/) { return false; }

    /// In the frame of the device.
    virtual bool getUnCalibratedMag(Vector3d& /*mag*/) { return false; }
    virtual bool receiveUnCorrectedAcc(Vector3d& /*acc*/) { return false; }

    /// The attitude last handed to setInterpolatedMatrix(), turned by all that the gyroscope has felt since.
    virtual bool getIntegratedMatrix(Matrix3x3& /*attitude*/) { return false; }
    /// The rotation since the last call, and when it began and ended on the source's own clock.
    virtual bool getDeltaMatrix(Matrix3x3& /*rotation*/, double& /*t0*/, double& /*t1*/) { return false; }

    virtual bool getTemperature(double& /*celsius*/) { return false; }
    virtual bool getPressure(double& /*hectopascal*/) { return false; }
    /// For diagnosis only.
    virtual bool getSamplePeriod(double& /*period*/) { return false; }

    virtual void setInterpolatedMatrix(const Matrix3x3& /*attitude*/) {}

    // To be added to what the sensors read, in the frame of the device.
    virtual void setCalibrationBias(const Vector3d& /*gyroBias*/, double /*accLengthBias*/) {}
    virtual void setMagCalibration(const Vector3d& /*offset*/) {}

    /// Turns vectors of the device into those of the aircraft.
    virtual void setCalibrationMatrix(const Matrix3x3& /*installation*/) {}
};

/// Holds a source's samples still for as long as it lives.
class RawSourceLock {
public:
    RawSourceLock(IRawSource& source, std::uint32_t nowMs) : source_(source) {
        source_.receiveAndLockData(nowMs);
    }
    ~RawSourceLock() { source_.unLock(); }
    RawSourceLock(const RawSourceLock&) = delete;
    RawSourceLock& operator=(const RawSourceLock&) = delete;

private:
    IRawSource& source_;
};
