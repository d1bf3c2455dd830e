// From the bytes of each source to the needles. All fly the same: at 100 kt and 1000 ft, climbing at 500
// ft/min with the nose 5° up, in a right turn of 3° a second with 15° of bank.

#include "devices/NoSetupGUISensorFactory.h"
#include "devices/SensorBench.h"
#include "devices/flybox/FlyBoxPeer.h"
#include "devices/flybox/FlyBoxSensor.h"
#include "devices/forwarding/UDPForwarder.h"
#include "devices/forwarding/UDPSensor.h"
#include "devices/logs/LogFileForwarder.h"
#include "devices/logs/LogFileSensor.h"
#include "devices/serial/ComGPSReceiver.h"
#include "devices/serial/LevilSensor.h"
#include "devices/simulators/FlightGearSensor.h"
#include "devices/simulators/XPlaneSensor.h"
#include "devices/simulators/datagrams.h"
#include "foundation/text/IniFile.h"
#include "net/PseudoTerminal.h"
#include "panels/instruments/Altimeter.h"
#include "panels/instruments/AttitudeIndicator.h"
#include "panels/instruments/Compass.h"
#include "panels/instruments/SpeedIndicator.h"
#include "sensors/nmea/fixSentences.h"
#include "sensors/records/TurnRate_Data.h"
#include "sensors/records/VerticalSpeed_Data.h"
#include "support/TemporaryFolder.h"

using enum ISensorData::Type;

namespace {

constexpr int flightSecs = 10;
constexpr double climbRate = 2.54;  // m/s

// At a second of the flight
double getHeading(int second) { return 90 + 3 * (second - flightSecs); }
// In metres. The flight ends at 304.8 m, or 1000 ft, with a heading of 90°; at second 0 it is at
// 279.4 m and 60°. The climb of 2.54 m/s is 500 ft/min.
double getAltitude(int second) { return 304.8 + climbRate * (second - flightSecs); }

std::string makeXPlaneFlight(int second) {
    // The units differ from row to row: the turn is in radians a second and the altitude in feet,
    // hence the division by 0.3048, while the climb stays in m/s.
    return makeXPlaneDatagram({{3, {100, 0, 0, 100}},
                               {16, {0, 0, float(3 / degreesPerRadian)}},
                               {17, {5, 15, float(getHeading(second))}},
                               {20, {48, 11, float(getAltitude(second) / 0.3048)}},
                               {21, {0, 0, 0, 0, float(climbRate)}}});
}

struct OneSensorFactory : NoSetupGUISensorFactory {
    // The base class is initialized before the member, so the supported types are read before the
    // pointer is moved away. Create() can give the sensor away once; after that it returns null.
    explicit OneSensorFactory(std::unique_ptr<ISensor> made)
        : NoSetupGUISensorFactory(made->getSupportedDataTypes(), ""), sensor(std::move(made)) {}
    std::unique_ptr<ISensor> Create() override { return std::move(sensor); }

    std::unique_ptr<ISensor> sensor;
};

class EachSource : public SensorBench {
protected:
    ~EachSource() override { sensors.unload(); }

    /// Makes a sensor the source of all that it delivers.
    template <class Sensor, class... Arguments>
    void use(Arguments&&... arguments) {
        // The clock is added as the last argument of each sensor, so that nowMs steers its
        // time-outs. With a SensorCount of 2 the new sensor is number 1, which
        // setAllPossibleDefaults makes the source of its types. The closing frame() gives it a
        // first update before anything is sent.
        sensors.addSensorFactory(std::make_unique<OneSensorFactory>(
            std::make_unique<Sensor>(std::forward<Arguments>(arguments)..., clock)));
        IniFile ini;
        ini.set("", "SensorCount", "2");
        sensors.setAllPossibleDefaults(ini, 1);
        sensors.loadSensorSettingsFromIni(ini);
        frame();
    }

    void frame() { sensors.Update(clock.getSecs()); }

    /// `report` has the source send the flight at a second.
    void fly(const std::function<void(int second)>& report) {
        // Sends eleven reports, one for each second from 0 to 10. Frames are repeated until the
        // heading is new, but the clock stands still meanwhile, so slow delivery doesn't distort
        // rates. A failed ASSERT leaves only this function; the caller goes on.
        const ISensor& sensor = sensors.getSensorInterface(1);
        for (int second = 0; second <= flightSecs; ++second) {
            nowMs += 1000;
            report(second);
            ASSERT_TRUE(waitUntil([&] { return frame(), sensor.lastTimeUpdated(HEADING); })) << second;
        }
    }

    void expectTheFlight() {
        // Holds for the last second of the flight. Attitude and altitude are checked only for
        // sensors that support them. The hand for thousands goes round once in 10000 ft, so 1000
        // ft puts it at 36°.
        const ISensor& sensor = sensors.getSensorInterface(1);
        EXPECT_NE(Compass::getHeading(sensors).trust, Trust::None);
        EXPECT_NEAR(Compass::getHeading(sensors).degrees, 90, 0.1);
        EXPECT_NEAR(sensors.getDefaultData<TurnRate_Data>(TURN_RATE)->turnRate, 3, 0.1);
        if (sensor.isDataTypeSupported(ATTITUDE)) {
            EXPECT_NEAR(AttitudeIndicator::getAttitude(sensors).roll, 15, 0.2);
            EXPECT_NEAR(AttitudeIndicator::getAttitude(sensors).pitch, 5, 0.2);
        }
        if (sensor.isDataTypeSupported(ALTITUDE)) {
            EXPECT_NEAR(Altimeter::getHands(sensors, unitConverter).thousands, 36, 0.1);
            EXPECT_NEAR(sensors.getDefaultData<VerticalSpeed_Data>(VERTICAL_SPEED)->verticalSpeed, climbRate,
                        0.01);
            EXPECT_NEAR(SpeedIndicator::getSpeed(sensors).knots, 100, 0.1);
        }
    }

    void expectNothingAfterSilence() {
        nowMs += 5100;
        frame();
        EXPECT_EQ(Compass::getHeading(sensors).trust, Trust::None);
        EXPECT_EQ(AttitudeIndicator::getAttitude(sensors).trust, Trust::None);
        EXPECT_EQ(Altimeter::getHands(sensors, unitConverter).trust, Trust::None);
    }

    void expectFlightSilenceAndReturn(const std::function<void(int second)>& report) {
        // The second flight jumps back from 90° to 60°. A source that returns must be shown again,
        // and the jump must not be left in the turn rate.
        fly(report);
        expectTheFlight();
        expectNothingAfterSilence();
        fly(report);
        expectTheFlight();
    }

    DataSources getAll(ISensor& source) {
        DataSources all;
        for (const ISensorData::Type type : source.getSupportedDataTypes()) all[type] = &source;
        return all;
    }
};

}  // namespace

TEST_F(EachSource, XPlane) {
    use<XPlaneSensor>(host, sensors, port);
    expectFlightSilenceAndReturn([this](int second) { send(makeXPlaneFlight(second)); });
}

TEST_F(EachSource, FlightGear) {
    use<FlightGearSensor>(host, sensors, port);
    expectFlightSilenceAndReturn([this](int second) {
        send(makeFlightGearDatagram({.pitch = 5 / degreesPerRadian,
                                     .heading = getHeading(second) / degreesPerRadian,
                                     .roll = 15 / degreesPerRadian,
                                     .groundSpeed = 100,
                                     .altitude = getAltitude(second),
                                     .verticalSpeed = climbRate,
                                     .airSpeed = 100}));
    });
}

TEST_F(EachSource, FlyBox) {
    FlyBoxPeer box;
    use<FlyBoxSensor>(host, box, sensors, box.getAddresses());
    ASSERT_TRUE(box.accept());
    ASSERT_TRUE(
        waitUntil([&] { return frame(), sensors.getSensorInterface(1).getSensorDetails() == "Connected"; }));
    fly([&](int second) {
        // The track of the fix is a second old: at second 10 it says 87°, yet 90° is expected. The
        // third FBX field has gone up by 3 in that time. The fix gives the altitude as 0, so the
        // 1000 ft must come from the FBX sentence.
        box.send(makeFixSentences(second, 0, 100, getHeading(second - 1)) +
                 frameSentence("FBX,-15,-5," + std::to_string(3 * second) + ",0,1000,500,1020,100,0"));
    });
    expectTheFlight();
    expectNothingAfterSilence();
    // The sensor was given the box, a local variable that is gone before the destructor of the
    // fixture runs.
    sensors.unload();
}

TEST_F(EachSource, AnotherInstance) {
    XPlaneSensor first(host, sensors, port, clock);
    const int secondPort = findFreePort();
    use<UDPSensor>(host, sensors, UDPSensor::Settings{.bindPort = secondPort});
    // The way is from the datagram to first, then through the forwarder to the UDPSensor on a
    // second port, as first uses the other one. Rounds of 40 ms are long enough for each to send
    // again.
    UDPForwarder forwarder(host, {false, "127.0.0.1", secondPort}, getAll(first), clock);
    forwarder.forward(first);
    expectFlightSilenceAndReturn([&](int second) {
        // After a pause the first records may pass for ones that were overtaken.
        for (int i = 0; i < 5; ++i, nowMs += 40) {
            deliver(first, makeXPlaneFlight(second));
            forwarder.forward(first);
        }
    });
}

TEST_F(EachSource, ARecording) {
    const TemporaryFolder folder;
    {
        // The block ends the recorder, and with it the writing, before the file is opened for
        // playback.
        XPlaneSensor simulator(host, sensors, port, clock);
        LogFileForwarder recorder(host, folder.path("flight.dat"), getAll(simulator), clock);
        for (int second = 0; second <= flightSecs; ++second, nowMs += 1000) {
            deliver(simulator, makeXPlaneFlight(second));
            recorder.forward(simulator);
        }
    }
    // A loop would start the recording again, and there would be no silence to test.
    sensors.setPlaybackLoop(false);
    use<LogFileSensor>(host, sensors, folder.path("flight.dat"), ISensor::GOOD);
    nowMs += flightSecs * 1000;
    frame();
    expectTheFlight();
    expectNothingAfterSilence();
}

TEST_F(EachSource, ASerialReceiver) {
    PseudoTerminal line;
    use<ComGPSReceiver>(sensors, SerialSettings{.device = line.path}, 1, 25);
    expectFlightSilenceAndReturn([&](int second) {
        line.send(makeFixSentences(second, getAltitude(second), 100, getHeading(second)));
    });
}

TEST_F(EachSource, ASerialLevilBox) {
    PseudoTerminal line;
    use<LevilSensor>(sensors, SerialSettings{.device = line.path});
    expectFlightSilenceAndReturn([&](int second) {
        // Angles and turn rate are in tenths: 150 is 15° of bank, 50 is 5° of pitch, 900 the
        // heading at second 10, and 30 a turn of 3° a second.
        line.send("$RPYL,150,50," + std::to_string(10 * getHeading(second)) + ",0,30,1035,0,0\r\n");
    });
}
