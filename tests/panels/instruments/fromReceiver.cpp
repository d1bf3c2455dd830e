// From the bytes of a receiver to the needles.

#include <gtest/gtest.h>

#include "devices/gdl90/GDL90SensorFactory.h"
#include "devices/gdl90/receiver.h"
#include "net/LocalServer.h"
#include "net/sockets/IPv4UDPSocket.h"
#include "net/sockets/udp.h"
#include "panels/instruments/Altimeter.h"
#include "panels/instruments/AttitudeIndicator.h"
#include "panels/instruments/Compass.h"
#include "panels/instruments/Flight.h"
#include "panels/instruments/SpeedIndicator.h"
#include "panels/instruments/VerticalSpeedIndicator.h"
#include "support/ports.h"

// Sends one datagram over the local network and follows it through the sensor manager to five
// instruments, then waits until silence has made the values worthless.
TEST(Receiver, MovesTheNeedlesWhileItSends) {
    RecordingHost host;
    const units::UnitConverter unitConverter(true);
    SensorManager sensors(host, unitConverter);
    // The factories have to be known before the settings are loaded, because the sensors are made
    // from them.
    addSensorDataFactories(sensors);
    sensors.addSensorFactory(std::make_unique<GDL90SensorFactory>(host, sensors));
    // The settings and the sender must use the same port.
    const int port = findFreePort();
    IniFile ini;
    ini.setFromString("SensorCount = 2\nD1 = 1\nD2 = 1\nD5 = 1\nD6 = 1\nD7 = 1\nD9 = 1\n[S1]\nport = " +
                      std::to_string(port) + "\n");
    sensors.loadSensorSettingsFromIni(ini);

    // 1024 ft/min up on a track of 90°; bank 5°, pitch -2° and 100 kn; 1000 ft above the ellipsoid, which
    // there is 153 ft below the sea's level
    const std::string bytes =
        frameFromHex("0A 00 123456 222222 088888 0B49 A9 064010 40 01 4445412020202020 00") +
        frameFromHex("65 01 0032 FFEC 8384 0064 006E") + frameFromHex("0B 00C8 000A");
    const OwnedSocket sender = CreateIpv4UDPSocket(false);
    SetUDPSocketTarget(sender.get(), "127.0.0.1", port);
    // Updates before it reads, so that each try of waitUntil takes in what has arrived since.
    const auto getAttitude = [&] {
        sensors.Update();
        return AttitudeIndicator::getAttitude(sensors);
    };
    EXPECT_EQ(getAttitude().trust, Trust::None);
    // All three frames travel in one datagram, so none of them can arrive without the others.
    ASSERT_EQ(hlp_send(sender.get(), bytes.data(), int(bytes.size())), std::ssize(bytes));
    ASSERT_TRUE(waitUntil([&] { return getAttitude().trust == Trust::Good; }));

    EXPECT_NEAR(getAttitude().roll, 5, 0.1);
    EXPECT_NEAR(getAttitude().pitch, -2, 0.1);
    EXPECT_NEAR(Compass::getHeading(sensors).degrees, 90, 0.1);
    // 1000 - 153 = 847 ft above the sea. The hand makes one turn in 10000 ft, which gives 30.5
    // degrees.
    EXPECT_NEAR(Altimeter::getHands(sensors, unitConverter).thousands, 30.5, 0.3);
    // 1024 ft/min up is 67.9 degrees above level, which is at 270.
    EXPECT_NEAR(VerticalSpeedIndicator::getNeedle(sensors).angle, 270 + 67.9, 0.1);
    EXPECT_NEAR(SpeedIndicator::getSpeed(sensors).knots, 100, 0.1);

    // Nothing more is sent from here on, so the trust has to run out by itself.
    ASSERT_TRUE(waitUntil([&] { return getAttitude().trust == Trust::None; })) << "it is silent";
    EXPECT_TRUE(waitUntil([&] {
        // getHands only reads, so the update has to be made here.
        sensors.Update();
        return Altimeter::getHands(sensors, unitConverter).trust == Trust::None;
    }));
}
