#pragma once

#include <cstdint>
#include <functional>

#include "SampleAircraft.h"
#include "messages.h"
#include "net/sockets/udp.h"

/// A receiver on board of a sample flight, which sends what it measures to a port of this machine.
class Receiver {
public:
    static constexpr int ticksPerSecond = 20;

    explicit Receiver(int port);
    /// On a route and with a time of one's own. `clock` answers as getEpochSecs() does.
    Receiver(int port, std::vector<RoutePoint> route, std::function<std::int64_t()> clock);

    /// Flies on for a tick.
    void fly();
    /// Tells of it.
    void report();

    const SampleAircraft& getAircraft() const { return own_; }

private:
    static FlightReport describe(const SampleAircraft& aircraft, std::uint32_t address, const char* callsign);
    static Attitude measure(const SampleAircraft& aircraft, const FlightReport& flight);
    void reportWeather();
    void send(const std::string& message);

    OwnedSocket socket_;
    std::function<std::int64_t()> clock_;
    int ticks_ = 0;

    SampleAircraft own_;
    SampleAircraft opposite_;
    SampleAircraft glider_;
    SampleAircraft leader_;
};
