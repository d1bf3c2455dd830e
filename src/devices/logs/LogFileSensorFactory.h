#pragma once

#include "devices/NamedSensorFactory.h"

class Context;
class ISensorHost;

class LogFileSensorFactory final : public NamedSensorFactory {
public:
    static constexpr const char* name = "LogFile";

    LogFileSensorFactory(Context& context, ISensorHost& host);

    void loadSetupFromIni(const IniFile& ini, const std::string& section) override;
    /// False also when there is no file to choose.
    bool setup(IniFile& ini, const std::string& section) override;
    std::unique_ptr<ISensor> Create() override;

private:
    Context& context_;
    ISensorHost& host_;

    std::string path_;
    ISensor::WarningLevel warning_ = ISensor::WRONG;
};

/// The names of the recordings in a folder, the newest first.
std::vector<std::string> findLogFiles(const std::string& folder);
