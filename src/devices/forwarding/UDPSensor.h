#pragma once

#include <string_view>

#include "devices/RecordSensor.h"
#include "devices/forwarding/SDatSequence.h"
#include "net/sockets/udp.h"

class ISensorHost;
struct SDatRecord;

/// Receives what the UDPForwarder of another instance of the program sends.
class UDPSensor final : public RecordSensor {
public:
    struct Settings {
        bool ipv6 = false;
        int bindPort = 1991;
        int bufferSize = 1048576;  // what the system keeps for the socket, in bytes
        int timeOutMs = 2500;      // the sender's source need not measure more than once a second
    };

    /// The socket is opened by the first Update().
    UDPSensor(ISensorHost& host, const SensorManager& sensors, const Settings& settings,
              SensorClock clock = {});
    ~UDPSensor() override;

    std::string getName() const override { return "UDPSensor"; }
    bool Update() override;
    /// As the sender has judged the type's last record.
    WarningLevel getWarning(ISensorData::Type type) const override;
    std::string getSensorDetails() const override;

private:
    void setupSocket();
    /// True when it holds the magic of a record, however damaged that is.
    bool readDatagram(std::string_view datagram);
    void readSDatPacket(const SDatRecord& record);
    std::int64_t getSilenceMs() const;

    ISensorHost& host_;
    const Settings settings_;
    bool isSocketCreated_ = false;
    OwnedSocket socket_;
    bool isReady_ = false;  // bound
    std::vector<char> buffer_;
    SDatSequence sequence_;
    std::uint64_t lastReceivedMs_;
};
