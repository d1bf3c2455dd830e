#include "devices/gdl90/GDL90Records.h"

#include <algorithm>

#include "sensors/core/SensorManager.h"

GDL90Records::GDL90Records(const SensorManager& sensors, const std::vector<ISensorData::Type>& types) {
    for (const ISensorData::Type type : types) entries_[type].record = sensors.createSensorData(type);
}

void GDL90Records::setNew(ISensorData::Type type, ISensor::WarningLevel warning) {
    entries_[type].isNew = true;
    entries_[type].warning = warning;
}

void GDL90Records::degrade(ISensorData::Type type) {
    entries_[type].warning = std::max(entries_[type].warning, ISensor::MAYBE_WRONG);
}

void GDL90Records::clearNews() {
    for (Entry& entry : entries_) entry.isNew = false;
}
