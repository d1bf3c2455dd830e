#pragma once

#include <span>
#include <string>
#include <vector>

#include "sensors/core/ISensor.h"

/// How the device is turned against the aircraft, in degrees.
struct InstallationAngles {
    double pitch = 0;
    double yaw = 0;
    double roll = 0;

    bool operator==(const InstallationAngles&) const = default;
};

/// Where the attitude sensor gets its data: the sensor box, or the fusion engine in this computer.
/// Main thread only.
class ISensorFusion {
public:
    enum CALIBRATION_EVENT {
        GYRO_RATE_CALIBRATION,       // the device has to rest for about 15 s
        SET_INSTALLATION_ANGLES,     // on trial; takes pitch, yaw and roll in degrees
        REVERT_INSTALLATION_ANGLES,  // back to the saved ones
        SAVE_INSTALLATION_ANGLES     // keeps those on trial
    };

    virtual ~ISensorFusion() = default;

    /// Once a frame. True when there is data for it. When there is something to tell the user, sets the
    /// message (UTF-8), how long to show it, and whether it is a warning.
    virtual bool Update(std::string& message, int& durationMs, bool& isWarning) = 0;

    /// Whether the last Update() brought a record of the type.
    virtual bool isNew(ISensorData::Type type) const = 0;
    /// The source's record, to be read until the next Update(). Null when it has none.
    virtual ISensorData* getData(ISensorData::Type type) = 0;
    virtual bool isDataTypeSupported(ISensorData::Type type) const = 0;
    virtual std::vector<ISensorData::Type> getSupportedDataTypes() const = 0;
    virtual ISensor::WarningLevel getWarning(ISensorData::Type type) const = 0;

    /// For the user, in UTF-8.
    virtual std::string getSensorDetails() const = 0;

    /// The cruising speed to assume when GNSS gives none.
    virtual void setFallbackSpeed(double knots) = 0;

    virtual void OnCalibrationEvent(CALIBRATION_EVENT event, std::span<const double> values) = 0;
    virtual int getCalibrationVersion() const = 0;
    virtual InstallationAngles getInstallationCalibration() const = 0;
    virtual bool manualGyroCalibrationDone() const = 0;
};
