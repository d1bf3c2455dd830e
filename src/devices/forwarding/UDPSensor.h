#pragma once

#include <array>
#include <string_view>

#include "devices/RecordSensor.h"
#include "devices/forwarding/SDatSequence.h"
#include "net/sockets/SharedPort.h"

class ISensorHost;
struct SDatRecord;

/// Receives what the UDPForwarder of other instances of the program sends, but not what this one sends to
/// everybody. Takes each type from one computer until that has had no value for the whole time-out: another
/// may pass on the same, later.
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
    bool tellsRealTime() const override;

private:
    struct Source {
        std::string host;
        SDatSequence sequence;
        std::uint64_t lastUsefulMs = 0;  // when it last sent the type and did not call it wrong
    };

    SharedPort::Receive openSocket() const;
    bool isOwnEcho(const UDPOrigin& origin) const;
    /// True when it holds the magic of a record, however damaged that is.
    bool readDatagram(std::string_view datagram, const std::string& host);
    void readSDatPacket(const SDatRecord& record, const std::string& host);
    std::int64_t getSilenceMs() const;

    ISensorHost& host_;
    const SensorManager& sensors_;
    const Settings settings_;
    std::optional<SharedPort> port_;
    std::vector<char> buffer_;
    std::array<Source, ISensorData::typeCount> sources_;
    std::uint64_t lastReceivedMs_;
};
