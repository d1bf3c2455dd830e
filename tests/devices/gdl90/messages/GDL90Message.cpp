/*
 * Feeds raw bytes to `readGDL90Message` and checks the type and the fields that come out. The
 * helpers `read` and `readHex` turn bytes or hex digits into the expected message type, and the
 * tests then compare units, signs, byte order and the marks for missing values. Later tests hand
 * in cut, unknown and implausible messages, which become an unknown message, lose single fields or
 * are marked as not valid.
 */
#include "devices/gdl90/messages/GDL90Message.h"

#include <gtest/gtest.h>

#include "devices/gdl90/receiver.h"

namespace {

// Takes the expected type out of the variant. If another one came, the test fails with its index
// but goes on with an empty message, so the caller's checks never meet a null pointer.
template <class Message>
Message read(const std::string& bytes) {
    const GDL90Message message =
        readGDL90Message({reinterpret_cast<const std::uint8_t*>(bytes.data()), bytes.size()});
    EXPECT_TRUE(std::holds_alternative<Message>(message)) << message.index();
    const Message* const result = std::get_if<Message>(&message);
    return result ? *result : Message();
}

template <class Message>
Message readHex(std::string_view digits) {
    return read<Message>(fromHex(digits));
}

// The position, 16 bytes up to the emitter category, the callsign and the emergency code.
constexpr char traffic[] = "14 10 AB4549 1FEF15 A88978 0F09A907B00120 01 4E38323556202020 00";

TEST(GDL90Message, TellsOfTraffic) {
    const auto message = readHex<TrafficGDL90Message>(traffic);
    EXPECT_TRUE(message.trafficAlertStatus);
    EXPECT_EQ(message.addressType, 0);
    EXPECT_EQ(message.address, 0xAB4549U);
    EXPECT_TRUE(message.posAvail);
    EXPECT_NEAR(message.pos.latitude, 44.907067, 1e-6);
    EXPECT_NEAR(message.pos.longitude, -122.994862, 1e-6);
    EXPECT_TRUE(message.altitudeValid);
    // The altitude is the three digits 0F0, or 240 steps of 25 feet counted from -1000: 5000 feet,
    // which are 1524 metres.
    EXPECT_NEAR(message.pressureAltitude, 1524, 1e-6);
    // The digit 9 after the altitude is 1001 in binary: the low two bits give the 1 here, the next
    // is clear for not extrapolated, and the top one means airborne.
    EXPECT_EQ(message.miscId, 1);
    EXPECT_FALSE(message.isExtrapolated);
    EXPECT_TRUE(message.isAirborne);
    EXPECT_EQ(message.navigationIntegrityCategory, 10);
    EXPECT_EQ(message.navigationAccuracyCategoryPosition, 9);
    EXPECT_TRUE(message.velocityAvailable);
    EXPECT_EQ(message.velocity, 123);
    EXPECT_TRUE(message.verticalSpeedAvailable);
    // The digits 07B001 hold the velocity 123 and one climb step of 64 feet per minute, or 0.32512
    // m/s.
    EXPECT_NEAR(message.verticalSpeed, 0.32512, 1e-9);
    // The byte 20 is 32 of 256 parts of a circle, hence 45 degrees.
    EXPECT_EQ(message.track, 45);
    EXPECT_EQ(message.emitterCategory, 1);
    EXPECT_EQ(message.callSign.get(), "N825V");
    EXPECT_EQ(message.emergencyPriorityCode, 0);
}

TEST(GDL90Message, TellsWhatOfTheTrafficIsUnknown) {
    // `speeds` holds three digits of velocity and three of vertical speed; `altitude` holds three
    // digits and the one with the airborne bit.
    const auto read = [](std::string_view speeds, std::string_view altitude = "FFF0") {
        return readHex<TrafficGDL90Message>("14 09 000001 000000 000000" + std::string(altitude) + "00" +
                                            std::string(speeds) + "00 00 2020202020202020 00");
    };
    // FFF is the mark for no altitude and no velocity, 800 the one for no vertical speed.
    const auto unknown = read("FFF800");
    // The address type sent is 9, which comes out as 6.
    EXPECT_EQ(unknown.addressType, 6);
    EXPECT_FALSE(unknown.posAvail || unknown.altitudeValid || unknown.velocityAvailable ||
                 unknown.verticalSpeedAvailable);
    EXPECT_EQ(unknown.callSign.get(), "");

    // For the vertical speed FFF is an ordinary -1 step, and 801 is the lowest value, -2047 steps.
    EXPECT_NEAR(read("FFFFFF").verticalSpeed, -0.32512, 1e-9);
    EXPECT_NEAR(read("FFF801").verticalSpeed, -665.52064, 1e-6);
    EXPECT_NEAR(read("FFF801", "0000").pressureAltitude, -304.8, 1e-9);
    // The callsign bytes are a space, "A", a zero and "BCDEF": the leading space is dropped and
    // the zero ends the text.
    EXPECT_EQ(
        readHex<TrafficGDL90Message>("14 00 000001 000000 000000 0000 00 000000 00 00 2041 00 42434445 46 00")
            .callSign.get(),
        "A");
}

TEST(GDL90Message, TellsOfTheReceiver) {
    const auto heartbeat = readHex<HeartbeatGDL90Message>("00 81 41 DBD0 0802");
    EXPECT_EQ(heartbeat.statusByte1, 0x81);
    EXPECT_EQ(heartbeat.statusByte2, 0x41);
    // DBD0 comes low byte first, so it is 0xD0DB. The 17th bit is the top bit of the second status
    // byte, which turns 41 into C1 below and adds 65536.
    EXPECT_EQ(heartbeat.secondsSinceMidnight, 53467U);
    EXPECT_EQ(heartbeat.messageCount, 0x0208);
    EXPECT_EQ(readHex<HeartbeatGDL90Message>("00 81 C1 DBD0 0802").secondsSinceMidnight, 53467U + 65536U);

    const auto stratux = readHex<StratuxHeartbeatMessage>("CC 0B");
    EXPECT_TRUE(stratux.isAHRSValid && stratux.isGPSValid);
    // 0B is 1011 in binary: the low two bits are the flags, and the bits above them make the 2.
    EXPECT_EQ(stratux.protocolVersion, 2);

    // The zero is added as a character of its own, since a literal would end there. It fills the
    // short name up to 8 bytes, and the long name is 16 spaces, which are trimmed to nothing.
    const auto id = read<FFIdMessage>(fromHex("65 00 01 000000000000002A") + "Stratux" + '\0' +
                                      std::string(16, ' ') + fromHex("00000001"));
    EXPECT_EQ(id.serialNumber, 42U);
    EXPECT_EQ(id.deviceName.get(), "Stratux");
    EXPECT_EQ(id.deviceLongName.get(), "");
    EXPECT_TRUE(id.isOwnShipMSLAltitude);

    const auto levil = readHex<LevilGPSStatus>("4C 45 07 01 03 0C 0102 05 00");
    EXPECT_TRUE(levil.sbasValid);
    EXPECT_EQ(levil.numSats, 12);
    // 0102 comes high byte first, as 258 tenths.
    EXPECT_NEAR(levil.power, 25.8, 1e-5);
    EXPECT_EQ(levil.outputRate, 5);
}

TEST(GDL90Message, TellsOfTheAltitudeBySatellite) {
    const auto message = readHex<OwnShipGeoAltGDL90Message>("0B 00C8 800A");
    // 00C8 is 200 steps of 5 feet, or 1000 feet.
    EXPECT_NEAR(message.altitude, 304.8, 1e-9);
    // The top bit of 800A is the warning and the other 15 bits are the figure, 10. 7FFF below
    // means that there is none, though `vfom` still holds the 32767.
    EXPECT_TRUE(message.vfomAvailable && message.vfomWarning);
    EXPECT_EQ(message.vfom, 10);
    const auto unsure = readHex<OwnShipGeoAltGDL90Message>("0B FFFF 7FFF");
    EXPECT_NEAR(unsure.altitude, -1.524, 1e-9);
    EXPECT_FALSE(unsure.vfomAvailable || unsure.vfomWarning);
    EXPECT_EQ(unsure.vfom, 32767);
}

TEST(GDL90Message, CarriesWhatGroundStationsSend) {
    const auto message = read<UATUplinkGDL90Message>(fromHex("07 010203") + std::string(431, 'a') + "b");
    EXPECT_EQ(message.tor, 0x030201U);
    EXPECT_TRUE(message.torvalid);
    EXPECT_EQ(message.payload.front(), 'a');
    EXPECT_EQ(message.payload.back(), 'b');
    EXPECT_FALSE(read<UATUplinkGDL90Message>(fromHex("07 FFFFFF") + std::string(432, 'a')).torvalid);
    // Some come without their end.
    EXPECT_EQ(read<UATUplinkGDL90Message>(fromHex("07 010203") + std::string(428, 'a')).payload.back(), 0);
}

TEST(GDL90Message, TellsAttitudeAndAirData) {
    const auto ahrs = readHex<FFAHRSMessage>("65 01 0032 FFEC 8384 0064 006E");
    EXPECT_TRUE(ahrs.rollValid && ahrs.pitchValid && ahrs.headingValid && ahrs.indicatedAirspeedValid &&
                ahrs.trueAirspeedValid);
    // Angles come as signed tenths, high byte first: 0032 is 50, and FFEC is -20.
    EXPECT_NEAR(ahrs.roll, 5, 1e-9);
    EXPECT_NEAR(ahrs.pitch, -2, 1e-9);
    EXPECT_NEAR(ahrs.heading, 90, 1e-9);
    EXPECT_FALSE(ahrs.isTrueHeading);
    EXPECT_EQ(ahrs.indicatedAirspeed, 100);
    EXPECT_EQ(ahrs.trueAirspeed, 110);

    struct Heading {
        const char* digits;
        bool valid, isTrue;
        double degrees;
    };
    // The top bit tells magnetic from true, and the other 15 are a signed number of tenths: 7C7C
    // is -900 and FC7C the same, but magnetic. FFFF is the mark for no heading.
    for (const Heading& c : {Heading{"0384", true, true, 90}, Heading{"7C7C", true, true, -90},
                             Heading{"FC7C", true, false, -90}, Heading{"FFFF", false, false, 0}}) {
        const auto message = readHex<FFAHRSMessage>("65 01 7FFF 7FFF" + std::string(c.digits) + "FFFF FFFF");
        EXPECT_FALSE(message.rollValid || message.pitchValid || message.indicatedAirspeedValid ||
                     message.trueAirspeedValid);
        EXPECT_EQ(message.headingValid, c.valid) << c.digits;
        EXPECT_EQ(message.isTrueHeading, c.isTrue) << c.digits;
        EXPECT_NEAR(message.heading, c.degrees, 1e-9) << c.digits;
    }

    const auto stratux =
        readHex<StratuxAHRSMessage>("4C 45 01 01 0032 FFEC 0384 0064 000F 000B 0064 2710 01F4");
    EXPECT_NEAR(stratux.roll, 5, 1e-9);
    EXPECT_NEAR(stratux.pitch, -2, 1e-9);
    EXPECT_NEAR(stratux.heading, 90, 1e-9);
    // The scales differ from field to field: 100 gives a slip of 1, while 15 gives a yaw rate of
    // 1.5 and 11 a load of 1.1 g, which is kept as an acceleration.
    EXPECT_NEAR(stratux.slipSkid, 1, 1e-9);
    EXPECT_NEAR(stratux.yawRate, 1.5, 1e-9);
    EXPECT_NEAR(stratux.gLoad, 1.1 * 9.81, 1e-9);
    EXPECT_EQ(stratux.indicatedAirspeed, 100);
    // 2710 is 10000, and 4999.5 feet come out.
    EXPECT_NEAR(stratux.pressureAltitude, 4999.5 * 0.3048, 1e-9);
    EXPECT_NEAR(stratux.verticalSpeed, 2.54, 1e-9);
    const auto nothing =
        readHex<StratuxAHRSMessage>("4C 45 01 01 7FFF 7FFF 7FFF 7FFF 7FFF 7FFF 7FFF 7FFF 7FFF");
    EXPECT_FALSE(nothing.rollValid || nothing.pitchValid || nothing.headingValid || nothing.slipSkidValid ||
                 nothing.yawRateValid || nothing.gLoadValid || nothing.indicatedAirspeedValid ||
                 nothing.verticalSpeedValid);
    // 7FFF means missing in the other fields, but is an ordinary value for the pressure altitude.
    EXPECT_TRUE(nothing.pressureAltitudeValid);

    const auto levil = readHex<LevilAoAMessage>("4C 45 02 00 32 FF 00 0000");
    EXPECT_TRUE(levil.aoaValid);
    EXPECT_FALSE(levil.outsideTempValid);
    EXPECT_FLOAT_EQ(levil.aoa, 0.5F);
    // The byte FF is 255, and 50 is taken off even though the value is marked as not valid.
    EXPECT_EQ(levil.outsideTemp, 205);
}

TEST(GDL90Message, IsUnknownWhenItMakesNoSense) {
    const std::string shortTraffic = fromHex(traffic).substr(0, 25);
    // Two are cut short, and so is the one with 17 letters, a byte less than the 22 of the full
    // attitude message; the rest have a first, second or third byte that fits no known message.
    for (const std::string& bytes : {shortTraffic, fromHex("0B00"), fromHex("65020000"), fromHex("4C460101"),
                                     fromHex("4C450101") + std::string(17, 'a'), fromHex("01")})
        EXPECT_EQ(read<UnknownGDL90Message>(bytes).messageId, static_cast<unsigned char>(bytes[0]));
}

/// Whatever a message ends before is not available.
TEST(GDL90Message, MayBeCutOff) {
    // The roll is whole, but only one of the two pitch bytes is there.
    const auto ahrs = readHex<FFAHRSMessage>("65 01 0032 FF");
    EXPECT_TRUE(ahrs.rollValid);
    EXPECT_FALSE(ahrs.pitchValid || ahrs.headingValid || ahrs.indicatedAirspeedValid);
    EXPECT_FALSE(read<TalosTemperatureMessage>(talosMessage(0x41, 1, {20}).substr(0, 19)).valid);
}

TEST(GDL90Message, OfATalosHasToBePlausible) {
    const auto isValid = [](const std::string& bytes) {
        return std::visit(
            []<class Message>(const Message& message) {
                // Other message types need not have `valid`, so this access must be compiled only
                // for those of a Talos.
                if constexpr (std::derived_from<Message, ATalosMessage>) return message.valid;
                return false;
            },
            readGDL90Message({reinterpret_cast<const std::uint8_t*>(bytes.data()), bytes.size()}));
    };
    struct Case {
        int id;
        std::initializer_list<float> values;
        bool valid;
    };
    constexpr float none = std::numeric_limits<float>::quiet_NaN();
    // Many rows sit close to a limit: 6.28 passes and -6.29 does not, as a full turn is about
    // 6.283 radians, and 0.0011 passes where 0.001 is still refused.
    const Case cases[] = {
        {0x3D, {900, -5, 50}, true},
        {0x3D, {10000, 0, 50}, false},
        {0x3D, {900, 0, -1}, false},
        {0x3D, {none, 0, 50}, false},
        {0x41, {20}, true},
        {0x41, {-273.15F}, false},
        {0x3E, {6.28F, 0, 0}, true},
        {0x3E, {0, -6.29F, 0}, false},
        {0x3F, {0, 0, 98}, true},
        {0x3F, {0, 0, 98.1F}, false},
        {0x42, {48, 11, 500, 50, 90}, true},
        {0x42, {91, 11, 500, 50, 90}, false},
        {0x42, {48, 11, 500, 50, 361}, false},
        {0x47, {0.01F, -0.02F, 3}, true},
        {0x47, {0, -0.02F, 3}, false},
        {0x48, {360, 360}, true},
        {0x48, {0, 90}, false},
        {0x48, {90, 0.001F}, false},
        {0x48, {90, 0.0011F}, true},
        {0x48, {360.01F, 90}, false},
        {0x53, {5, 0, 0, 0, 0, 0, 12, 15}, true},
        {0x53, {5, 0, 0, 0, 0, 0, 361, 15}, false},
    };
    awaitFaultReports();
    testing::internal::CaptureStdout();
    for (const Case& c : cases) {
        EXPECT_EQ(isValid(talosMessage(c.id, 1, c.values)), c.valid) << c.id << " " << *c.values.begin();
        // The same values are refused when the last argument is 2 instead of the 1 used for the
        // fix below.
        EXPECT_FALSE(isValid(talosMessage(c.id, 1, c.values, 2))) << c.id;
    }
    const std::string reports = testing::internal::GetCapturedStdout();
    // These are the 0.01, -0.02 and 3 radians of the 0x47 row, printed in degrees.
    EXPECT_NE(reports.find("Bad angles: roll: 0.572958 pitch: -1.14592 yaw: 171.887\n"), std::string::npos);

    // The trailing bytes hold 12 satellites, the time 10:11:13 and, low byte first, 0x01F4 or 500
    // milliseconds.
    const auto fix = read<TalosGPSMessage>(
        talosMessage(0x42, 7, {48, 11, 500, 50, 90}, 1, fromHex("01 0C 0A 0B 0D F401")));
    EXPECT_TRUE(fix.hasFix && fix.hasTime);
    EXPECT_EQ(fix.numberOfSatellites, 12);
    EXPECT_EQ(fix.hours * 10000 + fix.minutes * 100 + fix.seconds, 101113);
    EXPECT_EQ(fix.milliseconds, 500);
    EXPECT_EQ(fix.timeStamp, 7);
}

}  // namespace
