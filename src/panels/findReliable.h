#pragma once

#include "panels/instruments/Trust.h"
#include "sensors/core/SensorManager.h"

/// The default source's record. Null also when it is no measurement, or the source has fallen silent.
template <class Record>
const Record* findReliable(const SensorManager& sensors, ISensorData::Type type) {
    if (getTrust(sensors, type) > Trust::Doubtful) return nullptr;
    if (!sensors.getDefaultSensor(type)->isDataTypeSupported(type)) return nullptr;
    return sensors.getDefaultData<Record>(type);
}
