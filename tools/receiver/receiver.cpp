// Plays a receiver that is on board of a sample flight, for this machine: receiver [port [seconds flown]]

#include <chrono>
#include <cmath>
#include <iostream>
#include <thread>

#include "foundation/angles.h"
#include "foundation/aviation.h"
#include "foundation/clock.h"
#include "foundation/geodesy.h"
#include "foundation/strings.h"
#include "messages.h"
#include "net/udp.h"
#include "routes.h"
#include "sensors/devices/gdl90/gdl90Frame.h"

namespace {

// Sets both the step of the simulation and the pace of sending. It should divide 1000 and be a
// multiple of 5: 1000 / 20 gives a pause of exactly 50 ms, and 20 / 5 sends the own position with
// every fourth tick. With a remainder in the pause, the flight would run faster than the clock.
constexpr int ticksPerSecond = 20;

/// The beginning of the runway that the routes start from.
constexpr ChartPosition runway{10.009, 47.8565};
// In degrees clockwise from north, as describe() takes its sine for east and its cosine for north.
constexpr double runwayHeading = 56.1;
constexpr double runwayAltitude = 2099 * foot;
constexpr double seaLevelPressure = 1018;

// Each tick needs one fly() and then one report(): the first moves the aircraft, the second sends
// where they are and counts the tick.
class Receiver {
public:
    explicit Receiver(int port) : socket_(CreateIpv4UDPSocket(false)) {
        SetUDPSocketTarget(socket_.get(), "127.0.0.1", port);
    }

    /// Flies on for a moment.
    void fly();
    /// Tells of it.
    void report();

private:
    static Flight describe(const Aircraft& aircraft, std::uint32_t address, const char* callsign);
    static Attitude measure(const Aircraft& aircraft, const Flight& flight);

    void send(const std::string& message) {
        const std::string frame = makeGDL90Frame(message);
        hlp_send(socket_.get(), frame.data(), static_cast<int>(frame.size()));
    }

    OwnedSocket socket_;
    int ticks_ = 0;

    Aircraft own_{ownRoute};
    Aircraft opposite_{oppositeRoute};
    Aircraft glider_{gliderRoute};
    Aircraft leader_{ownRoute, 4};
};

// Moves all four by the same 0.05 s, so they keep their places relative to each other. ticks_
// stays as it is, so flying ahead doesn't shift the schedule of report().
void Receiver::fly() {
    for (Aircraft* const aircraft : {&own_, &opposite_, &glider_, &leader_})
        aircraft->fly(1.0 / ticksPerSecond);
}

// Attitude and fix go out with every tick, the own report and altitude five times a second, the
// rest once a second. At tick 0 all of them are due, so a listener has the full picture at once.
void Receiver::report() {
    // The epoch began at midnight UTC, so the remainder is the time of day: 90000 s gives 3600,
    // which is 01:00.
    const int secondsOfDay = static_cast<int>(getEpochSecs() % 86400);
    const Flight flight = describe(own_, 0x3D1234, "DESMP");

    send(attitude(measure(own_, flight), flight));
    send(fix(flight, secondsOfDay, getSecs()));
    if (ticks_ % (ticksPerSecond / 5) == 0) {
        send(ownReport(flight));
        send(altitudeBySatellite(flight));
    }
    if (ticks_ % ticksPerSecond == 0) {
        send(heartbeat(secondsOfDay));
        send(identification("Sample flight"));
        send(trafficReport(describe(opposite_, 0x3D4321, "DEOPP")));
        send(trafficReport(describe(glider_, 0x3D0815, "D1234")));
        send(trafficReport(describe(leader_, 0x3D5678, "DELDR")));
    }
    ++ticks_;
}

Flight Receiver::describe(const Aircraft& aircraft, std::uint32_t address, const char* callsign) {
    // Turns forward and right of the runway into east (x) and north (z). With 56.1 degrees, 1000 m
    // forward are about 830 m east and 558 m north, and 1000 m to the right are 558 m east and 830
    // m south.
    const double east = std::sin(runwayHeading / degreesPerRadian);
    const double north = std::cos(runwayHeading / degreesPerRadian);
    const irr::core::vector3d<double> place(aircraft.forward * east + aircraft.right * north, 0,
                                            aircraft.forward * north - aircraft.right * east);
    const double altitude = runwayAltitude + aircraft.height;
    // The pressure at the true altitude, read again with the standard setting, gives the pressure
    // altitude. As 1018 is above the standard pressure, it is lower than the true altitude.
    const double pressure = calcPressureFromAltitude(altitude, seaLevelPressure);
    return {address,
            callsign,
            Vector3df642ChartPosition(runway, place),
            altitude,
            calcAltitudeFromPressure(pressure, standardPressure),
            aircraft.speed,
            aircraft.climb,
            Angle0to360(runwayHeading + aircraft.heading * degreesPerRadian),
            aircraft.height > 0};
}

// The flight must come from describe() for the same aircraft, as track and pressure altitude are
// taken from it.
Attitude Receiver::measure(const Aircraft& aircraft, const Flight& flight) {
    constexpr double temperature = 15;
    const double pressure = calcPressureFromAltitude(flight.pressureAltitude, standardPressure);
    return {aircraft.bank * degreesPerRadian,
            aircraft.pitch * degreesPerRadian,
            flight.track,
            aircraft.turnRate * degreesPerRadian,
            aircraft.load,
            aircraft.speed / calcTrueAirspeedFromIndicated(1, pressure, temperature)};
}

}  // namespace

int main(int count, char** arguments) {
    const int port = count > 1 ? convertStringTo<int>(arguments[1]) : 4000;
    const int secondsFlown = count > 2 ? convertStringTo<int>(arguments[2]) : 0;
    // Checked before the receiver exists, so wrong arguments open no socket.
    if (port <= 0 || port > 65535 || count > 3) {
        std::cerr << "Plays a receiver on board of a sample flight: receiver [port [seconds flown]]\n";
        return 1;
    }
    Receiver receiver(port);
    // Flies ahead without sending or waiting: 60 seconds are 1200 steps.
    for (int i = 0; i < secondsFlown * ticksPerSecond; ++i) receiver.fly();
    using std::chrono::steady_clock;
    // Each moment is counted from the one before and not from the end of the work, so the time
    // that sending takes doesn't add up. After a delay the missed ticks follow without a pause.
    // The loop runs until the process is ended.
    for (auto next = steady_clock::now();; next += std::chrono::milliseconds(1000 / ticksPerSecond)) {
        std::this_thread::sleep_until(next);
        receiver.fly();
        receiver.report();
    }
}
