#include "devices/SensorRecords.h"

#include <algorithm>

#include "sensors/core/SensorManager.h"
#include "sensors/records/UATUplink_Data.h"

SensorRecords::SensorRecords(const SensorManager& sensors, std::vector<ISensorData::Type> types)
    : types_(std::move(types)) {
    for (const ISensorData::Type type : types_) entries_[type].record = sensors.createSensorData(type);
}

void SensorRecords::setNew(ISensorData::Type type, ISensor::WarningLevel warning) {
    entries_[type].isNew = true;
    entries_[type].warning = warning;
}

bool SensorRecords::read(ISensorData::Type type, std::string_view image, ISensor::WarningLevel warning) {
    ISensorData* const record = find(type);
    if (!record || !readImage(*record, image, isNew(type))) return false;
    setNew(type, warning);
    return true;
}

void SensorRecords::degrade(ISensorData::Type type) {
    entries_[type].warning = std::max(entries_[type].warning, ISensor::MAYBE_WRONG);
}

bool SensorRecords::takeNewsFrom(SensorRecords& other) {
    bool hasTaken = false;
    for (const ISensorData::Type type : types_) {
        if (!other.entries_[type].isNew) continue;
        std::swap(entries_[type], other.entries_[type]);
        other.entries_[type].isNew = false;
        hasTaken = true;
    }
    return hasTaken;
}

void SensorRecords::clearNews() {
    for (Entry& entry : entries_) entry.isNew = false;
}
