/*
 * Takes sensor records from one program to another over UDP and checks what arrives: SDatRecord
 * gives them their bytes, UDPForwarder sends them and UDPSensor reads them. The receiver is
 * started with listen(), then gets datagrams from a real forwarder or ones put together with
 * pack(). Time moves with nowMs where the bench's clock is handed in, but the sockets are real, so
 * arrival is polled for with waitUntil. A forwarder spends its first forward() on opening the
 * socket, so that call sends nothing.
 */
#include <arpa/inet.h>

#include "devices/SensorBench.h"
#include "devices/forwarding/SDatRecord.h"
#include "devices/forwarding/UDPForwarder.h"
#include "devices/forwarding/UDPSensorFactory.h"
#include "devices/simulators/simulatedFix.h"
#include "foundation/files/Logger.h"
#include "foundation/text/IniFile.h"
#include "sensors/core/TestSensor.h"
#include "sensors/records/Altitude_Data.h"
#include "sensors/records/GroundSpeed_Data.h"
#include "sensors/records/Heading_Data.h"
#include "sensors/records/LocGs_Data.h"
#include "sensors/records/Position_Data.h"
#include "sensors/records/Pressure_Data.h"
#include "sensors/records/Traffic_Data.h"
#include "sensors/records/UATUplink_Data.h"
#include "sensors/records/allDataTypes.h"
#include "support/TemporaryFolder.h"
#include "support/corruption.h"

using enum ISensorData::Type;
using namespace std::string_literals;

// Makes the bytes of one record. Results can be joined with +, as a datagram holds records one
// after the other.
static std::string pack(ISensorData&& data, std::uint8_t sequenceNumber = 0,
                        ISensor::WarningLevel warning = ISensor::GOOD) {
    ByteWriter bytes;
    SDatRecord{data.getType(), warning, sequenceNumber, data.serialize()}.write(bytes);
    return bytes.getBytes();
}

/// Another computer, as far as loopback can tell: it has an address of its own.
class OtherComputer {
public:
    // Port 0 lets the system pick a free port. Only the address is fixed, and the receiver sees it
    // as the origin of the datagrams.
    explicit OtherComputer(const char* address) {
        const sockaddr_in own = makeAddress(address, 0);
        EXPECT_EQ(bind(socket_.getHandle(), reinterpret_cast<const sockaddr*>(&own), sizeof own), 0);
    }
    void send(const std::string& datagram, const char* host, int port) {
        const sockaddr_in target = makeAddress(host, port);
        EXPECT_GT(sendto(socket_.getHandle(), datagram.data(), datagram.size(), 0,
                         reinterpret_cast<const sockaddr*>(&target), sizeof target),
                  0);
    }

private:
    static sockaddr_in makeAddress(const char* host, int port) {
        sockaddr_in address{};
        address.sin_family = AF_INET;
        address.sin_port = htons(static_cast<std::uint16_t>(port));
        inet_pton(AF_INET, host, &address.sin_addr);
        return address;
    }

    IPv4UDPSocket socket_;
};
// The broadcast address of the loopback network, so nothing leaves this machine.
constexpr char everybody[] = "127.255.255.255";

/// Its forwarders come from the test.
struct ForwarderKind : ISensorForwarderFactory {
    bool setup() override { return false; }
    std::unique_ptr<ISensorForwarder> Create() override { return nullptr; }
    std::string getName() const override { return "UDP"; }
};

TEST(SDatRecord, HasItsBytes) {
    ByteWriter bytes;
    SDatRecord{ALTITUDE, ISensor::MAYBE_WRONG, 200, "\x01\xFF"}.write(bytes);
    // Type and payload length are little-endian numbers of four bytes; checksum, warning and
    // number take one each. That makes 15 bytes before the payload. The other bytes add up to
    // 0x33C, whose low byte is the checksum 0x3C. Without the suffix s the string would end at its
    // first zero.
    EXPECT_EQ(bytes.getBytes(), "SDat\5\0\0\0\2\0\0\0\x3C\1\xC8\x01\xFF"s);
}

TEST(SDatSequence, AcceptsWhatIsNotFarBack) {
    // The last number, the next one 100 ms later, and whether it is accepted. A higher number is,
    // as 200 after 100. A lower one passes if it is at most 2 below, or so far below that the byte
    // has wrapped around: from 250 to 4 is a fall of 246 and passes, from 250 to 5 is 245 and does
    // not.
    const std::tuple<int, int, bool> cases[] = {{250, 4, true},   {250, 5, false},  {100, 98, true},
                                                {100, 97, false}, {100, 200, true}, {2, 0, true}};
    for (const auto& [last, next, isAccepted] : cases) {
        SDatSequence sequence;
        ASSERT_TRUE(sequence.accept(std::uint8_t(last), 1000));
        EXPECT_EQ(sequence.accept(std::uint8_t(next), 1100), isAccepted) << last << " " << next;
        EXPECT_TRUE(sequence.accept(std::uint8_t(next), 2000)) << "of a sender that sends once a second";
    }

    SDatSequence sequence;
    sequence.accept(100, 1000);
    // No time passes here. The 28th repetition of the low number is accepted, so a sender that
    // starts again is heard even before a second is over. The limit of 100 ends the loop if that
    // fails.
    int rejections = 0;
    while (!sequence.accept(50, 1000) && rejections < 100) ++rejections;
    EXPECT_EQ(rejections, 27);
}

class Forwarding : public SensorBench {
protected:
    UDPSensor& listen(bool ipv6 = false) {
        // emplace destroys the receiver of an earlier call first, so a reference from that call is
        // dead afterwards. Nothing has been sent yet, so the first Update has no news.
        receiver_.emplace(host, sensors, UDPSensor::Settings{.ipv6 = ipv6, .bindPort = port}, clock);
        EXPECT_FALSE(receiver_->Update());
        return *receiver_;
    }

    TestSensor source{"source"};

private:
    std::optional<UDPSensor> receiver_;
};

TEST_F(Forwarding, CarriesRecordsAndWarningsOverBothKindsOfNetwork) {
    source.add(Heading_Data(123, 7));
    source.add(Altitude_Data(456, 8));
    source.warnings[HEADING] = ISensor::MAYBE_WRONG;
    for (const bool ipv6 : {false, true}) {
        // The probe goes out before the IPv6 receiver exists, so its x is not received as data.
        // IPv4 comes first in the list and has been checked before the test can be skipped.
        const OwnedSocket probe = CreateIpv6UDPSocket(false);
        SetUDPSocketTarget(probe.get(), "::1", port);
        if (ipv6 && hlp_send(probe.get(), "x", 1) < 0) GTEST_SKIP() << "This machine has no IPv6.";

        UDPSensor& receiver = listen(ipv6);
        UDPForwarder forwarder(host, {ipv6, ipv6 ? "::1" : "127.0.0.1", port}, {{HEADING, &source}}, clock);
        forwarder.forward(source);  // opens the socket
        EXPECT_EQ(host.messages.size(), 2u) << "a network is required";
        forwarder.forward(source);
        ASSERT_TRUE(waitUntil([&] { return receiver.Update(); }));
        EXPECT_TRUE(host.messages.empty()) << "there is one";
        EXPECT_EQ(getNewTypes(receiver), std::vector<int>{HEADING});
        EXPECT_EQ(get<Heading_Data>(receiver, HEADING).heading, 123);
        EXPECT_EQ(receiver.getWarning(HEADING), ISensor::MAYBE_WRONG);
        EXPECT_EQ(receiver.getWarning(ALTITUDE), ISensor::WRONG) << "none has come";

        // The default time-out is 2500 ms. At 100 + 2300 = 2400 ms the sender's own warning still
        // stands; 100 ms later the limit is reached and the heading is WRONG.
        nowMs += 100;
        EXPECT_EQ(receiver.getSensorDetails(), "Last Update: 100 ms");
        nowMs += 2300;
        EXPECT_EQ(receiver.getWarning(HEADING), ISensor::MAYBE_WRONG);
        nowMs += 100;
        EXPECT_EQ(receiver.getSensorDetails(), "Timeout: 2500 ms");
        EXPECT_EQ(receiver.getWarning(HEADING), ISensor::WRONG);
    }
}

TEST_F(Forwarding, TakesNothingThatCannotBeFlown) {
    UDPSensor& receiver = listen();
    ASSERT_TRUE(deliver(receiver, pack(Altitude_Data(500, 1)) + pack(Position_Data(10, 48, 1))));
    const double nothing = std::numeric_limits<double>::quiet_NaN();
    // These records are whole and have a right checksum, so they must be refused for their values.
    // Position_Data takes the longitude first, which makes 91 an impossible latitude. deliver()
    // returns true although no record is taken.
    ASSERT_TRUE(
        deliver(receiver, pack(Altitude_Data(1e300, 2)) + pack(Altitude_Data(nothing, 2)) +
                              pack(Position_Data(10, 91, 2)) + pack(GroundSpeed_Data(1e300, 2)) +
                              pack(Pressure_Data(std::numeric_limits<double>::infinity(), false, 2))));
    EXPECT_TRUE(getNewTypes(receiver).empty());
    EXPECT_EQ(get<Altitude_Data>(receiver, ALTITUDE).altitude, 500);
    EXPECT_EQ(receiver.getWarning(GROUND_SPEED), ISensor::WRONG);
    EXPECT_EQ(receiver.getWarning(OUTSIDE_PRESSURE), ISensor::WRONG);
}

TEST_F(Forwarding, WaitsAsLongAsItsSettingsSay) {
    UDPSensorFactory factory(host, sensors);
    // The factory is not given the bench's clock, so time passes by delay() and not by nowMs. Each
    // call makes a new sensor that has received nothing.
    const auto isSilentAfter = [&](int milliseconds, const std::string& timeOut) {
        IniFile ini;
        ini.set("S1", "timeOut", timeOut);
        factory.loadSetupFromIni(ini, "S1");
        const auto sensor = factory.Create();
        delay(milliseconds);
        return sensor->getSensorDetails().starts_with("Timeout");
    };
    EXPECT_TRUE(isSilentAfter(110, "100"));
    EXPECT_FALSE(isSilentAfter(510, "500")) << "once the standard, it crosses out what comes once a second";
}

TEST_F(Forwarding, LosesWhatTheSenderNoLongerSends) {
    sensors.addSensorFactory(std::make_unique<UDPSensorFactory>(host, sensors));
    IniFile ini;
    ini.setFromString("SensorCount = 2\nD5 = 1\nD15 = 1\nD16 = 1\n[S1]\ntimeOut = 2500\nbindPort = " +
                      std::to_string(port));
    sensors.loadSensorSettingsFromIni(ini);
    double now = 0;
    sensors.Update(now);
    // An age of 0 for the altitude tells that the datagram has come in, so each datagram needs an
    // altitude record. The times add up from call to call.
    const auto listLiveAfter = [&](double seconds, const std::string& datagram) {
        now += seconds;
        send(datagram);
        EXPECT_TRUE(waitUntil([&] {
            sensors.Update(now);
            return sensors.getDataAge(ALTITUDE) == 0;
        }));
        std::vector<int> live;
        for (const auto type : {ALTITUDE, TRAFFIC, LOCALIZER})
            if (sensors.getDefaultData<ISensorData>(type)) live.push_back(type);
        return live;
    };
    using Types = std::vector<int>;
    EXPECT_EQ(listLiveAfter(0, pack(Traffic_Data()) + pack(LocGs_Data(true)) + pack(Altitude_Data(500, 1))),
              (Types{ALTITUDE, TRAFFIC, LOCALIZER}));
    // After 2.4 s all is still there. After 19.4 s the localizer is gone but traffic is kept, and
    // after 20.4 s traffic is gone too. Altitude stays because it is sent each time.
    EXPECT_EQ(listLiveAfter(2.4, pack(Altitude_Data(500, 2))), (Types{ALTITUDE, TRAFFIC, LOCALIZER}));
    EXPECT_EQ(listLiveAfter(17, pack(Altitude_Data(500, 3))), (Types{ALTITUDE, TRAFFIC}));
    EXPECT_EQ(listLiveAfter(1, pack(Altitude_Data(500, 4))), Types{ALTITUDE});
}

TEST_F(Forwarding, FillsDatagramsOnceAPeriodUnlessPaused) {
    IPv4UDPSocket listener;
    ASSERT_TRUE(listener.bind(port, false));
    source.add(Heading_Data());
    source.add(Altitude_Data());
    auto& uplinks = source.add(UATUplink_Data());
    UDPForwarder forwarder(host, {false, "127.0.0.1", port},
                           {{HEADING, &source}, {ALTITUDE, &source}, {UAT_UPLINK, &source}}, clock);
    // Returns the sizes of what one forward() sends. The single byte sent after it marks the end,
    // so reading stops even if the forwarder sent nothing; a record has at least 15 bytes.
    const auto getSizesAfter = [&](int milliseconds) {
        nowMs += milliseconds;
        forwarder.forward(source);
        send("!");
        std::vector<int> sizes;
        char buffer[8192];
        for (int size; (size = listener.recv(buffer, sizeof buffer, true)) > 1;) sizes.push_back(size);
        return sizes;
    };
    using Sizes = std::vector<int>;
    EXPECT_EQ(getSizesAfter(0), Sizes());
    EXPECT_EQ(getSizesAfter(0), Sizes{27 + 27 + 19});
    EXPECT_EQ(getSizesAfter(37), Sizes{19}) << "uplinks don't wait";
    uplinks.packages.emplace_back(3000);
    // Heading and altitude have 15 + 12 = 27 bytes each. At 37 ms they were held back, at 38 ms
    // they are due again. The uplink has grown from 15 + 4 bytes to 15 + 4 + 4 + 3000 = 3023 and
    // gets a datagram of its own.
    EXPECT_EQ(getSizesAfter(1), (Sizes{54, 3023}));
    forwarder.setPause(true);
    EXPECT_EQ(getSizesAfter(100), Sizes());
    forwarder.setPause(false);
    uplinks.packages[0].resize(2000);
    EXPECT_EQ(getSizesAfter(0), Sizes{54 + 2023}) << "the limit has grown";
}

TEST_F(Forwarding, PassesOnLaterWhatCameTooEarly) {
    struct : TestSensor {
        using TestSensor::TestSensor;
        bool lastTimeUpdated(ISensorData::Type type) const override { return type == news; }
        ISensorData::Type news = HEADING;
    } measuring{"source"};
    auto& heading = measuring.add(Heading_Data(0, 1));
    measuring.add(Altitude_Data(456, 1));
    UDPSensor& receiver = listen();
    UDPForwarder forwarder(host, {false, "127.0.0.1", port}, {{HEADING, &measuring}, {ALTITUDE, &measuring}},
                           clock);
    forwarder.forward(measuring);  // opens the socket
    // Heading 1 is sent. Heading 2 comes 36 ms later, too early, and is held back. The loop leaves
    // the heading at 3 and the time at 72 ms.
    for (heading.heading = 1; heading.heading <= 2; ++heading.heading) {
        forwarder.forward(measuring);
        nowMs += 36;
    }
    ASSERT_TRUE(waitUntil([&] { return receiver.Update(); }));
    EXPECT_EQ(get<Heading_Data>(receiver, HEADING).heading, 1);

    // The source now calls only the altitude new. The heading is still owed and goes along with
    // its present value, 3; the 2 is never sent.
    measuring.news = ALTITUDE;
    forwarder.forward(measuring);
    ASSERT_TRUE(waitUntil([&] { return receiver.Update(); }));
    EXPECT_EQ(getNewTypes(receiver), (std::vector<int>{HEADING, ALTITUDE}));
    EXPECT_EQ(get<Heading_Data>(receiver, HEADING).heading, 3);
}

TEST_F(Forwarding, IsNotHeardByItsOwnSender) {
    source.add(Altitude_Data(500, 1));
    auto owned = std::make_unique<UDPForwarder>(host, UDPForwarder::Target{false, everybody, port},
                                                DataSources{{ALTITUDE, &source}}, clock);
    UDPForwarder& forwarder = *owned;
    sensors.addSensorForwarderFactory(std::make_unique<ForwarderKind>());
    sensors.addSensorForwarder(0, std::move(owned));
    UDPSensor& receiver = listen();
    for (int i = 0; i < 2; ++i) forwarder.forward(source);  // the first opens the socket
    // The forwarder's broadcast went out before this. Had the receiver taken it, ALTITUDE would be
    // among the new types.
    OtherComputer("127.0.0.2").send(pack(Heading_Data(1, 1)), "127.0.0.1", port);
    ASSERT_TRUE(waitUntil([&] { return receiver.Update(); }));
    EXPECT_EQ(getNewTypes(receiver), std::vector<int>{HEADING});
    // The forwarder points to source, a member of this class, which is destroyed before the
    // manager in the base class. It has to be released while source still exists.
    sensors.unload();
}

TEST_F(Forwarding, TakesEachTypeFromOneComputerWhileItSends) {
    OtherComputer first("127.0.0.2"), copying("127.0.0.3");
    UDPSensor& receiver = listen();
    const auto getNewTypesOf = [&](OtherComputer& sender, std::uint32_t time, std::uint8_t number) {
        sender.send(pack(Heading_Data(time, time), number) + pack(LocGs_Data(true), number), "127.0.0.1",
                    port);
        EXPECT_TRUE(waitUntil([&] { return receiver.Update(); }));
        return getNewTypes(receiver);
    };
    using Types = std::vector<int>;
    const Types both{HEADING, LOCALIZER};
    // In a shared sequence each number of the first sender would seem to fall by 99 after one of
    // the other's and be rejected. All its records must get through.
    for (std::uint8_t i = 10; i < 60; ++i) {  // their numbers have nothing to do with each other
        EXPECT_EQ(getNewTypesOf(first, i, i), both);
        EXPECT_EQ(getNewTypesOf(copying, i, i + 100), Types());
        nowMs += 37;
    }
    nowMs += 2500;
    EXPECT_EQ(getNewTypesOf(copying, 61, 161), both) << "the first one has fallen silent";
}

TEST_F(Forwarding, StaysWithASourceThatIsWrongForAMoment) {
    OtherComputer first("127.0.0.2"), copying("127.0.0.3");
    UDPSensor& receiver = listen();
    const auto getHeadingAfter = [&](OtherComputer& sender, double heading, ISensor::WarningLevel warning) {
        nowMs += 500;
        sender.send(pack(Heading_Data(heading, nowMs), 0, warning), "127.0.0.1", port);
        EXPECT_TRUE(waitUntil([&] { return receiver.Update(); }));
        return get<Heading_Data>(receiver, HEADING).heading;
    };
    EXPECT_EQ(getHeadingAfter(first, 90, ISensor::GOOD), 90);
    EXPECT_EQ(getHeadingAfter(first, 91, ISensor::WRONG), 91);
    EXPECT_EQ(getHeadingAfter(copying, 90, ISensor::GOOD), 91) << "it has the old one";
    EXPECT_EQ(receiver.getWarning(HEADING), ISensor::WRONG);
    // These come 2000, 2500 and 3000 ms after the start; the first sender's only good record came
    // at 500. At 3500 ms the other sender is still refused, being WRONG itself. At 4000 ms its
    // good record wins, though the first was heard 1000 ms before.
    for (int i = 0; i < 3; ++i) EXPECT_EQ(getHeadingAfter(first, 92, ISensor::WRONG), 92);
    EXPECT_EQ(getHeadingAfter(copying, 93, ISensor::WRONG), 92);
    EXPECT_EQ(getHeadingAfter(copying, 93, ISensor::GOOD), 93) << "nothing good for the whole time-out";
}

TEST_F(Forwarding, BelievesTheTimeUnlessItIsSimulatedOrRecorded) {
    // In the real cases a count of satellites, even 0, goes with GOOD, and -1 goes with WRONG. The
    // recordings break this pairing. The simulator differs from the first case only in its number
    // of satellites.
    const struct {
        const char* sender;
        int satellites;
        bool hasFix;
        ISensor::WarningLevel warning;
        bool isReal;
    } cases[] = {
        {"a receiver", 8, true, ISensor::GOOD, true},
        {"the same without a fix", 0, false, ISensor::GOOD, true},
        {"a receiver that tells only the time", -1, false, ISensor::WRONG, true},
        {"a recording of it", -1, false, ISensor::GOOD, false},
        {"a recording of a fix", 8, true, ISensor::WRONG, false},
        {"another one", -1, false, ISensor::MAYBE_WRONG, false},
        {"a simulator", makeSimulatedFix().satellites, true, ISensor::GOOD, false},
    };
    UDPSensor& receiver = listen();
    for (const auto& c : cases) {
        GPS_Data fix;
        fix.setTimeOfDay(10.5 * 3600);
        fix.satellites = c.satellites;
        fix.fixQuality = fix.status = c.hasFix;
        ASSERT_TRUE(deliver(receiver, pack(std::move(fix), 0, c.warning)));
        EXPECT_EQ(receiver.tellsRealTime(), c.isReal) << c.sender;
        EXPECT_FALSE(receiver.isUsableForAutomaticLogging());
    }
}

TEST_F(Forwarding, AddsUpTheUplinksOfOneFrame) {
    UDPSensor& receiver = listen();
    const auto packUplink = [](std::uint8_t byte) {
        UATUplink_Data uplink;
        uplink.packages = {{byte}};
        // The numbers are 100, 200 and 300, which is 44 in a byte. SDatSequence would reject the
        // fall from 200 to 44, so uplinks must be taken whatever their number.
        return pack(std::move(uplink),
                    static_cast<std::uint8_t>(100 * byte));  // the display was busy meanwhile
    };
    const auto getUplinks = [&] { return get<UATUplink_Data>(receiver, UAT_UPLINK).packages; };
    ASSERT_TRUE(deliver(receiver, packUplink(1) + packUplink(2)));
    EXPECT_EQ(getUplinks(), (std::vector<UATUplinkPackage>{{1}, {2}}));
    ASSERT_TRUE(deliver(receiver, packUplink(3)));
    EXPECT_EQ(getUplinks(), std::vector<UATUplinkPackage>{{3}});
}

TEST_F(Forwarding, StepsOverWhatIsDamaged) {
    const std::string heading = pack(Heading_Data(1, 1)), altitude = pack(Altitude_Data(2, 1));
    const auto change = [&heading](std::size_t place, const std::string& bytes) {
        return std::string(heading).replace(place, bytes.size(), bytes);
    };
    // Place 20 is in the payload, which starts at 15, so the checksum no longer fits. With a
    // length of -15 the whole record would have 0 bytes, and stepping by that would never move on.
    // 0x7FFFFFF0 + 15 is the largest int: such a record reaches past the end, and the altitude
    // behind it is lost too.
    const std::pair<std::string, std::vector<int>> cases[] = {
        {"xSD" + heading + "SDa" + altitude + "SDat", {HEADING, ALTITUDE}},
        {change(20, "?") + altitude, {ALTITUDE}},                // the checksum
        {change(4, "\x4D") + altitude, {ALTITUDE}},              // the type
        {change(8, "\xF1\xFF\xFF\xFF") + altitude, {ALTITUDE}},  // a length of -15
        {change(8, "\xF0\xFF\xFF\x7F") + altitude, {}},
        {altitude + heading.substr(0, heading.size() - 1), {ALTITUDE}},
    };
    UDPSensor& receiver = listen();
    for (const auto& [datagram, types] : cases) {
        ASSERT_TRUE(deliver(receiver, datagram));
        EXPECT_EQ(getNewTypes(receiver), types);
    }
    EXPECT_FALSE(receiver.getData(static_cast<ISensorData::Type>(21)));
}

TEST_F(Forwarding, LogsLittleOfAFloodAndGoesOnAfterIt) {
    const TemporaryFolder folder;
    std::optional<Logger> log(folder.path("/"));
    UDPSensor& receiver = listen();
    std::string all;
    for (const ISensorData::Type type : getAllDataTypes())
        all += pack(std::move(*sensors.createSensorData(type)));
    // A fixed seed repeats the same damage on each run.
    std::mt19937 random(2);
    for (int i = 0; i < 2000; ++i) ASSERT_TRUE(deliver(receiver, corrupt(all, random) + "SDat."));
    log.reset();
    EXPECT_LT(std::ranges::count(readBytes(folder.path("log.txt")), '\n'), 200);

    // 255 is the highest number, so it can't look overtaken, whatever number the flood has left.
    ASSERT_TRUE(deliver(receiver, pack(Heading_Data(77, 1), 255)));
    EXPECT_EQ(get<Heading_Data>(receiver, HEADING).heading, 77);
}

TEST_F(Forwarding, HasNoDataWhenThePortIsTaken) {
    // This socket holds the port and gets the datagram. The receiver must cope without one and
    // report no data.
    IPv4UDPSocket other;
    ASSERT_TRUE(other.bind(port, false));
    UDPSensor& receiver = listen();
    send(pack(Heading_Data(1, 1)));
    EXPECT_FALSE(receiver.Update());
    EXPECT_EQ(receiver.getWarning(HEADING), ISensor::WRONG);
}
