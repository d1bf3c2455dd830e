#pragma once

#include <atomic>

#include "ahrs/ISensorFusion.h"
#include "ahrs/fusion/Calibrator.h"

class FusionLoop;

/// Works out the attitude from raw sensors, on a thread of its own that the first Update() starts. Main
/// thread only.
class InternalSensorFusion final : public ISensorFusion {
public:
    /// The estimators have to be made with the time of the platform's clock.
    InternalSensorFusion(const FusionSettings& settings, RotationEstimations estimators,
                         FusionPlatform platform);
    /// Saves the calibration.
    ~InternalSensorFusion() override;

    /// False until the thread runs. May first ask the user where GNSS comes from.
    bool Update(std::string& message, int& durationMs, bool& isWarning) override;

    bool isNew(ISensorData::Type type) const override { return isDataTypeSupported(type); }
    ISensorData* getData(ISensorData::Type type) override { return front_.records.find(type); }
    bool isDataTypeSupported(ISensorData::Type type) const override { return front_.records.find(type); }
    std::vector<ISensorData::Type> getSupportedDataTypes() const override;
    ISensor::WarningLevel getWarning(ISensorData::Type type) const override;
    std::string getSensorDetails() const override;

    void setFallbackSpeed(double knots) override { *exchange_.newFallbackSpeedKnots.lock() = knots; }

    /// A gyro rate calibration returns after 15 s.
    void OnCalibrationEvent(CALIBRATION_EVENT event, std::span<const double> values) override;
    int getCalibrationVersion() const override { return 0; }
    InstallationAngles getInstallationCalibration() const override { return calibrator_.getAngles(); }
    bool manualGyroCalibrationDone() const override { return isManualCalibrationDone_; }

    /// Which of the computer's own sensors deliver; none before the thread runs.
    void checkAvailable(bool& gyroscope, bool& accelerometer, bool& magnetometer, bool& gnss);

    /// For the message line, where it stands above whatever the thread has to say meanwhile.
    void issueMsg(const std::string& text, bool isUrgent, int durationMs);

private:
    bool chooseGnssSource();
    void startSensorThread();
    void SocketMain();
    void joinSensorThread();
    FusionMessage takeMessage();
    void calibrateGyro();

    const FusionSettings settings_;
    const FusionPlatform platform_;
    const RotationEstimations estimators_;
    std::optional<BluetoothDevice> receiver_;

    FusionExchange exchange_;
    FusionResults front_;
    Calibrator calibrator_;
    bool isManualCalibrationDone_ = false;

    FusionMessage issued_;
    bool isIssuedPending_ = false;
    double issuedUntil_ = 0;

    std::unique_ptr<FusionLoop> loop_;  // the thread's; null while there is none
    pthread_t thread_{};
    std::atomic<bool> shallExit_ = false;
};
