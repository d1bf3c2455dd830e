#pragma once

#include "devices/NamedSensorFactory.h"
#include "devices/forwarding/UDPSensor.h"
#include "sensors/records/allDataTypes.h"

class Context;

class UDPSensorFactory final : public NamedSensorFactory {
public:
    UDPSensorFactory(Context& context, ISensorHost& host)
        : NamedSensorFactory(getAllDataTypes(), "UDP (forwarded data)"), context_(context), host_(host) {}

    void loadSetupFromIni(const IniFile& ini, const std::string& section) override;
    bool setup(IniFile& ini, const std::string& section) override;
    std::unique_ptr<ISensor> Create() override;

private:
    Context& context_;
    ISensorHost& host_;
    UDPSensor::Settings settings_;
};
