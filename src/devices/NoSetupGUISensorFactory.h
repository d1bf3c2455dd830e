#pragma once

#include "devices/NamedSensorFactory.h"

/// Makes sensors that have no settings.
class NoSetupGUISensorFactory : public NamedSensorFactory {
public:
    void loadSetupFromIni(const IniFile&, const std::string&) override {}
    bool setup(IniFile&, const std::string&) override { return true; }
    bool hasSettings() const override { return false; }

protected:
    using NamedSensorFactory::NamedSensorFactory;
};
