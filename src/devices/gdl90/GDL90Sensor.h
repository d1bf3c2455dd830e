#pragma once

#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "devices/HeardTraffic.h"
#include "devices/RecordSensor.h"
#include "devices/gdl90/GDL90Flavor.h"
#include "devices/gdl90/GDL90FlightData.h"
#include "devices/gdl90/GDL90Links.h"
#include "devices/gdl90/GDL90Parser.h"
#include "devices/gdl90/messages/GDL90Messages.h"
#include "sensors/records/UATUplink_Data.h"

class ISensorHost;

/// A receiver of traffic and weather, or a box that measures attitude and air data, that speaks GDL90.
class GDL90Sensor final : public RecordSensor {
public:
    using Flavor = GDL90Flavor;

    static std::vector<ISensorData::Type> getTypes();

    GDL90Sensor(ISensorHost& host, const SensorManager& sensors, GDL90Links links, Flavor flavor,
                SensorClock clock = {});
    ~GDL90Sensor() override;

    std::string getName() const override;
    bool Update() override;
    /// Lets the pilot trim what the receiver measures.
    bool OnCalibrate() override;
    std::any getChoices() const override { return trim_; }
    /// Leaves the trim alone when it was for another kind of receiver.
    void setChoices(const std::any& choices) override;
    WarningLevel getWarning(ISensorData::Type type) const override;
    std::string getSensorDetails() const override;
    bool isUsableForAutomaticLogging() const override { return true; }

private:
    struct Link {
        std::unique_ptr<ICommunicationEndpoint> endpoint;
        GDL90Parser parser;
    };

    /// True when anything has come, even if it makes no message.
    bool receive(Link& link, double now);
    void processReceivedGDL90Message(const GDL90Message& message, double now);
    void addUplink(const UATUplinkGDL90Message& message);
    void removeUplinks();
    void acceptConnection();
    void updateConnectionState(double now);

    ISensorHost& host_;
    const Flavor flavor_;

    std::vector<Link> links_;
    std::unique_ptr<IPv4TCPSocket> listener_;
    std::optional<Link> accepted_;  // the listener's latest
    const std::wstring silenceText_;
    std::vector<char> buffer_;
    double lastMessageSecs_;    // when the latest whole message came
    bool isConnected_ = false;  // while such messages come: other devices and wrong baud rates send none
    GDL90Text<16> deviceName_;

    GDL90Messages messages_;
    GDL90Trim trim_;
    GDL90FlightData flightData_;
    HeardTraffic traffic_;
    std::vector<UATUplinkPackage> unusedPackages_;  // their memory serves again
};
