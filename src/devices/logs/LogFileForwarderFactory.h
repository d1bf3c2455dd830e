#pragma once

#include "devices/forwarding/PeriodicForwarder.h"
#include "sensors/core/ISensorForwarderFactory.h"

class Context;
class ISensorHost;

/// Starts recordings. They aren't stored in the settings: none goes on after the next start.
class LogFileForwarderFactory final : public ISensorForwarderFactory {
public:
    LogFileForwarderFactory(Context& context, ISensorHost& host) : context_(context), host_(host) {}

    /// Asks for the name of the file.
    bool setup() override;
    std::unique_ptr<ISensorForwarder> Create() override;
    std::string getName() const override { return "LogFile"; }

private:
    Context& context_;
    ISensorHost& host_;

    std::string path_;
    DataSources sources_;
};
