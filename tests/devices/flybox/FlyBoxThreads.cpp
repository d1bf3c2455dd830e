/*
 * Tests the link to a FlyBox from single sentences up to a connected sensor. The route tests read
 * the steering sentences back with the NMEA parser; the decoder tests pass text and times in
 * directly and look at the records. The fixture joins a FlyBoxSensor to a FlyBoxPeer over local
 * TCP: measurements and fixes go in, steering sentences come back. A sensor needs accept() on the
 * peer and then updates before it counts as connected, and its time moves only with nowMs.
 */
#include <functional>
#include <limits>

#include "devices/SensorBench.h"
#include "devices/flybox/FlyBoxPeer.h"
#include "devices/flybox/FlyBoxSensor.h"
#include "foundation/geo/aviation.h"
#include "foundation/geo/geodesy.h"
#include "foundation/math/angles.h"
#include "sensors/nmea/fixSentences.h"
#include "sensors/records/Attitude_Data.h"
#include "sensors/records/Heading_Data.h"
#include "sensors/records/Position_Data.h"
#include "sensors/records/TurnRate_Data.h"
#include "support/corruption.h"

using enum ISensorData::Type;

namespace {

// Several values lie between two steps of the output, so that rounding shows: 0.256 becomes 0.26,
// 2499.5 becomes 2500 and -120.5 becomes -121. The bearing of -90 must come out as 270.
const ProcedureData leg{true, 0.256, -120.5, 2499.5, true, "EDDF", {8.5, 50}, 5.26, -90, 115};

/// The fields of the first sentence whose checksum is right, as a receiver reads them.
std::vector<std::string> parseBack(const std::string& sentences) {
    struct : IAdditionalParser {
        bool parse(const std::vector<std::string_view>& read, bool checksumValid) override {
            // The fields are copied into strings, because the views belong to the parser's text.
            // Once filled they are kept, so later sentences do not replace the first.
            if (checksumValid && read.size() > 1 && fields.empty()) fields.assign(read.begin(), read.end());
            return true;
        }
        std::vector<std::string> fields;
    } reader;
    NMEA_Parser parser(NMEA_Parser::ANY_TALKER, 1000);
    parser.setAdditionalParser(&reader);
    for (const char c : sentences) parser.doStep(c);
    return reader.fields;
}

std::string makeMeasurement(double yaw, double qnh = 1020) {
    // The checksum is a constant and does not follow the fields, which the decoder accepts for
    // this sentence. The headings expected below rest on differences of yaw, in which the degree
    // taken off here cancels out.
    return "$PFBX,5,10," + std::to_string(yaw - 1) + ",1,1000,500," + std::to_string(qnh) + ",100,0*00\r\n";
}

}  // namespace

TEST(FlyBoxRoute, IsReadBackAsItWasMeant) {
    // Positions are written as degrees and minutes: 8.5° become 00830.0000, that is 8° and 30
    // minutes.
    EXPECT_EQ(parseBack(leg.createSentences()),
              (std::vector<std::string>{"GPRMB", "A", "0.26", "R", "---", "EDDF", "5000.0000", "N",
                                        "00830.0000", "E", "005.3", "270.0", "115.0", "V"}));
    EXPECT_TRUE(leg.createSentences().ends_with("\n$ALT,2500,-121\n"));

    const auto goTo = [](ChartPosition destination) {
        return [destination](ProcedureData& route) { route.destination = destination; };
    };
    struct Case {
        std::function<void(ProcedureData&)> change;
        std::string text;
    };
    // These are the edges of the format. An error of 12.3 is capped at 9.99 and a range of 1234.5
    // at 999.9. A longitude of 350 becomes 10° west, 8.9999999 carries over to 9° instead of 60
    // minutes, and 359.97 becomes 000.0. A name has separators and line ends replaced and is cut
    // to 15 characters. Without an active route or a finite bearing the idle sentence comes out.
    const Case cases[] = {
        {[](ProcedureData& route) { route.steerRight = false, route.crossTrackErrorNM = 12.3; }, ",9.99,L,"},
        {goTo({151.25, -33.5}), ",3330.0000,S,15115.0000,E,"},
        {goTo({-0.5, 7.1}), ",0706.0000,N,00030.0000,W,"},
        {goTo({350, 48 + 10. / 60}), ",4810.0000,N,01000.0000,W,"},
        {goTo({8.9999999, 47.9999999}), ",4800.0000,N,00900.0000,E,"},
        {[](ProcedureData& route) { route.rangeNM = 1234.5, route.bearingDeg = 45; }, ",999.9,045.0,"},
        {[](ProcedureData& route) { route.rangeNM = 9.96, route.bearingDeg = 359.97; }, ",010.0,000.0,"},
        {[](ProcedureData& route) { route.targetName = "EDDF,1$*\r\n1234567890"; }, ",EDDF-1----12345,"},
        {[](ProcedureData& route) { route.active = false; }, "$GPRMB,V,,,---,,,,,,,,,V*4b\n"},
        {[](ProcedureData& route) { route.bearingDeg = std::numeric_limits<double>::quiet_NaN(); },
         "$GPRMB,V,,,"},
    };
    for (const Case& test : cases) {
        ProcedureData route = leg;
        test.change(route);
        const std::string sentences = route.createSentences();
        EXPECT_NE(sentences.find(test.text), std::string::npos) << sentences;
        // A wrong checksum would give no fields, and a comma left in the name would give one too
        // many.
        EXPECT_EQ(parseBack(sentences).size(), 14U) << sentences;
    }
}

TEST(FlyBoxParser, KnowsBothOrdersOfPitchAndRoll) {
    FlyBoxParser parser;
    // After FBX the roll comes first, after PFBX the pitch. 1e300 and "x" are no usable numbers,
    // but they cost only their own values, not the sentence.
    std::vector<std::string_view> fields = {"FBX", "5", "10", "1", "2", "1e300", "x", "0", "0", "0"};
    ASSERT_TRUE(parser.parse(fields, false));
    EXPECT_DOUBLE_EQ(*parser.getValues().roll * degreesPerRadian, 5);
    EXPECT_FALSE(parser.getValues().altitude || parser.getValues().verticalSpeed);
    fields[0] = "PFBX";
    ASSERT_TRUE(parser.parse(fields, false));
    EXPECT_DOUBLE_EQ(*parser.getValues().pitch * degreesPerRadian, 5);
    // Nine values must follow the name; a right checksum does not make up for a missing one.
    fields.pop_back();
    EXPECT_FALSE(parser.parse(fields, true));
}

class FlyBox : public SensorBench {
protected:
    void connect() {
        // The peer must take the connection before the sensor can report it.
        ASSERT_TRUE(box.accept());
        ASSERT_TRUE(
            waitUntil([this] { return sensor->Update(), sensor->getSensorDetails() == "Connected"; }));
    }
    /// Sends the sentences after some time, and waits for a record that they renew.
    void feed(int afterMs, const std::string& sentences, ISensorData::Type type) {
        // The time moves before the sentences go out, so that they are decoded at the new time.
        nowMs += afterMs;
        box.send(sentences);
        ASSERT_TRUE(waitUntil([&] { return sensor->Update(), sensor->lastTimeUpdated(type); }));
    }
    /// While it measures, it is answered ten times a second.
    bool hears(const std::string& sentences) {
        for (int i = 0; i < 20; ++i) {
            // 101 ms are just over the tenth of a second between answers. Twenty rounds give a
            // change about two seconds to come through.
            feed(101, makeMeasurement(0), ATTITUDE);
            // Several answers may have gathered, so the newest at the end is compared.
            if (box.receive().ends_with(sentences)) return true;
        }
        return false;
    }

    FlyBoxPeer box;
    // Declared after the peer, so it is made once the port is known and destroyed before the host
    // that it refers to. As an optional it can be replaced or ended within a test.
    std::optional<FlyBoxSensor> sensor{std::in_place, host, box, sensors, box.getAddresses(), clock};
};

TEST_F(FlyBox, DecodesHeadingTurnRateAndPressure) {
    SensorRecords records(sensors, FlyBoxDecoder::getTypes());
    FlyBoxDecoder decoder(records);
    EXPECT_TRUE(decoder.decode(makeMeasurement(350, 100), 1, 1000));
    // A turn rate takes two measurements.
    EXPECT_FALSE(records.isNew(TURN_RATE));
    EXPECT_EQ(records.get<Pressure_Data>(OUTSIDE_PRESSURE).pressure, -300);
    // A QNH of 100 is not plausible and is not offered as an altimeter setting.
    EXPECT_FALSE(decoder.getQNH());

    // A fix alone is no measurement, so decode() returns false, but its track of 90 is kept for
    // the heading.
    EXPECT_FALSE(decoder.decode(makeFixSentences(0, 300, 100, 90), 4.9, 4900));
    // From 350 to 10 are 20° through north, in 4 s: 5° a second, and a heading of 90 + 20 = 110.
    // The same sentence again at the same time must not divide by zero or reset the rate.
    decoder.decode(makeMeasurement(10) + makeMeasurement(10), 5, 5000);
    EXPECT_NEAR(records.get<Heading_Data>(HEADING).heading, 110, 1e-6);
    EXPECT_NEAR(records.get<TurnRate_Data>(TURN_RATE).turnRate, 5, 1e-6);
    const auto& pressure = records.get<Pressure_Data>(OUTSIDE_PRESSURE);
    // The altitude of 1000 ft in the sentence is 304.8 m, and must come back out of the pressure.
    EXPECT_NEAR(calcAltitudeFromPressure(pressure.pressure, 1020), 304.8, 0.1);
    EXPECT_EQ(pressure.timeStamp, 5000U);

    // Damaged text may give wrong values, but none that is infinite or not a number. The fixed
    // seed makes a failure repeatable.
    std::mt19937 random(4);
    for (int i = 0; i < 1000; ++i)
        decoder.decode(corrupt(makeMeasurement(i) + makeFixSentences(0, 300, 100, 90), random), 6 + i, 1);
    EXPECT_TRUE(std::isfinite(records.get<TurnRate_Data>(TURN_RATE).turnRate));
}

TEST_F(FlyBox, IsSteeredOnlyWhileThereIsARouteAndThePilotWantsIt) {
    connect();
    const std::string idle(ProcedureData::idleSentence);
    EXPECT_TRUE(hears(idle));
    box.route = leg;
    EXPECT_TRUE(hears(leg.createSentences()));

    // The answer is still empty here, which changes nothing; only a false turns the steering off.
    EXPECT_TRUE(sensor->OnCalibrate()) << "he has been asked, and leaves it as it is";
    EXPECT_TRUE(hears(leg.createSentences()));
    box.answer = false;
    EXPECT_TRUE(sensor->OnCalibrate());
    EXPECT_TRUE(hears(idle));

    const std::any choices = sensor->getChoices();
    // This ends the old sensor and its connection before the new one is made, so connect() has to
    // accept again. The route is still active, so the idle sentences can come only from the
    // restored choice.
    sensor.emplace(host, box, sensors, box.getAddresses(), clock);
    sensor->setChoices(choices);
    connect();
    EXPECT_TRUE(hears(idle));
    EXPECT_FALSE(hears(leg.createSentences())) << "the pilot has disabled it";
}

TEST_F(FlyBox, IsNotSteeredWhileNobodyLooksAfterTheRoute) {
    box.route = leg;
    connect();
    ASSERT_TRUE(hears(leg.createSentences()));
    // Nothing calls Update() from here on, yet the sensor answers. After 0.8 s and 1.6 s the last
    // route still counts, after 2.4 s it is too old and the autopilot gets the idle sentence.
    for (const std::string& expected :
         {leg.createSentences(), leg.createSentences(), std::string(ProcedureData::idleSentence)}) {
        nowMs += 800;
        box.send(makeMeasurement(0));
        std::string heard;
        ASSERT_TRUE(waitUntil([&] { return !(heard = box.receive()).empty(); }));
        EXPECT_EQ(heard, expected);
    }
}

TEST_F(FlyBox, KnowsNoMoreThanItsFixTells) {
    SensorRecords records(sensors, FlyBoxDecoder::getTypes());
    FlyBoxDecoder decoder(records);
    decoder.decode(makeMeasurement(350), 1, 1000);
    EXPECT_TRUE(records.isNew(ATTITUDE));
    EXPECT_FALSE(records.isNew(HEADING)) << "the yaw counts from any direction";
    // Both sentences say that there is no fix. That is news about the GPS, with a warning, but
    // gives no position, altitude, speed or track.
    decoder.decode(
        frameSentence("GPGGA,120000,,,,,0,00,,,M,,M,,") + frameSentence("GPRMC,120000,V,,,,,,,010126,,"), 2,
        2000);
    for (const ISensorData::Type type : {POSITION, ALTITUDE, GROUND_SPEED, HEADING})
        EXPECT_FALSE(records.isNew(type)) << type;
    EXPECT_TRUE(records.isNew(GPS));
    EXPECT_EQ(records.getWarning(GPS), ISensor::WRONG);
    // The fix comes before the measurement, so the yaw has a track to count from.
    decoder.decode(makeFixSentences(1, 300, 100, 90) + makeMeasurement(350), 3, 3000);
    for (const ISensorData::Type type : {POSITION, ALTITUDE, GROUND_SPEED, HEADING})
        EXPECT_TRUE(records.isNew(type)) << type;
}

TEST_F(FlyBox, MeasuresOnlyWhatItsSentenceHolds) {
    // The types in lost must not be renewed by these fields, and the others must be. Attitude
    // needs both angles, and the pressure needs altitude and QNH. A leading space or plus sign
    // does no harm, but nan and inf count as missing.
    const struct {
        const char* fields;
        std::vector<ISensorData::Type> lost;
    } cases[] = {
        {"5,10,1,1,1000,500,1020,100,0", {}},
        {",10,1,1,1000,500,1020,100,0", {ATTITUDE}},
        {"5,nan,1,1,1000,500,1020,100,0", {ATTITUDE}},
        {"5,10,,1,1000,500,1020,100,0", {HEADING, TURN_RATE}},
        {"5,10,1,1,,-,1020, ,x", {OUTSIDE_PRESSURE, VERTICAL_SPEED, AIR_SPEED, ACCELERATION}},
        {"5,10,1,1,1000,500,inf,100,0", {OUTSIDE_PRESSURE}},
        {"+5, 10,1,1,1000,500,1020,100,0", {}},
    };
    for (const auto& [fields, lost] : cases) {
        SensorRecords records(sensors, FlyBoxDecoder::getTypes());
        FlyBoxDecoder decoder(records);
        // Two yaws with a fix between them make heading and turn rate possible. The news is then
        // cleared, so that only the sentence under test can renew a record.
        decoder.decode(makeMeasurement(0) + makeFixSentences(0, 300, 100, 90) + makeMeasurement(0), 1, 1000);
        records.clearNews();
        decoder.decode("$PFBX," + std::string(fields) + "*00\r\n", 2, 2000);
        for (const ISensorData::Type type :
             {ATTITUDE, HEADING, TURN_RATE, OUTSIDE_PRESSURE, VERTICAL_SPEED, AIR_SPEED, ACCELERATION})
            EXPECT_EQ(records.isNew(type), std::ranges::count(lost, type) == 0) << fields << ' ' << type;
    }
}

TEST_F(FlyBox, HeadsAlongTheTrackOfItsLastFix) {
    SensorRecords records(sensors, FlyBoxDecoder::getTypes());
    FlyBoxDecoder decoder(records);
    const auto decode = [&](const std::string& sentences, double now) {
        // After each call isNew() speaks of that call alone, while the returned heading may be an
        // older one.
        records.clearNews();
        decoder.decode(sentences, now, static_cast<std::uint32_t>(1000 * now));
        return records.get<Heading_Data>(HEADING).heading;
    };
    const auto getAttitudeHeading = [&records] {
        const auto nose = records.get<Attitude_Data>(ATTITUDE).orientation.getForwardVector();
        // X is east and Z north, so the arguments in this order give a bearing clockwise from
        // north.
        return Angle0to360(std::atan2(nose.X, nose.Z) * degreesPerRadian);
    };
    decode(makeMeasurement(0) + makeFixSentences(0, 300, 100, 90), 1);
    // The track of 90 was taken at yaw 0, so yaw 20 means 110.
    EXPECT_NEAR(decode(makeMeasurement(20), 2), 110, 1e-6);
    const std::string fix = makeFixSentences(1, 300, 100, 112), track = fix.substr(fix.find("$GPRMC"));
    // Had the first part of the fix already set a new reference with the old track, this would be
    // 92.
    EXPECT_NEAR(decode(fix.substr(0, fix.find("$GPRMC")) + makeMeasurement(22), 2.1), 112, 1e-6)
        << "the track comes in the last sentence of the fix";
    EXPECT_FALSE(records.isNew(GROUND_SPEED));
    // The new track of 112 belongs to yaw 22, so yaw 25 gives 115.
    EXPECT_NEAR(decode(track + makeMeasurement(25), 2.2), 115, 1e-6);

    const std::string noYaw = "$PFBX,5,10,,,1000,500,1020,100,0*00\r\n";
    decode(noYaw, 3);
    EXPECT_FALSE(records.isNew(HEADING));
    EXPECT_NEAR(getAttitudeHeading(), 115, 1e-6);
    // Without a yaw the track itself serves as the heading.
    EXPECT_NEAR(decode(makeFixSentences(2, 300, 100, 180) + noYaw, 4), 180, 1e-6);
    EXPECT_TRUE(records.isNew(HEADING));
    EXPECT_NEAR(getAttitudeHeading(), 180, 1e-6);
    // The yaw was gone for a while, so 300 becomes the new reference for the track of 180, and 310
    // then gives 190.
    EXPECT_NEAR(decode(makeMeasurement(300), 5), 180, 1e-6) << "it begins anew";
    EXPECT_NEAR(decode(makeMeasurement(310), 6), 190, 1e-6);
}

TEST_F(FlyBox, MovesOnBetweenGoodFixesForFiveSeconds) {
    connect();
    for (int second = 0; second < 3; ++second) {
        EXPECT_FALSE(sensor->Update());
        feed(1000, makeFixSentences(second, 300, 100, 90), GPS);
    }
    EXPECT_EQ(sensor->getWarning(POSITION), ISensor::GOOD);
    EXPECT_EQ(sensor->getWarning(ATTITUDE), ISensor::WRONG) << "none has come";

    const auto getPosition = [this] {
        const auto& position = get<Position_Data>(*sensor, POSITION);
        return ChartPosition{position.longitude, position.latitude};
    };
    nowMs += 1000;
    // The position moves on without a new fix, so Update() reports a change while
    // lastTimeUpdated() does not, and the time stamp stays that of the fix.
    EXPECT_TRUE(sensor->Update());
    EXPECT_FALSE(sensor->lastTimeUpdated(POSITION));
    EXPECT_EQ(sensor->getData(POSITION)->getTimeStamp(), sensor->getData(GPS)->getTimeStamp());
    // 100 knots along the track are 51.4 m in one second.
    EXPECT_NEAR(calcDistance2({11, 48}, getPosition()), 51.4, 0.1);
    EXPECT_NEAR(calcBearing2({11, 48}, getPosition()), 90, 0.1);

    // These bring the time to exactly 5 s after the last fix, and the 100 ms below go beyond the
    // limit. The measurements keep the attitude alive, but without a fix it is only MAYBE_WRONG.
    for (int i = 0; i < 4; ++i) feed(1000, makeMeasurement(0), ATTITUDE);
    nowMs += 100;
    EXPECT_FALSE(sensor->Update());
    EXPECT_EQ(sensor->getWarning(POSITION), ISensor::WRONG);
    EXPECT_EQ(sensor->getWarning(ATTITUDE), ISensor::MAYBE_WRONG) << "the fix is lost";
}

TEST_F(FlyBox, SetsTheAltimeterOnlyWhileItIsThereAndIsTakenUpAgain) {
    sensors.setFallbackSeaLevelPressure(990);
    connect();
    EXPECT_TRUE(sensors.getForceAltimeterFallback());
    // Connecting alone leaves the pressure as it was; the first measurement brings the 1020.
    EXPECT_EQ(sensors.getFallbackSeaLevelPressure(), 990);
    feed(100, makeMeasurement(0), ATTITUDE);
    EXPECT_EQ(sensors.getFallbackSeaLevelPressure(), 1020);
    EXPECT_EQ(sensor->getWarning(ATTITUDE), ISensor::MAYBE_WRONG) << "without a fix";

    // The peer keeps its connection open, so it is the silence of 2.2 s that counts as a
    // disconnection.
    nowMs += 2200;
    ASSERT_TRUE(
        waitUntil([this] { return sensor->Update(), sensor->getWarning(ATTITUDE) == ISensor::WRONG; }));
    EXPECT_EQ(host.getText(), L"\nWarning: FlyBox Sensors/Autopilot disconnected\n");
    // A value set by hand in the meantime must outlast the new connection, until the box measures
    // again.
    sensors.setFallbackSeaLevelPressure(990);

    nowMs += 2100;
    connect();
    EXPECT_EQ(host.getText(), L"\nFlyBox Sensors/Autopilot connected\n");
    EXPECT_EQ(sensor->getWarning(ATTITUDE), ISensor::WRONG) << "that was before";
    EXPECT_EQ(sensors.getFallbackSeaLevelPressure(), 990);
    // Ending the sensor must release the altimeter, or the manager would stay bound to a setting
    // that nobody renews.
    sensor.reset();
    EXPECT_FALSE(sensors.getForceAltimeterFallback());
}
