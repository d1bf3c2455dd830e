#pragma once

#include <memory>
#include <string>
#include <vector>

#include "devices/forwarding/PeriodicForwarder.h"
#include "sensors/core/ISensorForwarderFactory.h"

class Context;
class ISensorHost;
class LogFileWriter;
class SensorManager;

/// Starts recordings. They aren't stored in the settings: none goes on after the next start.
class LogFileForwarderFactory final : public ISensorForwarderFactory {
public:
    LogFileForwarderFactory(Context& context, ISensorHost& host) : context_(context), host_(host) {}

    /// Asks for the name of the file.
    bool setup() override;
    std::unique_ptr<ISensorForwarder> Create() override;
    std::string getName() const override { return "LogFile"; }

    /// Waits until the recordings that have ended are whole.
    static void finishRecordings(const SensorManager& sensors);

private:
    bool isBeingWritten(const std::string& path) const;
    std::wstring findFreeName(const std::string& folder) const;

    Context& context_;
    ISensorHost& host_;

    std::string path_;
    DataSources sources_;
    /// Also of recordings that have ended: nobody but the end of the program waits for a slow disk.
    std::vector<std::shared_ptr<LogFileWriter>> writers_;
};
