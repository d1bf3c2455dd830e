#pragma once

#include <memory>
#include <string>

#include "sensors/core/ISensorForwarder.h"

class IniFile;

/// Makes forwarders of one kind. Those it can't store last until the sensors are loaded anew.
class ISensorForwarderFactory {
public:
    virtual ~ISensorForwarderFactory() = default;

    /// Lets the user set up a new forwarder. False when cancelled.
    virtual bool setup() = 0;

    // False when there is nothing to load, or to store.
    virtual bool loadSetupFromIni(const IniFile&, const std::string& /*section*/) { return false; }
    virtual bool saveSetupToIni(IniFile&, const std::string& /*section*/) { return false; }

    virtual std::unique_ptr<ISensorForwarder> Create() = 0;

    virtual std::string getName() const = 0;
    virtual void OnScreenChanged() {}
};
