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

using InternalSensorProbe = std::function<InternalSensors()>;

/// Registers the profiles that come with the program. The functions are called when a profile is chosen.
/// `findNodrix` says itself when there is no such box.
void addSensorProfiles(Context& context, SensorManager& sensors, const InternalSensorProbe& probe,
                       const std::function<bool()>& findNodrix);

/// The maker's web page about the sensor box.
std::string getNodrixProductPage(const Context& context);

/// The position of the factory of that name; -1 when there is none.
int findSensorFactory(const SensorManager::SensorFactories& factories, const std::string& name);
