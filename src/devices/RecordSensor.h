#pragma once

#include <utility>

#include "devices/SensorClock.h"
#include "devices/SensorRecords.h"

/// A sensor that keeps a record of each type that it delivers.
class RecordSensor : public ISensor {
public:
    bool lastTimeUpdated(ISensorData::Type type) const override { return records_.isNew(type); }
    ISensorData* getData(ISensorData::Type type) override { return records_.find(type); }
    bool isDataTypeSupported(ISensorData::Type type) const override { return records_.find(type); }
    std::vector<ISensorData::Type> getSupportedDataTypes() const override { return records_.getTypes(); }

protected:
    RecordSensor(const SensorManager& sensors, std::vector<ISensorData::Type> types, SensorClock clock)
        : clock_(std::move(clock)), records_(sensors, std::move(types)) {}

    const SensorClock clock_;
    SensorRecords records_;
};
