#pragma once

#include "sensors/core/ISensorHost.h"

class Context;

/// The application as the sensors see it.
class SensorHost : public ISensorHost {
public:
    explicit SensorHost(Context& context) : context_(context) {}

    void setMessage(const void* owner, const std::wstring& text, MessageLevel level, int timeOutMs) override;
    void removeMessage(const void* owner) override;
    void showError(const std::wstring& text) override;
    void showNotice(const std::wstring& text) override;
    void showPlaybackGUI() override;
    bool editSettings(IniFile& ini, const std::string& section, std::wstring_view description,
                      const std::string& helpPage, const SettingsCheck& check) override;
    [[nodiscard]] bool chooseSensorConfigOverride(IniFile& settings) override;
    void trimReceiver(GDL90Trim& trim, GDL90Flavor flavor, bool isConnected) override;
    OwnAircraft getOwnAircraft() const override;
    void keepWindowAlive() override;
    void OnSensorChanged() override;
    std::string getConfigurationPath() const override;

private:
    Context& context_;
};
