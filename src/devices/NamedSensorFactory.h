#pragma once

#include <algorithm>
#include <utility>

#include "sensors/core/ISensorFactory.h"

/// A factory whose name and data types are fixed.
class NamedSensorFactory : public ISensorFactory {
public:
    std::string getName() const override { return name_; }
    std::vector<ISensorData::Type> getSupportedDataTypes() const override { return types_; }
    bool isDataTypeSupported(ISensorData::Type type) const override {
        return std::ranges::find(types_, type) != types_.end();
    }

protected:
    NamedSensorFactory(std::vector<ISensorData::Type> types, std::string name)
        : types_(std::move(types)), name_(std::move(name)) {}

private:
    const std::vector<ISensorData::Type> types_;
    const std::string name_;
};
