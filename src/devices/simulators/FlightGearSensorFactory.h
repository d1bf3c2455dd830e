#pragma once

#include "devices/NoSetupGUISensorFactory.h"
#include "devices/simulators/FlightGearSensor.h"

class FlightGearSensorFactory final : public NoSetupGUISensorFactory {
public:
    static constexpr const char* name = "FlightGear Flight Simulator";
    static constexpr int port = 6789;

    FlightGearSensorFactory(ISensorHost& host, const SensorManager& sensors)
        : NoSetupGUISensorFactory(FlightGearSensor::getTypes(), name), host_(host), sensors_(sensors) {}

    std::unique_ptr<ISensor> Create() override {
        return std::make_unique<FlightGearSensor>(host_, sensors_, port);
    }

private:
    ISensorHost& host_;
    const SensorManager& sensors_;
};
