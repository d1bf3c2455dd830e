#pragma once

#include <cstdint>

#include "SampleAircraft.h"
#include "messages.h"
#include "net/udp.h"

/// A receiver on board of a sample flight, which sends what it measures to a port of this machine.
class Receiver {
public:
    static constexpr int ticksPerSecond = 20;

    explicit Receiver(int port);

    /// Flies on for a tick.
    void fly();
    /// Tells of it.
    void report();

private:
    static FlightReport describe(const SampleAircraft& aircraft, std::uint32_t address, const char* callsign);
    static Attitude measure(const SampleAircraft& aircraft, const FlightReport& flight);
    void reportWeather();
    void send(const std::string& message);

    OwnedSocket socket_;
    int ticks_ = 0;

    SampleAircraft own_;
    SampleAircraft opposite_;
    SampleAircraft glider_;
    SampleAircraft leader_;
};
