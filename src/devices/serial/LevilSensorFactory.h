#pragma once

#include "devices/serial/LevilSensor.h"
#include "devices/serial/SerialSensorFactory.h"

class LevilSensorFactory final : public SerialSensorFactory {
public:
    LevilSensorFactory(ISensorHost& host, const SensorManager& sensors)
        : SerialSensorFactory(host, sensors, LevilSensor::getTypes(), "3rd party LevilSensor (RS232)",
                              L"/dev/ttyACM0") {}

    std::unique_ptr<ISensor> Create() override { return std::make_unique<LevilSensor>(sensors_, settings_); }
};
