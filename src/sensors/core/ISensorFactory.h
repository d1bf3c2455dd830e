#pragma once

#include <memory>
#include <string>
#include <vector>

#include "sensors/core/ISensor.h"

class IniFile;

/// Makes sensors of one kind from sections of the settings.
class ISensorFactory {
public:
    virtual ~ISensorFactory() = default;

    virtual void OnScreenChanged() {}

    /// Reads the settings for the next sensor.
    virtual void loadSetupFromIni(const IniFile& ini, const std::string& section) = 0;

    /// Lets the user edit the section. False when cancelled.
    virtual bool setup(IniFile& ini, const std::string& section) = 0;

    /// False when setup() has nothing to ask.
    virtual bool hasSettings() const { return true; }

    virtual std::unique_ptr<ISensor> Create() = 0;

    virtual std::string getName() const = 0;

    // What the sensors deliver.
    virtual std::vector<ISensorData::Type> getSupportedDataTypes() const = 0;
    virtual bool isDataTypeSupported(ISensorData::Type type) const = 0;
};
