#pragma once

#include "devices/NamedSensorFactory.h"
#include "devices/forwarding/UDPSensor.h"
#include "sensors/records/allDataTypes.h"

class UDPSensorFactory final : public NamedSensorFactory {
public:
    UDPSensorFactory(ISensorHost& host, const SensorManager& sensors)
        : NamedSensorFactory(getAllDataTypes(), "UDP (forwarded data)"), host_(host), sensors_(sensors) {}

    void loadSetupFromIni(const IniFile& ini, const std::string& section) override;
    bool setup(IniFile& ini, const std::string& section) override;
    std::unique_ptr<ISensor> Create() override;

private:
    ISensorHost& host_;
    const SensorManager& sensors_;
    UDPSensor::Settings settings_;
};
