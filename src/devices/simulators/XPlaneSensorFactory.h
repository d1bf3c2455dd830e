#pragma once

#include "devices/NoSetupGUISensorFactory.h"
#include "devices/simulators/XPlaneSensor.h"

class XPlaneSensorFactory final : public NoSetupGUISensorFactory {
public:
    static constexpr const char* name = "XPlane Flight Simulator";
    static constexpr int port = 49000;

    XPlaneSensorFactory(ISensorHost& host, const SensorManager& sensors)
        : NoSetupGUISensorFactory(XPlaneSensor::getTypes(), name), host_(host), sensors_(sensors) {}

    std::unique_ptr<ISensor> Create() override {
        return std::make_unique<XPlaneSensor>(host_, sensors_, port);
    }

private:
    ISensorHost& host_;
    const SensorManager& sensors_;
};
