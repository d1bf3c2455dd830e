#include "app/registration.h"

#include "app/Context.h"
#include "sensors/core/SensorDataFactory.h"

void registerFactories(Context& context) { addSensorDataFactories(*context.sensorManager); }
