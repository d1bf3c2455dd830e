#pragma once

#include <array>
#include <memory>

#include "sensors/core/ISensor.h"

class SensorManager;

/// Stands in for every sensor that isn't there: it has a record of each type, which never changes.
class NullSensor : public ISensor {
public:
    explicit NullSensor(const SensorManager& sensors);

    std::string getName() const override { return "NullSensor"; }
    bool Update() override { return false; }
    bool lastTimeUpdated(ISensorData::Type) const override { return false; }
    ISensorData* getData(ISensorData::Type type) override;
    bool isDataTypeSupported(ISensorData::Type type) const override;
    std::vector<ISensorData::Type> getSupportedDataTypes() const override;
    WarningLevel getWarning(ISensorData::Type) const override { return WRONG; }

private:
    std::array<std::unique_ptr<ISensorData>, ISensorData::typeCount> records_;
};
