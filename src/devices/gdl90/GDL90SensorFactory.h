#pragma once

#include <array>
#include <cstdint>

#include "devices/gdl90/GDL90Flavor.h"
#include "devices/gdl90/GDL90Links.h"
#include "sensors/core/ISensorFactory.h"

class ISensorHost;
class SensorManager;

class GDL90SensorFactory final : public ISensorFactory {
public:
    static constexpr const char* name = "GDL90 compatible device";
    /// What its sensors deliver.
    static constexpr std::array supTypes = {ISensorData::GPS,
                                            ISensorData::ATTITUDE,
                                            ISensorData::HEADING,
                                            ISensorData::ACCELERATION,
                                            ISensorData::POSITION,
                                            ISensorData::ALTITUDE,
                                            ISensorData::GROUND_SPEED,
                                            ISensorData::VERTICAL_SPEED,
                                            ISensorData::TURN_RATE,
                                            ISensorData::AIR_SPEED,
                                            ISensorData::INSIDE_PRESSURE,
                                            ISensorData::OUTSIDE_PRESSURE,
                                            ISensorData::OUTSIDE_TEMPERATURE,
                                            ISensorData::TRAFFIC,
                                            ISensorData::UAT_UPLINK,
                                            ISensorData::ANGLE_OF_ATTACK,
                                            ISensorData::EXTENDED_HEADING};

    GDL90SensorFactory(ISensorHost& host, const SensorManager& sensors) : host_(host), sensors_(sensors) {}

    void loadSetupFromIni(const IniFile& ini, const std::string& section) override;
    bool setup(IniFile& ini, const std::string& section) override;
    std::unique_ptr<ISensor> Create() override;
    std::string getName() const override { return name; }
    std::vector<ISensorData::Type> getSupportedDataTypes() const override;
    bool isDataTypeSupported(ISensorData::Type type) const override;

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
