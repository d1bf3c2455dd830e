#include "ahrs/fusion/IMUData.h"

#include <utility>

const ISensorData* IMUData::find(ISensorData::Type type) const {
    if (type == ISensorData::INSIDE_PRESSURE) return pressure.hasPressure() ? &pressure : nullptr;
    if (type == ISensorData::INSIDE_TEMPERATURE) return temperature.hasTemperature() ? &temperature : nullptr;
    const ISensorData* const records[] = {&acceleration, &gps,     &position, &verticalSpeed, &groundSpeed,
                                          &altitude,     &heading, &attitude, &turnRate,      &raw};
    for (const ISensorData* record : records)
        if (record->getType() == type) return record;
    return nullptr;
}

ISensorData* IMUData::find(ISensorData::Type type) {
    return const_cast<ISensorData*>(std::as_const(*this).find(type));
}
