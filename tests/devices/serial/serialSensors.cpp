/*
 * Checks the sensors that read a serial line, with a pseudo terminal in place of the device. feed
 * writes sentences into the line and polls Update until the sensor has taken something, since
 * bytes may arrive later than they are sent. Silence is made by moving nowMs on. judgeFix is
 * tested on its own, with a parsed fix and no line.
 */
#include "devices/SensorBench.h"
#include "devices/serial/ComGPSReceiverFactory.h"
#include "devices/serial/LevilSensorFactory.h"
#include "foundation/text/IniFile.h"
#include "gui/settings/IniEntry.h"
#include "net/PseudoTerminal.h"
#include "sensors/nmea/fixSentences.h"
#include "sensors/records/Acceleration_Data.h"
#include "sensors/records/Heading_Data.h"
#include "sensors/records/TurnRate_Data.h"

using enum ISensorData::Type;

class SerialSensors : public SensorBench {
protected:
    void feed(ISensor& sensor, const std::string& bytes) {
        line.send(bytes);
        ASSERT_TRUE(waitUntil([&sensor] { return sensor.Update(); }));
    }

    PseudoTerminal line;
    // line has to be declared before this, as its path goes in here when the fixture is made.
    const SerialSettings settings{.device = line.path, .bufferSize = 4096};
};

TEST_F(SerialSensors, AReceiverTurnsAcrossNorthAndFallsSilent) {
    ComGPSReceiver receiver(sensors, settings, 1, 25, clock);
    EXPECT_EQ(receiver.getWarning(POSITION), ISensor::WRONG);
    // The track of a second counts with the first sentence of the next.
    for (const int second : {0, 1, 2}) feed(receiver, makeFixSentences(second, 300, 100, second ? 1 : 359));
    // From 359 to 1 is a turn of 2 degrees across north in one second, not of -358. Had the track
    // of the last second counted already, the rate would be 1 - 1 = 0.
    EXPECT_NEAR(get<TurnRate_Data>(receiver, TURN_RATE).turnRate, 2, 1e-9);
    // This is 12:00:02 in milliseconds of the day: (12 * 3600 + 2) * 1000.
    EXPECT_EQ(get<Heading_Data>(receiver, HEADING).timeStamp, 43202000U);
    nowMs += 1099;
    EXPECT_EQ(receiver.getWarning(POSITION), ISensor::GOOD);
    nowMs += 1;
    EXPECT_EQ(receiver.getWarning(POSITION), ISensor::WRONG);
}

TEST(JudgeFix, AsksOfEachTypeWhatItNeeds) {
    NMEA_Parser parser(NMEA_Parser::ANY_TALKER, 1000);
    for (const char c : makeFixSentences(0, 300, 100, 90)) parser.doStep(c);
    // The levels of fix, heading, altitude, position, ground speed and attitude
    const std::pair<void (*)(GPS_Data&), std::string> cases[] = {
        {[](GPS_Data&) {}, "000002"},
        {[](GPS_Data& fix) { fix.satellites = 4; }, "111002"},
        {[](GPS_Data& fix) { fix.satellites = 3; }, "112112"},
        {[](GPS_Data& fix) { fix.fixType = 2; }, "102112"},
        {[](GPS_Data& fix) { fix.groundSpeed = 9; }, "111002"},
        {[](GPS_Data& fix) { fix.trackAvailable = false; }, "221002"},
        {[](GPS_Data& fix) { fix.altitudeAvailable = false; }, "112002"},
        {[](GPS_Data& fix) { fix.dopAvailable = false; }, "101112"},
        {[](GPS_Data& fix) { fix.speedAvailable = false; }, "000022"},
        {[](GPS_Data& fix) { fix.status = 0; }, "222222"},
    };
    for (const auto& [change, expected] : cases) {
        // Each case alters a fresh copy, so changes do not add up. With 3 satellites, "112112"
        // reads: fix and heading 1, altitude 2, position and ground speed 1, attitude 2. Attitude
        // is 2 in each row, even for the unchanged fix.
        GPS_Data fix = parser.getGPSData();
        change(fix);
        std::string levels;
        for (const auto type : {GPS, HEADING, ALTITUDE, POSITION, GROUND_SPEED, ATTITUDE})
            levels += std::to_string(judgeFix(fix, type));
        EXPECT_EQ(levels, expected);
    }
}

TEST_F(SerialSensors, ALevilBoxCountsOnlyWithWholeSentencesOfStatusZero) {
    LevilSensor box(sensors, settings, clock);
    // A sentence that counts has 8 fields. Among these are some with 7 or 9, with a status of 1,
    // of another name and of too great a length.
    const std::string ignored[] = {
        "$RPYL,0,0,9,0,0,1000,0\n",       "$RPYL,0,0,9,0,0,1000,0,0,0\n",
        "$RPYL,0,0,9,0,0,1000,1,0\n",     "$APENV,0,0,9,0,0,1000,0,0\n",
        "$X\n$RPYL,0,0,9,0,0,1000,0,0\n", "$RPYL,0,0,9,0,0,1000,0," + std::string(2000, '0') + "\n"};
    for (const std::string& sentence : ignored) {
        // The good sentence first sets the heading to 1234 tenths, so a bad one that was taken
        // would show as 0.9. Its empty status counts as 0.
        feed(box, "$RPYL,0,0,1234,900,0,1000,,\n" + sentence);
        EXPECT_EQ(get<Heading_Data>(box, HEADING).heading, 123.4) << sentence;
    }
    EXPECT_NEAR(get<Acceleration_Data>(box, ACCELERATION).X, 9.81, 1e-6);

    // A sentence may come in pieces. The first yields nothing, and with the rest 45 and 0 join to
    // 450 tenths.
    line.send("$RPYL,0,0,45");
    EXPECT_FALSE(box.Update());
    feed(box, "0,0,0,1000,0,0*7F\r\n");
    EXPECT_EQ(get<Heading_Data>(box, HEADING).heading, 45);
    EXPECT_EQ(box.getWarning(HEADING), ISensor::MAYBE_WRONG);
    nowMs += 1100;
    EXPECT_EQ(box.getSensorDetails(), "Error: Device not connected.");
}

TEST_F(SerialSensors, AreMadeFromTheirSettings) {
    // Stands for a user who accepts the default of each entry.
    host.onEdit = [](IniFile& ini, const std::string& section, std::wstring_view description) {
        for (const IniEntry& entry : IniEntry::parse(description))
            ini.set(section, entry.key, entry.byDefault);
        return true;
    };
    IniFile ini;
    LevilSensorFactory boxes(host, sensors);
    ASSERT_TRUE(boxes.setup(ini, "S1"));
    boxes.loadSetupFromIni(ini, "S1");
    EXPECT_EQ(ini.get("S1", "device"), "/dev/ttyACM0");

    ComGPSReceiverFactory receivers(host, sensors);
    ini.set("S1", "device", line.path);
    receivers.loadSetupFromIni(ini, "S1");
    const auto receiver = receivers.Create();
    EXPECT_EQ(receiver->getName(), "ComGPSReceiver at: " + line.path);
    feed(*receiver, makeFixSentences(0, 300, 100, 90));

    // Create still returns a sensor for a missing device and a negative size, and the warning
    // tells that it does not work.
    ini.setFromString("[S1]\ndevice = /dev/missing\nbufferSize = -1\n");
    boxes.loadSetupFromIni(ini, "S1");
    EXPECT_EQ(boxes.Create()->getWarning(ATTITUDE), ISensor::WRONG);
}
