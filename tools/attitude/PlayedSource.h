#pragma once

#include <mutex>

#include "FlightSample.h"
#include "ahrs/calibration/SensorBias.h"
#include "ahrs/sources/IRawSource.h"

/// Built-in sensors that read what they are given. Applies the calibrations and integrates the gyroscope as a
/// driver has to. Silent until the first sample. For any thread.
class PlayedSource final : public IRawSource {
public:
    struct Calibration {
        SensorBias bias;
        Vector3d magOffset;
        Matrix3x3 installation;
    };

    /// `isMagRaw` offers the magnetometer for calibration.
    explicit PlayedSource(bool isMagRaw = false) : isMagRaw_(isMagRaw) {}

    void play(const FlightSample& sample);
    Calibration getCalibration() const;

    std::string getName() const override { return "Played sensors"; }
    void receiveAndLockData(std::uint32_t) override { mutex_.lock(); }
    void unLock() override { mutex_.unlock(); }

    bool getGPS(GPS_Data& fix) override;
    bool getAcc(Vector3d& acc) override;
    bool getGyro(Vector3d& radiansPerSec) override;
    bool getMag(Vector3d& mag) override;
    bool getUnCalibratedMag(Vector3d& mag) override;
    bool getIntegratedMatrix(Matrix3x3& attitude) override;
    bool getDeltaMatrix(Matrix3x3& rotation, double& t0, double& t1) override;

    void setInterpolatedMatrix(const Matrix3x3& attitude) override;
    void setCalibrationBias(const Vector3d& gyroBias, double accLengthBias) override;
    void setMagCalibration(const Vector3d& offset) override;
    void setCalibrationMatrix(const Matrix3x3& installation) override;

private:
    const bool isMagRaw_;

    mutable std::mutex mutex_;
    Calibration calibration_;
    FlightSample sample_;
    bool hasSample_ = false;
    GPS_Data fix_;
    Matrix3x3 integrated_;
    Matrix3x3 delta_;
    double deltaStart_ = 0;
};
