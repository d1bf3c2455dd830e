/*
 * Times a single Update() of a GDL90Sensor that finds a burst of 720 datagrams waiting on its UDP
 * port. makeFlood() builds the burst once, and floodReceiver() sends it over the loopback address
 * before each measurement. Only Update() lies between the two clock readings, so building and
 * sending stay out of the result.
 */
#include <benchmark/benchmark.h>

#include <chrono>
#include <random>

#include "devices/gdl90/GDL90Sensor.h"
#include "devices/gdl90/gdl90Frame.h"
#include "foundation/text/UnitConverter.h"
#include "net/sockets/IPv6UDPSocket.h"
#include "net/sockets/udp.h"
#include "sensors/core/RecordingHost.h"
#include "sensors/core/SensorManager.h"
#include "sensors/records/SensorDataFactory.h"

namespace {

/// Good frames, cut frames and nonsense, as many as 20,000 datagrams a second make in a frame.
std::vector<std::string> makeFlood() {
    // 20,000 datagrams a second times 0.036 s makes 720.
    constexpr int datagramsPerFrame = 720;
    // The length is given because the last of the 28 bytes is zero, and a string made from the
    // bare literal would end before it.
    const std::string traffic(
        "\x14\x10\xAB\x45\x49\x1F\xEF\x15\xA8\x89\x78\x0F\x09\xA9\x07\xB0\x01\x20\x01N825V   \0", 28);
    // The fixed seed gives every run the same flood.
    std::mt19937 random(7);
    std::vector<std::string> datagrams(datagramsPerFrame);
    for (std::string& datagram : datagrams) {
        datagram = makeGDL90Frame(traffic);
        // About half are cut to a length from 1 to the full size, so none becomes empty and a few
        // stay whole.
        if (random() % 2) datagram.resize(1 + random() % datagram.size());
        // Three in four stay as they are; the fourth becomes 1 to 1400 random bytes, whatever was
        // done to it above.
        if (random() % 4) continue;
        datagram.resize(1 + random() % 1400);
        for (char& byte : datagram) byte = static_cast<char>(random());
    }
    return datagrams;
}

/// What a flood costs a frame of 36 ms.
void floodReceiver(benchmark::State& state) {
    RecordingHost host;
    const units::UnitConverter unitConverter(true);
    SensorManager sensors(host, unitConverter);
    addSensorDataFactories(sensors);
    constexpr int port = 43987;
    auto socket = std::make_unique<IPv6UDPSocket>();
    if (!socket->bind(port, false)) return state.SkipWithError("The port is in use.");
    GDL90Links links;
    links.endpoints.push_back(std::move(socket));
    GDL90Sensor sensor(host, sensors, std::move(links), GDL90Flavor::Generic);

    const OwnedSocket sender = CreateIpv4UDPSocket(false);
    SetUDPSocketTarget(sender.get(), "127.0.0.1", port);
    const auto flood = makeFlood();
    for (auto _ : state) {
        for (const std::string& datagram : flood)
            hlp_send(sender.get(), datagram.data(), static_cast<int>(datagram.size()));
        const auto start = std::chrono::steady_clock::now();
        sensor.Update();
        state.SetIterationTime(
            std::chrono::duration<double>(std::chrono::steady_clock::now() - start).count());
    }
}
BENCHMARK(floodReceiver)->UseManualTime()->Unit(benchmark::kMicrosecond);

}  // namespace
