/*
 * Tests a GDL90Sensor from the bytes it receives to the records, warnings and notices it gives
 * out. One fixture loads the sensor from settings through a SensorManager and sends it real
 * datagrams on this machine, so its tests have to poll until the data has come. The other builds
 * the sensor itself on links held in memory and on a clock that the test sets, so a test chooses
 * both the bytes and the time of an update. Messages are mostly written as hex digits without
 * flags and checksum, which a helper adds.
 */
#include "devices/gdl90/GDL90Sensor.h"

#include <gtest/gtest.h>

#include <functional>
#include <random>

#include "devices/gdl90/GDL90SensorFactory.h"
#include "devices/gdl90/receiver.h"
#include "foundation/math/angles.h"
#include "foundation/text/IniFile.h"
#include "foundation/text/UnitConverter.h"
#include "net/LocalServer.h"
#include "net/sockets/IPv4UDPSocket.h"
#include "net/sockets/udp.h"
#include "sensors/core/RecordingHost.h"
#include "sensors/core/SensorManager.h"
#include "sensors/records/Acceleration_Data.h"
#include "sensors/records/AirSpeed_Data.h"
#include "sensors/records/Altitude_Data.h"
#include "sensors/records/Attitude_Data.h"
#include "sensors/records/GPS_Data.h"
#include "sensors/records/GroundSpeed_Data.h"
#include "sensors/records/Heading_Data.h"
#include "sensors/records/Position_Data.h"
#include "sensors/records/Pressure_Data.h"
#include "sensors/records/SensorDataFactory.h"
#include "sensors/records/Temperature_Data.h"
#include "sensors/records/Traffic_Data.h"
#include "sensors/records/TurnRate_Data.h"
#include "sensors/records/UATUplink_Data.h"
#include "sensors/records/VerticalSpeed_Data.h"
#include "support/corruption.h"
#include "support/ports.h"

namespace {

// 48° north, 12° east, 3500 ft, 100 kn, 1024 ft/min, track 90°
constexpr char ownShip[] = "0A 00 123456 222222 088888 0B49 A9 064010 40 01 4445412020202020 00";
// Altitude counts steps of 25 ft from -1000 ft: 0F0 is 240, so 5000 ft. 07B is 123 kn, 001 is 64
// ft/min and the track 20 is 32/256 of a circle, 45°. The second digit of the second byte is the
// kind of address. Tests cut this text by position, with substr(5) before the address and
// substr(13) after it, so its spacing has to stay.
constexpr char otherShip[] = "14 10 AB4549 1FEF15 A88978 0F09 A9 07B001 20 01 4E38323556202020 00";
constexpr char heartbeat[] = "00 81 41 DBD0 0802";
// Angles are in tenths of a degree: 0032 is a bank of 5°, FFEC is -20 and thus a pitch of -2°. In
// 8384 the top bit is no part of the angle, and 384 is a heading of 90°. 0064 is 100 kn.
constexpr char ffAHRS[] = "65 01 0032 FFEC 8384 0064 006E";
// The same attitude in another layout. 000F is a turn rate of 1.5, 000B a load of 1.1 g, and 01F4
// a climb of 500 ft/min, which is 2.54 m/s.
constexpr char stratuxAHRS[] = "4C 45 01 01 0032 FFEC 0384 0064 000F 000B 0064 2710 01F4";

// Number 1 is the sensor under test, set up by load() from the section S1. Data then goes through
// a real socket, and the sensor takes it when sensors.Update() runs.
class GDL90SensorTest : public testing::Test {
protected:
    GDL90SensorTest() {
        addSensorDataFactories(sensors);
        // This factory has index 0, which tests rely on when they write FactoryIndex = 0 or take
        // the first entry of getSensorFactories().
        sensors.addSensorFactory(std::make_unique<GDL90SensorFactory>(host, sensors));
    }

    /// Makes a receiver the source of all data.
    void load(const std::string& settings) {
        // The count is one more than the highest section number, so 2 goes with S1 alone. Each D
        // entry names sensor 1 as the source of one type of data. These entries have to stand
        // before [S1], because whatever follows a section header belongs to that section.
        std::string text = "SensorCount = 2\n";
        for (int type = 0; type < ISensorData::typeCount; ++type)
            text += "D" + std::to_string(type) + " = 1\n";
        IniFile ini;
        ini.setFromString(text + "[S1]\n" + settings);
        sensors.loadSensorSettingsFromIni(ini);
    }

    static void send(int port, const std::string& bytes) {
        const OwnedSocket sender = CreateIpv4UDPSocket(false);
        SetUDPSocketTarget(sender.get(), "127.0.0.1", port);
        EXPECT_EQ(hlp_send(sender.get(), bytes.data(), static_cast<int>(bytes.size())), std::ssize(bytes));
    }

    bool isConnected() {
        sensors.Update();
        // The space matters: " disconnected" ends with "connected" too.
        return sensors.getSensorInterface(1).getSensorDetails().ends_with(" connected");
    }

    /// Sends a datagram to this machine and waits for the sensor to notice.
    bool sendTo(int port, const std::string& bytes) {
        send(port, bytes);
        // Waits for the connection, not for this datagram. If the sensor is connected already,
        // this can return before the new bytes are read, and the caller has to wait for their
        // effect itself.
        return waitUntil([this] { return isConnected(); });
    }

    /// The same for a port that others may share, who then take some of the datagrams.
    bool isListeningTo(int port) {
        // Every attempt sends a new heartbeat, so one that went to somebody else costs only
        // another round.
        return waitUntil([&] {
            send(port, frameFromHex(heartbeat));
            return isConnected();
        });
    }

    RecordingHost host;
    const units::UnitConverter unitConverter{true};
    // Built from the two members above, so it has to be declared after them; it is also destroyed
    // before them.
    SensorManager sensors{host, unitConverter};
};

template <class Record>
using Field = double Record::*;

/// Reads a value of the default source.
template <class Record>
auto value(ISensorData::Type type, Field<Record> field) {
    return [=](const SensorManager& sensors) {
        const auto* const record = sensors.getLastData<Record>(type);
        // A missing record gives NaN, which is near no number, so the comparison fails instead of
        // the test crashing.
        return record ? record->*field : std::nan("");
    };
}

double getBank(const SensorManager& sensors) {
    // The record holds an orientation rather than angles, so the bank is worked out again from the
    // forward and up axes. An attitude has to have arrived before.
    const Matrix3x3 body = sensors.getLastData<Attitude_Data>(ISensorData::ATTITUDE)->orientation;
    const auto forward = body.getForwardVector(), up = body.getUpVector();
    return CalcIndicatedRoll(irr::core::vector3df(forward.X, forward.Y, forward.Z),
                             irr::core::vector3df(up.X, up.Y, up.Z));
}

double getNose(const SensorManager& sensors) {
    const auto forward =
        sensors.getLastData<Attitude_Data>(ISensorData::ATTITUDE)->orientation.getForwardVector();
    // The angle from Z towards X, seen from above. Pitch shortens both components alike and so
    // doesn't change it.
    return std::atan2(forward.X, forward.Z) * degreesPerRadian;
}

double getPitch(const SensorManager& sensors) {
    const Matrix3x3 body = sensors.getLastData<Attitude_Data>(ISensorData::ATTITUDE)->orientation;
    const auto forward = body.getForwardVector(), up = body.getUpVector();
    return CalcIndicatedPitch(irr::core::vector3df(forward.X, forward.Y, forward.Z),
                              irr::core::vector3df(up.X, up.Y, up.Z));
}

TEST_F(GDL90SensorTest, DeliversWhatAReceiverSends) {
    const std::string talosAir = talosMessage(0x3D, 1, {900, 915, 50});
    const std::string talosFix =
        talosMessage(0x42, 1, {47, -8, 600, 51.4444444F, 123}, 1, fromHex("01 0C 0A 0B 0D F401"));
    const auto heading = value(ISensorData::HEADING, &Heading_Data::heading);
    const auto airSpeed = value(ISensorData::AIR_SPEED, &AirSpeed_Data::airSpeed);
    const auto verticalSpeed = value(ISensorData::VERTICAL_SPEED, &VerticalSpeed_Data::verticalSpeed);
    struct Case {
        const char* what;
        std::string message;
        std::function<double(const SensorManager&)> read;
        double expected;
    };
    // Expected speeds are in knots, climbs in m/s, altitudes in metres. For the own ship 010 is 16
    // steps of 64 ft/min, or 1024 ft/min, which is 5.20192 m/s. The altitude 00C8 is 200 steps of
    // 5 ft, 1000 ft or 304.8 m. Talos sends m/s and radians: 50 m/s are 97.1922 kn, and a roll of
    // -0.1 is a bank of 5.7296° to the other side. Its longitude of -8° is counted from 0 to 360,
    // hence 352.
    const Case cases[] = {
        {"heading", fromHex(ffAHRS), heading, 90},
        {"direction of the nose", fromHex(ffAHRS), getNose, 90},
        {"bank", fromHex(ffAHRS), getBank, 5},
        {"pitch", fromHex(ffAHRS), getPitch, -2},
        {"air speed", fromHex(ffAHRS), airSpeed, 100},

        {"latitude", fromHex(ownShip), value(ISensorData::POSITION, &Position_Data::latitude), 48},
        {"longitude", fromHex(ownShip), value(ISensorData::POSITION, &Position_Data::longitude), 12},
        {"track", fromHex(ownShip), heading, 90},
        {"ground speed", fromHex(ownShip), value(ISensorData::GROUND_SPEED, &GroundSpeed_Data::groundSpeed),
         100},
        {"climb", fromHex(ownShip), verticalSpeed, 5.20192},
        {"pressure", fromHex(ownShip), value(ISensorData::INSIDE_PRESSURE, &Pressure_Data::pressure), 891.5},
        {"altitude", fromHex("0B 00C8 000A"), value(ISensorData::ALTITUDE, &Altitude_Data::altitude), 304.8},

        {"Stratux' heading", fromHex(stratuxAHRS), heading, 90},
        {"Stratux' bank", fromHex(stratuxAHRS), getBank, 5},
        {"Stratux' turn", fromHex(stratuxAHRS), value(ISensorData::TURN_RATE, &TurnRate_Data::turnRate), 1.5},
        {"Stratux' load", fromHex(stratuxAHRS), value(ISensorData::ACCELERATION, &Acceleration_Data::Y),
         -1.1 * 9.81},
        {"Stratux' climb", fromHex(stratuxAHRS), verticalSpeed, 2.54},

        {"Levil's temperature", fromHex("4C 45 02 00 32 6D 00 0000"),
         value(ISensorData::OUTSIDE_TEMPERATURE, &Temperature_Data::temperature), 15},

        {"Talos' air speed", talosAir, airSpeed, 97.1922},
        {"Talos' pressure", talosAir, value(ISensorData::OUTSIDE_PRESSURE, &Pressure_Data::pressure), 900},
        {"Talos' longitude", talosFix, value(ISensorData::POSITION, &Position_Data::longitude), 352},
        {"Talos' speed", talosFix, value(ISensorData::GPS, &GPS_Data::groundSpeed), 100},
        {"Talos' bank", talosMessage(0x47, 1, {-0.1F, 0.05F, 1}), getBank, 5.7296},
    };
    const int port = findFreePort();
    for (const Case& c : cases) {
        load("port = " + std::to_string(port));
        ASSERT_TRUE(sendTo(port, makeGDL90Frame(c.message))) << c.what;
        EXPECT_NEAR(c.read(sensors), c.expected, 0.05) << c.what;
    }
}

TEST_F(GDL90SensorTest, FindsTrafficSentInTwoPieces) {
    const std::string frame = fromHex(
        "7E 14 10 AB 45 49 1F EF 15 A8 89 78 0F 09 A9 07 B0 01 20 01 4E 38 32 35 56 20 20 20 00 93 CD 7E");
    const int port = findFreePort();
    load("port = " + std::to_string(port));
    // The heartbeat makes the sensor connected, which sendTo() waits for; the 11 bytes after it
    // are no whole message and couldn't do that.
    ASSERT_TRUE(sendTo(port, frameFromHex(heartbeat) + frame.substr(0, 11)));
    // Refers into the sensor's record, so it shows later updates without being fetched again.
    const auto& targets = sensors.getLastData<Traffic_Data>(ISensorData::TRAFFIC)->targets;
    EXPECT_TRUE(targets.empty());
    ASSERT_TRUE(sendTo(port, frame.substr(11)));
    // The sensor was connected before the second piece was sent, so only the target itself shows
    // that the piece has been read.
    ASSERT_TRUE(waitUntil([&] {
        sensors.Update();
        return !targets.empty();
    }));

    ASSERT_TRUE(targets.contains(0x00AB4549));
    const TrafficElement& target = targets.at(0x00AB4549);
    EXPECT_EQ(target.icaoAddress, 0xAB4549U);
    EXPECT_NEAR(target.latitude, 44.907067, 1e-6);
    // A88978 has its top bit set and is a western longitude, -122.994862°, which the record counts
    // as 360 less that much.
    EXPECT_NEAR(target.longitude, 237.005138, 1e-6);
    EXPECT_EQ(target.altitude, 5000);
    EXPECT_EQ(target.velocity, 123);
    EXPECT_EQ(target.climbRate, 64);
    EXPECT_EQ(target.track, 45);
    EXPECT_EQ(target.name, "N825V");
}

TEST_F(GDL90SensorTest, FollowsItsSettings) {
    // Two things are wrong here: the port is above 65535, and the flavor is in lower case, which
    // isn't recognised and leaves the generic device.
    load("port = 70000\nflavor = talos");
    EXPECT_EQ(sensors.getSensorInterface(1).getName(), "GDL90 compatible device");
    // Taking the errors out leaves the list empty for the checks that follow.
    EXPECT_EQ(std::exchange(host.errors, {}),
              std::vector<std::wstring>{L"There is no UDP port 70000. The highest one is 65535."});

    load("port = 4000\nflavor = Talos");
    EXPECT_EQ(sensors.getSensorInterface(1).getName(), "Talos Radezori Device");
    // With this flavor the sensor hears port 5001 although the settings say 4000.
    EXPECT_TRUE(isListeningTo(5001));

    EXPECT_TRUE(host.errors.empty());
    load("useSerial = 1\ndeviceNode = /nowhere\nbaudRate = 9600");
    EXPECT_EQ(host.errors, std::vector<std::wstring>{L"Error while opening the device node."});
    // A device node that can't be opened still leaves a sensor, which is merely disconnected.
    EXPECT_EQ(sensors.getSensorInterface(1).getSensorDetails(), " disconnected");

    IniFile ini;
    // Stands in for the dialog: it changes the port as a user would and checks the description of
    // the fields. Semicolons separate fields there, so those between the choices of one field are
    // escaped with a backslash.
    host.onEdit = [](IniFile& edited, const std::string& section, std::wstring_view description) {
        edited.set(section, "port", "5000");
        return description.starts_with(L"port,Port (UDP):,4000,INT;flavor,Flavor:,Generic\\;Talos\\;");
    };
    EXPECT_TRUE(sensors.getSensorFactories()[0]->setup(ini, "S1"));
    EXPECT_EQ(ini.get("S1", "port"), "5000");
}

TEST_F(GDL90SensorTest, KeepsItsTrimUntilThePilotChoosesAnother) {
    const std::string settings = "port = " + std::to_string(findFreePort());
    const auto getRoll = [this] {
        return std::any_cast<GDL90Trim>(sensors.getSensorInterface(1).getChoices()).roll;
    };
    load(settings);
    EXPECT_EQ(getRoll(), 0);
    sensors.getSensorInterface(1).setChoices(GDL90Trim{.roll = 2});
    load(settings);
    EXPECT_EQ(getRoll(), 2);
    sensors.unload();
    load(settings);
    EXPECT_EQ(getRoll(), 2);
    load(settings + "\nuseSerial = 0");
    // useSerial = 0 only spells out what holds without it, so this is still the same device and
    // keeps its trim.
    EXPECT_EQ(getRoll(), 2) << "its settings were written anew";
    load(settings + "\nflavor = Levil");
    // Another flavor is another device and starts without a trim.
    EXPECT_EQ(getRoll(), 0);
    sensors.getSensorInterface(1).setChoices(GDL90Trim{.roll = 2, .flavor = GDL90Flavor::Levil});
    load("useSerial = 1");
    EXPECT_EQ(getRoll(), 0);
    load(settings);
    // The trim of 2 now belonged to the Levil device, and two changes of settings later nothing of
    // it, nor of the first trim, comes back.
    EXPECT_EQ(getRoll(), 0);
}

/// A sensor at the ends of links that the test holds, and time that passes when the test says so.
class GDL90LinkTest : public GDL90SensorTest {
protected:
    GDL90LinkTest() { start(GDL90Flavor::Generic); }

    // Replaces the sensor, and with it the links: the sensor's side owns them, and the pointers in
    // `links` are only good until the next start() or until the sensor is destroyed.
    void start(GDL90Flavor flavor, std::unique_ptr<IPv4TCPSocket> listener = nullptr) {
        GDL90Links ends;
        for (TestLink*& link : links) {
            auto end = std::make_unique<TestLink>();
            link = end.get();
            ends.endpoints.push_back(std::move(end));
        }
        ends.listener = std::move(listener);
        sensor = std::make_unique<GDL90Sensor>(host, sensors, std::move(ends), flavor, clock);
    }

    // Bytes are read at the time `now`, so a test that has looked ahead with update() has to
    // advance `now` before it calls this, or time would run backwards.
    bool receive(const std::string& bytes, int link = 0) {
        links[link]->packets.push_back(bytes);
        return update();
    }

    /// The frame that comes so many seconds after `now`.
    bool update(double laterSecs = 0) {
        // `now` itself stays, so delays don't add up: update(2.5) and then update(2.6) are 0.1 s
        // apart.
        frameSecs = now + laterSecs;
        return sensor->Update();
    }

    const std::map<std::uint32_t, TrafficElement>& targets() {
        return dynamic_cast<Traffic_Data&>(*sensor->getData(ISensorData::TRAFFIC)).targets;
    }

    TestLink* links[2] = {};
    std::unique_ptr<GDL90Sensor> sensor;
    // Has to be declared before frameSecs, which starts with its value.
    double now = 1000;
    double frameSecs = now;
    // Reads frameSecs anew at each call, so setting that member is all it takes to move the
    // sensor's time.
    const SensorClock clock{[this] { return frameSecs; }};
};

TEST_F(GDL90LinkTest, LetsDataGrowOldInSilence) {
    receive(frameFromHex(ownShip) + frameFromHex(ffAHRS));
    const auto measured = sensor->getData(ISensorData::POSITION)->getTimeStamp();
    EXPECT_EQ(sensor->getWarning(ISensorData::ATTITUDE), ISensor::GOOD);
    // 1.2 s is too old for an attitude but not for a position, which lasts at least 2.5 s. Growing
    // old is no news: Update() returns false, and the time of measurement stays.
    EXPECT_FALSE(update(1.2));
    EXPECT_EQ(sensor->getWarning(ISensorData::ATTITUDE), ISensor::WRONG);
    EXPECT_EQ(sensor->getWarning(ISensorData::POSITION), ISensor::GOOD);
    EXPECT_FALSE(sensor->lastTimeUpdated(ISensorData::POSITION));
    EXPECT_EQ(sensor->getData(ISensorData::POSITION)->getTimeStamp(), measured);
}

TEST_F(GDL90LinkTest, TakesNoAltitudeFromAboveTheAtmosphere) {
    // 7530 is 30000 steps of 5 ft, 150000 ft.
    receive(frameFromHex(ownShip) + frameFromHex("0B 7530 000A"));
    EXPECT_EQ(sensor->getWarning(ISensorData::ALTITUDE), ISensor::WRONG);
}

TEST_F(GDL90SensorTest, SaysThatItsPortIsInUse) {
    const int other = socket(AF_INET, SOCK_DGRAM, 0);  // shares its port with nobody
    sockaddr_in address{};
    address.sin_family = AF_INET;
    socklen_t size = sizeof address;
    // Port 0 lets the system pick a free port, and getsockname() then tells which one it was.
    ASSERT_EQ(bind(other, reinterpret_cast<sockaddr*>(&address), size), 0);
    getsockname(other, reinterpret_cast<sockaddr*>(&address), &size);
    const int port = ntohs(address.sin_port);
    load("FactoryIndex = 0\nport = " + std::to_string(port));
    sensors.Update();
    EXPECT_EQ(host.getText(), L"UDP port " + std::to_wstring(port) + L" is in use by another program.");
    close(other);
}

TEST_F(GDL90SensorTest, SharesItsPortWithAnotherReceiver) {
    const int port = findFreePort();
    const std::string settings = "port = " + std::to_string(port);
    IniFile ini;
    ini.setFromString("SensorCount = 3\n[S1]\n" + settings + "\n[S2]\nflavor = Levil\n" + settings);
    sensors.loadSensorSettingsFromIni(ini);
    for (int senders = 0; senders < 10; ++senders) {
        // Every call sends from a new socket, so the rounds differ in their source. The one
        // datagram has to reach both sensors.
        send(port, frameFromHex(ownShip));
        const auto hasNews = [&](int sensor) {
            return sensors.getSensorInterface(sensor).lastTimeUpdated(ISensorData::POSITION);
        };
        // The comma updates before it looks. The check of sensor 2 below runs without another
        // update, so both must have their news in the same one.
        EXPECT_TRUE(waitUntil([&] { return sensors.Update(), hasNews(1); }));
        EXPECT_TRUE(hasNews(2));
    }
}

TEST_F(GDL90LinkTest, SaysWhetherItIsConnected) {
    EXPECT_FALSE(update());
    EXPECT_EQ(host.getText(), L"Connection lost.");
    EXPECT_EQ(host.messages.begin()->second.level, ISensorHost::RED);
    EXPECT_EQ(host.messages.begin()->second.timeOutMs, -1);

    EXPECT_TRUE(receive(frameFromHex(ownShip)));
    EXPECT_EQ(host.getText(), L"Connection established.");
    EXPECT_EQ(host.messages.begin()->second.level, ISensorHost::GREEN);
    EXPECT_EQ(host.messages.begin()->second.timeOutMs, 10000);
    EXPECT_EQ(sensor->getWarning(ISensorData::POSITION), ISensor::GOOD);
    EXPECT_TRUE(sensor->lastTimeUpdated(ISensorData::POSITION));

    // The last whole message may be 2.5 s old. Until then the position remains good, though it no
    // longer counts as updated.
    EXPECT_FALSE(update(2.5));
    EXPECT_EQ(host.getText(), L"Connection established.");
    EXPECT_EQ(sensor->getWarning(ISensorData::POSITION), ISensor::GOOD);
    EXPECT_FALSE(sensor->lastTimeUpdated(ISensorData::POSITION));

    update(2.6);
    EXPECT_EQ(host.getText(), L"Connection lost.");
    EXPECT_EQ(sensor->getWarning(ISensorData::POSITION), ISensor::WRONG);

    // The clock has already been at 2.6 s after the old `now`, and receive() uses `now`.
    now += 3;
    // After the first 11 bytes come 8 characters, "Stratux ", and then 16, "Stratux European". The
    // details show the 16 and nothing of what follows them.
    receive(
        makeGDL90Frame(fromHex("65 00 01 000000000000002A") + "Stratux Stratux European 10" + '\0' + "abc"));
    EXPECT_EQ(sensor->getSensorDetails(), "Stratux European connected");
    // A sensor takes its notice with it when it goes.
    sensor.reset();
    EXPECT_EQ(host.getText(), L"");
}

TEST_F(GDL90LinkTest, IsConnectedWhileWholeMessagesCome) {
    std::string damaged = frameFromHex(ownShip);
    // Flips one bit after the checksum was added, so the two no longer match.
    damaged[5] ^= 1;
    // A checksum of zeros is accepted with the aircraft, but not if everything is zero. Nine zeros
    // have the length of a heartbeat, seven bytes, and its checksum, and would otherwise keep a
    // dead line connected.
    const struct {
        const char* what;
        std::string bytes;
        bool isMessage;
    } cases[] = {
        {"a heartbeat", frameFromHex(heartbeat), true},
        {"an unknown message", frameFromHex("99 1234"), true},
        {"another protocol", "$GPRMC,120000,A,4800.00,N,01200.00,E,100.0,090.0,010126,,*2D\r\n", false},
        {"a wrong checksum", damaged, false},
        {"half a message", frameFromHex(ownShip).substr(0, 20), false},
        {"zeros", "~" + std::string(9, '\0') + "~", false},
        {"an aircraft without a checksum", "~" + fromHex(ownShip) + std::string(2, '\0') + "~", true},
    };
    for (const auto& c : cases) {
        for (const bool wasConnected : {false, true}) {
            // Ends any connection of the round before.
            now += 100;
            update();
            if (wasConnected) receive(frameFromHex(ownShip));
            for (int seconds = 0; seconds < 4; ++seconds) {
                ++now;
                // Any bytes make Update() return true, even if no message comes of them.
                EXPECT_TRUE(receive(c.bytes));
                // The rounds come 1, 2, 3 and 4 s after the good frame. The connection lasts a
                // little over 2.5 s, so without new messages it holds in the first two only.
                const bool isConnected = c.isMessage || (wasConnected && seconds < 2);
                EXPECT_EQ(host.getText(), isConnected ? L"Connection established." : L"Connection lost.")
                    << c.what << ' ' << seconds;
                EXPECT_EQ(sensor->getSensorDetails(), isConnected ? " connected" : " disconnected");
            }
        }
    }
}

TEST_F(GDL90LinkTest, ForgetsTrafficThatIsSilent) {
    // Gives the same address with the kind 5 instead of 0.
    const std::string other = "15" + std::string(otherShip).substr(5);
    receive(frameFromHex(otherShip) + frameFromHex("14 " + other));
    EXPECT_TRUE(sensor->lastTimeUpdated(ISensorData::TRAFFIC));
    EXPECT_EQ(targets().size(), 2U) << "they differ in the type of their address";

    now += 10;
    receive(frameFromHex(otherShip));
    // The second aircraft is now exactly 20 s old and stays; at 20.1 s it goes. The first was
    // heard 10 s later and lasts until update(20.1).
    EXPECT_FALSE(update(10));
    EXPECT_EQ(targets().size(), 2U);
    EXPECT_TRUE(update(10.1)) << "other displays are to hear of it";
    EXPECT_TRUE(sensor->lastTimeUpdated(ISensorData::TRAFFIC));
    ASSERT_EQ(targets().size(), 1U);
    EXPECT_EQ(targets().begin()->first, 0xAB4549U);
    EXPECT_FALSE(update(10.2));
    update(20.1);
    EXPECT_TRUE(targets().empty());
}

TEST_F(GDL90LinkTest, KnowsAnAircraftThatIsRelayed) {
    const std::string report = std::string(otherShip).substr(5);
    // The kinds 0, 1 and 2 with the same address are one aircraft, 3 and 4 one more each. The last
    // 2 finds the first aircraft again and adds none.
    const std::pair<const char*, std::size_t> cases[] = {{"0", 1}, {"1", 1}, {"2", 1},
                                                         {"3", 2}, {"4", 3}, {"2", 3}};
    for (const auto& [addressType, aircraft] : cases) {
        receive(frameFromHex(std::string("14 1") + addressType + report));
        EXPECT_EQ(targets().size(), aircraft) << addressType;
    }
}

TEST_F(GDL90LinkTest, ShowsAnAircraftWhereItWasHeardItself) {
    // The latitudes tell the sources apart: 210000 is about 46.4°, 1FF000 about 44.9°, and the
    // test below divides them at 45°. The relayed report has a blank name.
    const std::map<char, std::string> reports = {
        {'A', frameFromHex("14 00 AB4549 210000 088888 0F09 A9 07B001 20 01 4E38323556202020 00")},
        {'r', frameFromHex("14 02 AB4549 1FF000 088888 0F09 A9 07B001 20 01 2020202020202020 00")},
        {'-', frameFromHex("14 00 AB4549 000000 000000 0F09 0E 07B001 20 01 4E38323556202020 00")},
        {' ', ""}};
    struct Case {
        std::string received, shown;  // each second: by the aircraft, relayed, without position, nothing
    };
    // The aircraft's own position holds for 5 s against relayed reports and reports without a
    // position: in the second case the last A comes at second 1 and is shown up to second 6. A
    // relayed one holds for 15 s against reports without a position. Silence alone replaces
    // nothing, as the third case shows.
    for (const Case& it : {Case{"AArAAAArAr AA", "AAAAAAAAAAAAA"},
                           {"AArrrrrrrrA", "AAAAAAArrrA"},
                           {"A   r           r", "AAAAAAAAAAAAAAAAr"},
                           {"r    r  A", "rrrrrrrrA"},
                           {"-r-- -r--", "-rrrrrrrr"},
                           {"r-----------r---", "rrrrrrrrrrrrrrrr"},
                           {"r-----------------", "rrrrrrrrrrrrrrrr--"},
                           {"A-------", "AAAAAA--"}}) {
        // Long enough for the aircraft of the previous case to be forgotten.
        now += 100;
        update();
        std::string shown;
        for (const char report : it.received) {
            receive(reports.at(report));
            ++now;
            ASSERT_EQ(targets().size(), 1U) << it.received;
            const TrafficElement& target = targets().begin()->second;
            shown += !target.hasPosition() ? '-' : target.latitude >= 45 ? 'A' : 'r';
            // The name is there from the first report that carries it, and the blank ones that
            // follow must not erase it. `shown` already includes the current second.
            const bool isNamed = it.received.find_first_of("A-") < shown.size();
            EXPECT_EQ(target.name, isNamed ? "N825V" : "") << it.received;
        }
        EXPECT_EQ(shown, it.shown) << it.received;
    }
}

TEST_F(GDL90LinkTest, TakesTheOwnTransponderForNoTraffic) {
    const std::string heard = frameFromHex("14" + std::string(ownShip).substr(2));
    receive(heard);
    EXPECT_EQ(targets().size(), 1U) << "nobody knows yet";
    const auto& traffic = dynamic_cast<Traffic_Data&>(*sensor->getData(ISensorData::TRAFFIC));
    // Address zero, an address of kind 1 and F00000 don't identify the own aircraft, so the
    // traffic heard before stays listed.
    for (const char* madeUp : {"0A 00 000000", "0A 01 123457", "0A 00 F00000"}) {
        receive(frameFromHex(madeUp + std::string(ownShip).substr(12)));
        EXPECT_FALSE(traffic.own) << madeUp;
    }
    // The real address arrives after the traffic did, so the target already listed has to be
    // removed as well.
    receive(frameFromHex(ownShip));
    EXPECT_TRUE(targets().empty());
    ASSERT_TRUE(traffic.own);
    EXPECT_EQ(traffic.own->icaoAddress, 0x123456U);
    EXPECT_EQ(traffic.own->name, "DEA");
    EXPECT_TRUE(sensor->lastTimeUpdated(ISensorData::TRAFFIC));
    receive(heard);
    EXPECT_TRUE(targets().empty());
    now += 10;
    receive(heard);
    EXPECT_TRUE(targets().empty()) << "the position is lost, not the aircraft";
    // The address is the same and only its kind differs, so this is still the own aircraft.
    receive(frameFromHex("14 02" + std::string(ownShip).substr(5)));
    EXPECT_TRUE(targets().empty()) << "relayed by a ground station";
    receive(frameFromHex(otherShip));
    EXPECT_EQ(targets().size(), 1U);
}

TEST_F(GDL90LinkTest, KnowsTrafficWithoutPosition) {
    // FFF as altitude, FFF as speed and 800 as climb mean that the value is unknown, so none of
    // them may be turned into a number.
    receive(frameFromHex("14 00 000001 000000 000000 FFF0 0E FFF800 00 00 2020202020202020 00"));
    ASSERT_EQ(targets().size(), 1U);
    const TrafficElement& target = targets().at(1);
    EXPECT_FALSE(target.hasPosition());
    EXPECT_EQ(target.altitude, TrafficElement::invalidInt);
    EXPECT_EQ(target.velocity, TrafficElement::invalidInt);
    EXPECT_EQ(target.climbRate, TrafficElement::invalidInt);
    EXPECT_EQ(target.capabilityIndex, 9);
}

TEST_F(GDL90LinkTest, KnowsNoTrackWhereNeitherItsKindNorAValueComes) {
    // A track of 00 is either north or nothing. The digit 9 gives the kind of track and makes it
    // north; 8 gives none, and then only a value other than zero counts.
    const std::tuple<char, const char*, bool> cases[] = {
        {'8', "00", false}, {'9', "00", true}, {'8', "20", true}};
    for (const auto& [kind, track, isKnown] : cases) {
        receive(frameFromHex(std::string("14 00 AB4549 1FEF15 A88978 0F0") + kind + " A9 07B001 " + track +
                             " 01 4E38323556202020 00"));
        EXPECT_EQ(targets().at(0xAB4549).hasTrack(), isKnown) << kind << track;
    }
}

TEST_F(GDL90LinkTest, PutsFramesOfEachLinkTogether) {
    const std::string first = frameFromHex(otherShip), second = frameFromHex(ownShip);
    // Both links are in the middle of a frame at the same time. If they shared one parser, the
    // pieces would mix and neither frame would come out.
    links[0]->packets.push_back(first.substr(0, 9));
    links[1]->packets.push_back(second.substr(0, 20));
    update();
    links[0]->packets.push_back(first.substr(9));
    links[1]->packets.push_back(second.substr(20));
    update();
    EXPECT_EQ(targets().size(), 1U);
    EXPECT_TRUE(sensor->lastTimeUpdated(ISensorData::POSITION));
}

TEST_F(GDL90LinkTest, HandsOnWhatGroundStationsSend) {
    auto& uplinks = dynamic_cast<UATUplink_Data&>(*sensor->getData(ISensorData::UAT_UPLINK));
    const auto frame = [](char payload) {
        return makeGDL90Frame(fromHex("07 010203") + std::string(432, payload));
    };
    receive(frame('a') + frame('b'));
    // Both packages come in one update and are kept in order. They last for that update only: the
    // next one empties the list, so a reader has to look after each.
    ASSERT_EQ(uplinks.packages.size(), 2U);
    EXPECT_EQ(uplinks.packages[0], UATUplinkPackage(432, 'a'));
    EXPECT_EQ(uplinks.packages[1], UATUplinkPackage(432, 'b'));
    EXPECT_TRUE(sensor->lastTimeUpdated(ISensorData::UAT_UPLINK));
    update();
    EXPECT_TRUE(uplinks.packages.empty());
}

TEST_F(GDL90LinkTest, TakesTheLatestConnection) {
    auto owned = std::make_unique<IPv4TCPSocket>();
    // The system picks the port. It has to be read before the socket is moved into the sensor.
    ASSERT_TRUE(owned->bind(0, false) && owned->listen(10));
    const IPv4Address address("127.0.0.1", getPort(*owned));
    start(GDL90Flavor::Talos, std::move(owned));

    const std::string frame = frameFromHex(otherShip);
    IPv4TCPSocket first, second;
    ASSERT_TRUE(first.connect(address, 1000) && first.send(frame.data(), 10));
    // Shows that the ten bytes of the first connection were read, so the second one really arrives
    // while the first is in use and in the middle of a frame.
    ASSERT_TRUE(waitUntil([&] { return update(); }));
    ASSERT_TRUE(second.connect(address, 1000) &&
                second.send(frame.data(), static_cast<unsigned>(frame.size())));
    ASSERT_TRUE(waitUntil([&] {
        update();
        return !targets().empty();
    }));
}

/// A link whose news never ends.
class FloodedLink : public ICommunicationEndpoint {
public:
    explicit FloodedLink(std::string packet) : packet_(std::move(packet)) {}

    int recv(char* buffer, unsigned size) override {
        ++reads;
        // Cut to the buffer like a real read. It never returns 0, so the sensor has to stop by
        // itself.
        const auto length = std::min<std::size_t>(packet_.size(), size);
        std::copy_n(packet_.begin(), length, buffer);
        bytes += length;
        return static_cast<int>(length);
    }
    bool send(const char*, unsigned) override { return false; }

    int reads = 0;
    std::size_t bytes = 0;

private:
    std::string packet_;
};

TEST_F(GDL90LinkTest, LeavesAFloodForLaterFrames) {
    for (const std::size_t size : {1, 100, 1400, 100000}) {
        auto owned = std::make_unique<FloodedLink>(std::string(size, 'a'));
        // Taken before the link is moved away; it stays valid because `flooded` owns the link
        // until the end of the round.
        const FloodedLink& link = *owned;
        GDL90Links ends;
        ends.endpoints.push_back(std::move(owned));
        GDL90Sensor flooded(host, sensors, std::move(ends), GDL90Flavor::Generic);
        EXPECT_TRUE(flooded.Update());
        // Small packets meet the limit on reads: 512 of 100 bytes are only 51200 bytes. Large ones
        // meet the limit on bytes: at 1400 each, no more than 234 reads fit into 327680.
        EXPECT_LE(link.reads, 512);
        EXPECT_LE(link.bytes, 256U * 1024 + 65536);
    }
}

TEST_F(GDL90LinkTest, DoesNotBelieveInAThousandAircraft) {
    for (int address = 0; address < 5000; ++address) {
        char message[100];
        // Six digits keep each address three bytes long, so 4999 becomes 001387.
        std::snprintf(message, sizeof message, "14 10 %06X %s", address,
                      std::string(otherShip).substr(13).c_str());
        receive(frameFromHex(message));
    }
    EXPECT_EQ(targets().size(), 1000U);
    // When the list is full, newcomers are turned away and the earliest aircraft stays. Room comes
    // only as old ones are forgotten.
    EXPECT_TRUE(targets().contains(0));
    now += 20.1;
    update();
    receive(frameFromHex(otherShip));
    EXPECT_EQ(targets().size(), 1U);
}

TEST_F(GDL90LinkTest, SurvivesEveryDamage) {
    const std::string frames[] = {
        frameFromHex(ownShip),
        frameFromHex(otherShip),
        frameFromHex(ffAHRS),
        frameFromHex(stratuxAHRS),
        frameFromHex("4C 45 02 00 32 6D 00 0000"),
        frameFromHex("4C 45 07 01 03 0C 0102 05 00"),
        makeGDL90Frame(fromHex("07 010203") + std::string(432, 'a')),
        makeGDL90Frame(talosMessage(0x3D, 1, {900, 915, 50})),
        makeGDL90Frame(talosMessage(0x42, 1, {47, -8, 600, 50, 123})),
        makeGDL90Frame(talosMessage(0x47, 1, {-0.1F, 0.05F, 1})),
    };
    // A fixed seed gives the same damage in every run. Another call of random() anywhere in the
    // loop changes all that follows it.
    std::mt19937 random(7);
    testing::internal::CaptureStdout();
    testing::internal::CaptureStderr();
    for (int round = 0; round < 4000; ++round) {
        for (const std::string& frame : frames) {
            // Half of the damaged frames then get a checksum of zeros, so that their contents get
            // past the checksum and reach the code that reads them.
            std::string bytes = corrupt(frame, random);
            // Without a checksum even nonsense is a message.
            if (random() % 2 == 0 && bytes.size() > 3)
                bytes.replace(bytes.size() - 3, 3, std::string(2, '\0') + "\x7E");
            now += 0.1;
            receive(bytes, static_cast<int>(random() % 2));
        }
    }
    testing::internal::GetCapturedStdout();
    testing::internal::GetCapturedStderr();
    now += 10;
    // The damage may have left a frame open. The first flag ends it, unless the last byte was an
    // escape and swallows the flag; then the second one does. Either way the good frame starts
    // afresh.
    receive("\x7E\x7E" + frameFromHex(ownShip));
    const auto& position = dynamic_cast<Position_Data&>(*sensor->getData(ISensorData::POSITION));
    EXPECT_NEAR(position.latitude, 48, 1e-4);
    EXPECT_TRUE(
        std::isfinite(dynamic_cast<TurnRate_Data&>(*sensor->getData(ISensorData::TURN_RATE)).turnRate));
    EXPECT_TRUE(std::isfinite(
        dynamic_cast<VerticalSpeed_Data&>(*sensor->getData(ISensorData::VERTICAL_SPEED)).verticalSpeed));
}

TEST_F(GDL90SensorTest, IsTrimmedWhileItIsConnected) {
    const int port = findFreePort();
    load("port = " + std::to_string(port));
    EXPECT_TRUE(sensors.getSensorInterface(1).OnCalibrate());
    // Without a connection there is no attitude to trim by, and the request is refused, though
    // OnCalibrate() returns true in both cases. A heartbeat is enough to have it accepted.
    EXPECT_EQ(host.refusedTrims, 1);
    ASSERT_TRUE(sendTo(port, frameFromHex(heartbeat)));
    EXPECT_TRUE(sensors.getSensorInterface(1).OnCalibrate());
    EXPECT_EQ(host.trims, 1);
}

}  // namespace
