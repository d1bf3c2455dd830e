/*
 * Times the recording of sensor data, the opening of and seeking in a recording of five hours, and
 * the reading of floods by three network sensors. Rig supplies the host, the manager and a clock
 * that moves only when a benchmark moves it, so hours of flight pass without waiting. Recording
 * adds a source that always has news and a temporary log file. The floods share one routine, which
 * sends to the common port and times only Update().
 */
#include <benchmark/benchmark.h>
#include <unistd.h>

#include <chrono>
#include <filesystem>
#include <random>

#include "devices/forwarding/SDatRecord.h"
#include "devices/forwarding/UDPSensor.h"
#include "devices/logs/LogFileForwarder.h"
#include "devices/logs/LogFileSensor.h"
#include "devices/simulators/FlightGearSensor.h"
#include "devices/simulators/XPlaneSensor.h"
#include "devices/simulators/datagrams.h"
#include "foundation/text/UnitConverter.h"
#include "sensors/core/NullSensor.h"
#include "sensors/core/RecordingHost.h"
#include "sensors/core/SensorManager.h"
#include "sensors/records/SensorDataFactory.h"
#include "sensors/records/allDataTypes.h"
#include "support/corruption.h"

namespace {

constexpr double frameSecs = 0.036;
constexpr int port = 43988;

/// A sensor manager, and a time that passes by frames.
struct Rig {
    // The members are initialized before this body runs, so the manager is ready to take the
    // factories.
    Rig() { addSensorDataFactories(sensors); }

    // The order of the members matters: the manager is constructed with the host and the
    // converter, so both must stand before it.
    RecordingHost host;
    const units::UnitConverter unitConverter{true};
    SensorManager sensors{host, unitConverter};
    double now = 100;
    // The clock reads now through this at each call, so it follows every change but must not be
    // used after its Rig is gone.
    const SensorClock clock{[this] { return now; }};
};

/// Has something new of every type in every frame.
struct BusySensor : NullSensor {
    using NullSensor::NullSensor;
    bool lastTimeUpdated(ISensorData::Type) const override { return true; }
};

/// A recording of all that a simulator delivers. The file goes away with the object.
struct Recording : Rig {
    Recording() {
        DataSources sources;
        // One and the same BusySensor stands for every type, so each frame has something to record
        // for each of them.
        for (const ISensorData::Type type : XPlaneSensor::getTypes()) sources[type] = &source;
        recorder.emplace(host, path, sources, clock);
    }
    ~Recording() {
        // The recorder is destroyed before its file is removed, so it cannot write to it
        // afterwards. After recordFiveHoursAndClose() it is already empty, and the reset does
        // nothing.
        recorder.reset();
        std::filesystem::remove(path);
    }

    void recordFrame() {
        // Time moves on before the data is forwarded, so each frame gets a time of its own.
        now += frameSecs;
        recorder->forward(source);
    }
    void recordFiveHoursAndClose() {
        // 18,000 s in steps of 0.036 s make about 500,000 frames. Afterwards there is no recorder
        // any more, so recordFrame() must not be called again.
        for (const double end = now + 5 * 3600; now < end;) recordFrame();
        recorder.reset();
    }

    // The process number in the name keeps programs that run at the same time from sharing a file.
    const std::string path =
        std::filesystem::temp_directory_path() / ("aurilon-" + std::to_string(getpid()) + ".dat");
    BusySensor source{sensors};
    std::optional<LogFileForwarder> recorder;
};

void recordFrame(benchmark::State& state) {
    Recording recording;
    for (auto _ : state) recording.recordFrame();
}
// 50,000 frames of 0.036 s are half an hour of flight; the fixed number also limits how large the
// file grows.
BENCHMARK(recordFrame)->Iterations(50000)->Unit(benchmark::kMicrosecond);

void openFiveHours(benchmark::State& state) {
    Recording recording;
    recording.recordFiveHoursAndClose();
    // A new sensor is made in each iteration, so constructing and destroying it count as well as
    // its first Update().
    for (auto _ : state)
        LogFileSensor(recording.host, recording.sensors, recording.path, ISensor::GOOD).Update();
}
BENCHMARK(openFiveHours)->Iterations(3)->Unit(benchmark::kMillisecond);

void seekInFiveHours(benchmark::State& state) {
    Recording recording;
    recording.recordFiveHoursAndClose();
    LogFileSensor player(recording.host, recording.sensors, recording.path, ISensor::GOOD);
    std::mt19937 random(1);
    for (auto _ : state) {
        // The positions are parts of the whole from 0 to 1, in the same random order in each run.
        player.setPlayPosition(std::uniform_real_distribution<float>()(random));
        player.Update();
    }
}
BENCHMARK(seekInFiveHours)->Iterations(10000)->Unit(benchmark::kMicrosecond);

/// What 20,000 datagrams a second cost a frame, half of them damaged.
void flood(benchmark::State& state, Rig& rig, ISensor& sensor, const std::string& datagram) {
    constexpr int datagramsPerFrame = 720;
    const OwnedSocket sender = CreateIpv4UDPSocket(false);
    SetUDPSocketTarget(sender.get(), "127.0.0.1", port);
    std::mt19937 random(7);
    for (auto _ : state) {
        for (int i = 0; i < datagramsPerFrame; ++i) {
            // Odd numbers are damaged, 360 of the 720. The generator goes on from one iteration to
            // the next, so the damage is not the same each time.
            const std::string bytes = i % 2 ? corrupt(datagram, random) : datagram;
            hlp_send(sender.get(), bytes.data(), static_cast<int>(bytes.size()));
        }
        // The sensor's clock moves by one frame before each Update(), as it would in flight.
        rig.now += frameSecs;
        const auto start = std::chrono::steady_clock::now();
        sensor.Update();
        state.SetIterationTime(
            std::chrono::duration<double>(std::chrono::steady_clock::now() - start).count());
    }
}

void floodXPlane(benchmark::State& state) {
    std::vector<XPlaneRow> rows;
    // Twelve rows with eight values each go into a single datagram.
    for (const int index : {1, 3, 6, 16, 17, 18, 20, 21, 22, 23, 24, 99})
        rows.push_back({index, {1, 2, 3, 4, 5, 6, 7, 8}});
    Rig rig;
    XPlaneSensor sensor(rig.host, rig.sensors, port, rig.clock);
    flood(state, rig, sensor, makeXPlaneDatagram(rows));
}

void floodFlightGear(benchmark::State& state) {
    Rig rig;
    FlightGearSensor sensor(rig.host, rig.sensors, port, rig.clock);
    flood(state, rig, sensor, makeFlightGearDatagram({}));
}

void floodUDPSensor(benchmark::State& state) {
    Rig rig;
    ByteWriter datagram;
    // Each type adds one record to the same writer, so a single datagram carries them all and the
    // sensor has to parse every type.
    for (const ISensorData::Type type : getAllDataTypes())
        SDatRecord{type, ISensor::GOOD, 0, rig.sensors.createSensorData(type)->serialize()}.write(datagram);
    UDPSensor sensor(rig.host, rig.sensors, {.bindPort = port}, rig.clock);
    flood(state, rig, sensor, datagram.getBytes());
}
// With manual time the library would count only the short Update() when choosing the iterations,
// while sending takes time as well. A fixed 500 keeps the run bounded, at 360,000 datagrams.
BENCHMARK(floodXPlane)->Iterations(500)->UseManualTime()->Unit(benchmark::kMicrosecond);
BENCHMARK(floodFlightGear)->Iterations(500)->UseManualTime()->Unit(benchmark::kMicrosecond);
BENCHMARK(floodUDPSensor)->Iterations(500)->UseManualTime()->Unit(benchmark::kMicrosecond);

}  // namespace
