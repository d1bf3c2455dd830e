#pragma once

#include "devices/NamedSensorFactory.h"
#include "devices/serial/SerialSensor.h"

class ISensorHost;

/// Has the settings that all sensors at a serial port share.
class SerialSensorFactory : public NamedSensorFactory {
public:
    void loadSetupFromIni(const IniFile& ini, const std::string& section) override;
    bool setup(IniFile& ini, const std::string& section) override;

protected:
    /// The form shows `proposedDevice` until another one is stored.
    SerialSensorFactory(ISensorHost& host, const SensorManager& sensors, std::vector<ISensorData::Type> types,
                        std::string name, std::wstring proposedDevice);

    const SensorManager& sensors_;
    SerialSettings settings_;

private:
    ISensorHost& host_;
    const std::wstring proposedDevice_;
};
