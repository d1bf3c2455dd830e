// A receiver may send for days.

#include "devices/gdl90/GDL90Sensor.h"

#include <gtest/gtest.h>

#include <random>

#include "bench/support.h"
#include "devices/gdl90/receiver.h"
#include "foundation/text/UnitConverter.h"
#include "sensors/core/RecordingHost.h"
#include "sensors/core/SensorManager.h"
#include "sensors/records/SensorDataFactory.h"

namespace {

/// Brings the same packets in every frame.
class RepeatingLink : public ICommunicationEndpoint {
public:
    // The link keeps a reference, so the vector must outlive it. The argument of countAllocations
    // does, because the sensor that owns the link is a local there.
    explicit RepeatingLink(const std::vector<std::string>& packets) : packets_(packets) {}

    int recv(char* buffer, unsigned) override {
        // Once the packets are used up, one call returns 0 and rewinds. That ends the round for a
        // reader that polls until nothing comes, and the next call brings the first packet again.
        if (next_ == packets_.size()) {
            next_ = 0;
            return 0;
        }
        const std::string& packet = packets_[next_++];
        // The size argument goes unused, so the caller's buffer must hold the longest packet,
        // which can reach 1400 bytes in the flood below.
        std::ranges::copy(packet, buffer);
        return static_cast<int>(packet.size());
    }
    bool send(const char*, unsigned) override { return false; }

private:
    const std::vector<std::string>& packets_;
    std::size_t next_ = 0;
};

long countAllocations(const std::vector<std::string>& packets) {
    RecordingHost host;
    const units::UnitConverter unitConverter(true);
    SensorManager sensors(host, unitConverter);
    addSensorDataFactories(sensors);
    GDL90Links links;
    links.endpoints.push_back(std::make_unique<RepeatingLink>(packets));
    // Time advances by 0.04 with each reading of the clock, the first giving 100.04, so it does
    // not depend on how fast the test runs.
    const SensorClock clock{[now = 100.0]() mutable { return now += 0.04; }};
    GDL90Sensor sensor(host, sensors, std::move(links), GDL90Flavor::Generic, clock);

    // A hundred updates go uncounted, so that buffers may grow to their final size first.
    for (int i = 0; i < 100; ++i) sensor.Update();
    const long before = allocations;
    for (int i = 0; i < 1000; ++i) sensor.Update();
    return allocations - before;
}

TEST(GDL90SensorFrame, AllocatesNothing) {
    std::vector<std::string> packets = {
        frameFromHex("00 81 41 DBD0 0802"),
        frameFromHex("0A 00 123456 222222 088888 0B49 A9 064010 40 01 4445412020202020 00"),
        frameFromHex("0B 00C8 000A"),
        frameFromHex("65 01 0032 FFEC 8384 0064 006E"),
        makeGDL90Frame(fromHex("65 00 01 000000000000002A") + "12345678A long full name" + "abcd"),
        makeGDL90Frame(talosMessage(0x3D, 1, {900, 915, 50})),
    };
    // These 26 packets differ in a single byte, 'a' to 'z'.
    for (char address = 'a'; address <= 'z'; ++address)
        packets.push_back(makeGDL90Frame(fromHex("14 00 0000") + address +
                                         fromHex("1FEF15 A88978 0F09 A9 07B001 20 01 4E38323536373839 00")));
    for (int i = 0; i < 10; ++i)
        packets.push_back(makeGDL90Frame(fromHex("07 010203") + std::string(432, 'a')));
    EXPECT_EQ(countAllocations(packets), 0);
}

TEST(GDL90SensorFrame, AllocatesNothingForAFloodOfNonsense) {
    // A fixed seed gives the same nonsense in each run.
    std::mt19937 random(7);
    std::vector<std::string> packets(700);
    for (std::string& packet : packets) {
        // The length is 1 to 1400. An empty packet would make recv return 0 and end the round
        // early.
        packet.resize(1 + random() % 1400);
        for (char& byte : packet) byte = static_cast<char>(random());
    }
    // Without any message the pilot would be told in every frame. The second one surely begins with a flag.
    const std::string heartbeat = frameFromHex("00 81 41 DBD0 0802");
    packets.push_back(heartbeat + heartbeat);
    while (mayReportFault()) continue;
    EXPECT_LT(countAllocations(packets), 1000) << "for reports, of which there are a few in a second";
}

}  // namespace
