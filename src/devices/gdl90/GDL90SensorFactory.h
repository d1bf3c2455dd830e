#pragma once

#include "devices/NamedSensorFactory.h"
#include "devices/gdl90/GDL90Sensor.h"

class GDL90SensorFactory final : public NamedSensorFactory {
public:
    static constexpr const char* name = "GDL90 compatible device";

    GDL90SensorFactory(ISensorHost& host, const SensorManager& sensors)
        : NamedSensorFactory(GDL90Sensor::getTypes(), name), host_(host), sensors_(sensors) {}

    void loadSetupFromIni(const IniFile& ini, const std::string& section) override;
    bool setup(IniFile& ini, const std::string& section) override;
    std::unique_ptr<ISensor> Create() override;

private:
    GDL90Links openLinks() const;

    ISensorHost& host_;
    const SensorManager& sensors_;

    GDL90Flavor flavor_ = GDL90Flavor::Generic;
    int port_ = 4000;  // UDP
    bool useSerial_ = false;
    std::string deviceNode_;
    int baudRate_ = 0;
};
