#pragma once

#include "devices/RecordSensor.h"
#include "devices/flybox/DeadReckoning.h"
#include "devices/flybox/FlyBoxLink.h"

class IAutopilotHost;
class ISensorHost;

/// A FlyBox autopilot: it is steered along the route, and delivers what its own sensors measure. While it
/// lives, the altimeter goes by a set pressure, which is the FlyBox's when that tells one.
class FlyBoxSensor final : public RecordSensor {
public:
    static constexpr const char* name = "Flybox Autopilot + Sensors";

    FlyBoxSensor(ISensorHost& host, IAutopilotHost& autopilotHost, SensorManager& sensors,
                 std::vector<IPv4Address> addresses, SensorClock clock = {});
    ~FlyBoxSensor() override;

    std::string getName() const override { return name; }
    /// Also true when it has only moved the position on, which doesn't count as new.
    bool Update() override;
    WarningLevel getWarning(ISensorData::Type type) const override;
    std::string getSensorDetails() const override { return isConnected_ ? "Connected" : "Disconnected"; }

    /// Lets the pilot enable or disable the autopilot.
    bool OnCalibrate() override;
    std::any getChoices() const override { return isAutopilotEnabled_; }
    void setChoices(const std::any& choices) override { isAutopilotEnabled_ = std::any_cast<bool>(choices); }
    std::wstring getCalibLabelOverride() const override { return L"A/P"; }
    bool isUsableForAutomaticLogging() const override { return true; }

private:
    bool reckon(double now);
    void setConnected(bool isConnected);

    ISensorHost& host_;
    IAutopilotHost& autopilotHost_;
    SensorManager& sensors_;

    bool isConnected_ = true;  // so that the pilot is warned until it is
    bool isAutopilotEnabled_ = true;
    std::array<std::optional<double>, ISensorData::typeCount> arrivalSecs_;
    DeadReckoning deadReckoning_;
    FlyBoxLink link_;
};
