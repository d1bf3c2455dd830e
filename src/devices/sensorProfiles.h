#pragma once

#include <functional>
#include <string>

#include "sensors/core/SensorManager.h"

class Context;

/// What the computer can measure without any other device.
struct InternalSensors {
    bool gyroscope = false;
    bool accelerometer = false;
    bool magnetometer = false;
    bool gnss = false;
};

/// Registers the profiles that come with the program, as far as the factories of their sensors are there.
/// `findNodrix` looks for that sensor box and says itself when there is none.
void addSensorProfiles(Context& context, SensorManager& sensors, const InternalSensors& internalSensors = {},
                       const std::function<bool()>& findNodrix = nullptr);

/// The position of the factory of that name; -1 when there is none.
int findSensorFactory(const SensorManager::SensorFactories& factories, const std::string& name);
