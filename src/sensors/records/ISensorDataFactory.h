#pragma once

#include <memory>
#include <string>

#include "sensors/records/ISensorData.h"

/// Makes empty records of one type.
class ISensorDataFactory {
public:
    virtual ~ISensorDataFactory() = default;

    virtual std::unique_ptr<ISensorData> Create() const = 0;
    virtual std::string getName() const = 0;
};
