#pragma once

#include "devices/NoSetupGUISensorFactory.h"
#include "devices/SensorRecords.h"
#include "devices/simulators/PositionSimulationSensor.h"
#include "sensors/records/allDataTypes.h"

class PositionSimulationSensorFactory final : public NoSetupGUISensorFactory {
public:
    explicit PositionSimulationSensorFactory(Context& context)
        : NoSetupGUISensorFactory(getAllDataTypes(), PositionSimulationSensor::name), context_(context) {}

    std::unique_ptr<ISensor> Create() override {
        return std::make_unique<PositionSimulationSensor>(context_);
    }

private:
    Context& context_;
};
