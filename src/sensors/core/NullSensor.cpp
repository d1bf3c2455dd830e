#include "sensors/core/NullSensor.h"

#include "sensors/core/SensorManager.h"
#include "sensors/records/allDataTypes.h"

NullSensor::NullSensor(const SensorManager& sensors) {
    for (int type = 0; type < ISensorData::typeCount; ++type)
        records_[type] = sensors.createSensorData(static_cast<ISensorData::Type>(type));
}

ISensorData* NullSensor::getData(ISensorData::Type type) {
    return isDataTypeSupported(type) ? records_[type].get() : nullptr;
}

bool NullSensor::isDataTypeSupported(ISensorData::Type type) const {
    return type >= 0 && type < ISensorData::typeCount;
}

std::vector<ISensorData::Type> NullSensor::getSupportedDataTypes() const { return getAllDataTypes(); }
