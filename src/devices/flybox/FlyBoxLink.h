#pragma once

#include <memory>
#include <mutex>
#include <optional>
#include <thread>

#include "devices/SensorClock.h"
#include "devices/flybox/FlyBoxDecoder.h"
#include "devices/flybox/ProcedureData.h"
#include "net/sockets/IPv4TCPSocket.h"

/// The TCP connection to a FlyBox. A thread of its own keeps it up, sends the route and decodes what comes.
class FlyBoxLink {
public:
    struct News {
        bool isConnected = false;
        bool hasRecords = false;
        std::optional<double> qnh;  // hPa; only one that has come over this connection
    };

    /// The addresses are tried in their order.
    FlyBoxLink(const SensorManager& sensors, std::vector<IPv4Address> addresses, SensorClock clock);

    /// Swaps what has come since the last call into `records`.
    News takeNews(SensorRecords& records);
    /// It is sent for the next two seconds.
    void setRoute(const ProcedureData& route);

private:
    /// What the two threads hand each other.
    struct FlyBoxLinkState {
        SensorRecords records;
        ProcedureData route{};
        double routeSecs = 0;  // when it was set
        bool isConnected = false;
        std::optional<double> qnh{};
    };

    void FlyBoxConnectMain(const std::stop_token& end);
    void exchangeWithSensor();
    void connectIfDue(double now);
    void sendIfDue(double now);
    void receive(double now);

    const std::vector<IPv4Address> addresses_;
    const SensorClock clock_;

    // The thread's own
    SensorRecords records_;
    ProcedureData route_;
    std::unique_ptr<IPv4TCPSocket> socket_;
    std::optional<FlyBoxDecoder> decoder_;  // lives as long as the socket
    std::vector<char> buffer_;
    double lastAttemptSecs_;
    double lastSentSecs_;
    double lastReceivedSecs_ = 0;
    bool sendSoon_ = false;

    std::mutex mutex_;
    FlyBoxLinkState shared_;

    std::jthread thread_;  // last, so that it ends before what it uses; that may take a second per address
};
