#pragma once

#include <string>

#include "devices/forwarding/PeriodicForwarder.h"
#include "net/sockets/udp.h"

class ISensorHost;
struct SDatRecord;

/// Sends what the sensors measure to the UDPSensor of other instances of the program.
class UDPForwarder final : public PeriodicForwarder {
public:
    struct Target {
        bool ipv6;
        std::string address;  // numeric
        int port;
    };

    /// The socket is opened by the first forward(), which sends nothing.
    UDPForwarder(ISensorHost& host, Target target, const DataSources& sources, SensorClock clock = {});
    ~UDPForwarder() override;

    void forward(ISensor& sensor) override;
    std::string getName() const override { return "UDPForwarder"; }
    bool fail() const override { return isSocketCreated_ && !socket_; }

    bool hasSent(const UDPOrigin& origin) const { return HasSent(socket_.get(), origin); }

private:
    void setupSocket();
    void pack(const SDatRecord& record);
    void sendPending();

    ISensorHost& host_;
    const Target target_;
    bool isSocketCreated_ = false;
    OwnedSocket socket_;
    ByteWriter pending_;
    std::size_t datagramLimit_;  // every datagram is shorter; grows for a record that isn't
};
