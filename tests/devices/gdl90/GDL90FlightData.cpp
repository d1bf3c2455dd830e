/*
 * Feeds GDL90 messages to GDL90FlightData and checks the sensor records it makes of them: which
 * source wins, how long old values are held and with which warning. receive() stores a message
 * with its time of arrival, and update() then computes the records from all that is stored, so a
 * message has no effect before the next update(). Time is the plain number now, in seconds, which
 * the tests move on themselves. The Talos messages also carry a time of their own, apart from the
 * arrival.
 */
#include "devices/gdl90/GDL90FlightData.h"

#include <gtest/gtest.h>

#include <cmath>

#include "devices/SensorRecords.h"
#include "foundation/geo/aviation.h"
#include "foundation/geo/geoid.h"
#include "foundation/geo/units.h"
#include "foundation/text/UnitConverter.h"
#include "sensors/core/RecordingHost.h"
#include "sensors/core/SensorManager.h"
#include "sensors/records/Acceleration_Data.h"
#include "sensors/records/Altitude_Data.h"
#include "sensors/records/AngleOfAttack_Data.h"
#include "sensors/records/ExtendedHeading_Data.h"
#include "sensors/records/GPS_Data.h"
#include "sensors/records/GroundSpeed_Data.h"
#include "sensors/records/Heading_Data.h"
#include "sensors/records/Position_Data.h"
#include "sensors/records/SensorDataFactory.h"
#include "sensors/records/TurnRate_Data.h"
#include "sensors/records/VerticalSpeed_Data.h"

namespace {

constexpr auto GOOD = ISensor::GOOD;
constexpr auto MAYBE_WRONG = ISensor::MAYBE_WRONG;
constexpr auto WRONG = ISensor::WRONG;

class GDL90FlightDataTest : public testing::Test {
protected:
    GDL90FlightDataTest() {
        // The factories have to be there before start() has the records made for all types.
        addSensorDataFactories(sensors);
        for (int type = 0; type < ISensorData::typeCount; ++type)
            types.push_back(static_cast<ISensorData::Type>(type));
        start(GDL90Flavor::Generic);
    }

    /// A new receiver, of which nothing is known.
    void start(GDL90Flavor flavor) {
        // The messages are emptied in place, and the records are made before the data that refers
        // to them. trim and now are left as they are, so a test that calls start() again keeps its
        // settings.
        messages = {};
        records.emplace(sensors, types);
        data.emplace(messages, *records, trim, flavor);
    }

    template <class Message>
    void receive(const Message& message) {
        messages.store(message, now);
    }

    void update(double seconds = 0) {
        now += seconds;
        // Without this, news of an earlier update would still count, and isNew() couldn't tell
        // what the present one has brought.
        records->clearNews();
        data->updateDataExceptTrafficAndUAT(now);
    }

    template <class Record>
    const Record& get(ISensorData::Type type) {
        return records->get<Record>(type);
    }
    double heading() { return get<Heading_Data>(ISensorData::HEADING).heading; }
    double turnRate() { return get<TurnRate_Data>(ISensorData::TURN_RATE).turnRate; }
    double verticalSpeed() { return get<VerticalSpeed_Data>(ISensorData::VERTICAL_SPEED).verticalSpeed; }
    double altitude() { return get<Altitude_Data>(ISensorData::ALTITUDE).altitude; }
    ISensor::WarningLevel warning(ISensorData::Type type) { return records->getWarning(type); }

    static OwnShipGDL90Message ownShip(int kindOfTrack, double track) {
        OwnShipGDL90Message message;
        // A kind of 0 stands for no track; the angle is then ignored.
        message.miscId = kindOfTrack;
        message.track = track;
        message.posAvail = message.velocityAvailable = true;
        message.pos = {-10, 48};
        message.velocity = 100;
        return message;
    }

    template <class Message>
    static Message talos(double time) {
        Message message;
        message.valid = true;
        message.timeStamp = time;
        return message;
    }

    RecordingHost host;
    const units::UnitConverter unitConverter{true};
    SensorManager sensors{host, unitConverter};
    std::vector<ISensorData::Type> types;
    GDL90Messages messages;
    GDL90Trim trim;
    std::optional<SensorRecords> records;
    std::optional<GDL90FlightData> data;
    double now = 1000;
};

TEST_F(GDL90FlightDataTest, PrefersTheTrackOfTheReceiverAndKeepsItAsALastResort) {
    update();
    EXPECT_EQ(warning(ISensorData::HEADING), WRONG);

    FFAHRSMessage magnetic;
    magnetic.rollValid = magnetic.pitchValid = true;
    magnetic.isTrueHeading = false;
    receive(magnetic);
    update();
    // A heading without headingValid isn't used, even though the message is fresh.
    EXPECT_EQ(warning(ISensorData::HEADING), WRONG);
    EXPECT_EQ(warning(ISensorData::ATTITUDE), MAYBE_WRONG) << "the horizon needs no heading";

    magnetic.heading = 80;
    magnetic.headingValid = true;
    receive(magnetic);
    update();
    EXPECT_EQ(heading(), 80);
    EXPECT_EQ(warning(ISensorData::HEADING), MAYBE_WRONG);
    EXPECT_EQ(warning(ISensorData::ATTITUDE), MAYBE_WRONG);

    receive(ownShip(1, 90));
    update();
    EXPECT_EQ(heading(), 90);
    EXPECT_EQ(warning(ISensorData::HEADING), GOOD);
    EXPECT_EQ(warning(ISensorData::ATTITUDE), GOOD);

    // The reports end, but there is a compass.
    now += 5;
    receive(magnetic);
    update();
    EXPECT_EQ(heading(), 80);
    EXPECT_EQ(warning(ISensorData::EXTENDED_HEADING), GOOD);

    // What is held has no new time, however much else comes.
    const std::uint32_t measured = get<Heading_Data>(ISensorData::HEADING).timeStamp;
    // For 5 s nothing comes. The heading keeps its value and time and falls to MAYBE_WRONG. The
    // attitude keeps its time as well but becomes WRONG, so a held horizon is judged more strictly
    // than a held heading.
    update(5);
    EXPECT_EQ(heading(), 80);
    for (const auto type : {ISensorData::HEADING, ISensorData::ATTITUDE})
        EXPECT_EQ(records->find(type)->getTimeStamp(), measured) << type;
    for (const auto type : {ISensorData::HEADING, ISensorData::EXTENDED_HEADING, ISensorData::POSITION})
        EXPECT_EQ(warning(type), MAYBE_WRONG) << type;
    EXPECT_EQ(warning(ISensorData::ATTITUDE), WRONG);
}

TEST_F(GDL90FlightDataTest, TrustsACompassMoreThanOtherHeadings) {
    auto compass = talos<TalosCompassMessage>(1);
    compass.heading = 350;
    compass.trueHeading = 352;
    FFAHRSMessage ahrs;
    ahrs.heading = 10;
    ahrs.headingValid = true;
    // All three arrive at the same moment, so rank decides and not age. HEADING takes the true
    // value of the compass, 352, and not the magnetic 350.
    receive(compass);
    receive(ahrs);
    receive(ownShip(2, 20));
    update();
    const auto& headings = get<ExtendedHeading_Data>(ISensorData::EXTENDED_HEADING);
    EXPECT_EQ(headings.magneticHeading, 350);
    EXPECT_EQ(headings.trueHeading, 352);
    EXPECT_EQ(heading(), 352);
    EXPECT_EQ(warning(ISensorData::HEADING), GOOD);
}

TEST_F(GDL90FlightDataTest, MeasuresTheTurnOfTheHeading) {
    receive(ownShip(1, 358));
    update();
    EXPECT_EQ(turnRate(), 0);
    EXPECT_FALSE(records->isNew(ISensorData::TURN_RATE));

    const auto receiveTrack = [this](double track, double seconds) {
        now += seconds;
        receive(ownShip(1, track));
        update();
    };
    // Half a second is too short to measure a turn, but 358° remains the starting point. The next
    // track, 2°, comes 0.5 + 1 + 0.5 = 2 s after it: 4° across north in 2 s are 2° a second. Had
    // the report of 0° become the starting point, the result would be 2° in 1.5 s.
    receiveTrack(0, 0.5);
    EXPECT_EQ(turnRate(), 0);
    update(1);
    EXPECT_FALSE(records->isNew(ISensorData::TURN_RATE)) << "nothing new has come";
    receiveTrack(2, 0.5);
    EXPECT_NEAR(turnRate(), 2, 1e-9);
    EXPECT_EQ(warning(ISensorData::TURN_RATE), GOOD);

    // Three seconds later that counts for a tenth.
    receiveTrack(2, 3);
    // The track has not changed for 3 s, so the new measurement is 0 and what remains is 0.1 * 2 =
    // 0.2.
    EXPECT_NEAR(turnRate(), 0.2, 1e-9);

    update(10);
    EXPECT_EQ(warning(ISensorData::TURN_RATE), MAYBE_WRONG);
    receive(ownShip(3, 180));
    update();
    EXPECT_NEAR(turnRate(), 0.2, 1e-9) << "another source is no turn";

    auto gyro = talos<TalosGyroMessage>(1);
    // In radians a second and with the opposite sign: -0.1 becomes 5.73° a second to the right. A
    // gyro replaces the measured turn at once, without smoothing.
    gyro.gyroZ = -0.1F;
    receive(gyro);
    update();
    EXPECT_NEAR(turnRate(), 5.729578, 1e-6);
}

TEST_F(GDL90FlightDataTest, MeasuresTheTurnWithEachReportOfASecond) {
    double track = 0;
    receive(ownShip(1, track));
    update();
    // Even 0.9 s must be enough for a measurement, or a report of each second would sometimes be
    // passed over. The track moves by 3° times the real interval, so the rate stays 3 only if that
    // interval is used.
    for (const double seconds : {1., 0.97, 1.03, 0.9}) {  // as frames find them
        now += seconds;
        receive(ownShip(1, track += 3 * seconds));
        update();
        EXPECT_TRUE(records->isNew(ISensorData::TURN_RATE)) << seconds;
        EXPECT_NEAR(turnRate(), 3, 1e-9);
    }
}

TEST_F(GDL90FlightDataTest, KnowsTheTimeByTheHeartbeat) {
    HeartbeatGDL90Message heartbeat;
    const auto& gps = get<GPS_Data>(ISensorData::GPS);
    const auto readNewTime = [&] {  // in seconds; -1: none
        return records->isNew(ISensorData::GPS) ? gps.getTimeOfDay().value_or(-1) : -1;
    };
    heartbeat.statusByte2 = 1;
    heartbeat.secondsSinceMidnight = 17;
    receive(heartbeat);
    update();
    EXPECT_EQ(readNewTime(), -1) << "without satellites it counts from when it was switched on";

    const struct {
        std::uint8_t status;
        std::uint32_t seconds;
        int time;
    } cases[] = {{0, 40000, -1}, {1, 90000, -1}, {0x81, 86399, 86399}, {0x40, 100, -1}, {1, 0, 0}};
    // Each round brings a position too, since the first heartbeat wasn't believed without one. Bit
    // 0 of the status decides: 0x81 has it, 0x40 has not. 90000 is more than the 86400 s of a day
    // and is refused, while 0 is midnight and a valid time.
    for (const auto& c : cases) {
        heartbeat.statusByte2 = c.status;
        heartbeat.secondsSinceMidnight = c.seconds;
        now += 1;
        receive(ownShip(1, 0));
        receive(heartbeat);
        update();
        EXPECT_EQ(readNewTime(), c.time) << c.seconds;
        EXPECT_EQ(warning(ISensorData::GPS), WRONG) << "it is no fix";
    }

    // A receiver that has been switched off in between begins anew.
    now += 5;
    // The last position is 5 s old by now, so the small count is again not taken for a time of
    // day.
    heartbeat.secondsSinceMidnight = 3;
    receive(heartbeat);
    update();
    EXPECT_EQ(readNewTime(), -1);
    heartbeat.secondsSinceMidnight = 0;
    receive(heartbeat);

    // Fixes take it over when they don't tell the time themselves.
    auto fix = talos<TalosGPSMessage>(1);
    fix.hasFix = true;
    fix.latitude = 48;
    // The heartbeat of 0 s is now 1.1 s old, so the fix is given the time 1, in whole seconds.
    now += 1.1;
    receive(fix);
    update();
    EXPECT_EQ(gps.getTimeOfDay(), 1);
    fix.hours = 12;
    fix.hasTime = true;
    // The fix has the time of its own measurement, which has to move on with it.
    fix.timeStamp = 2;
    receive(fix);
    update();
    EXPECT_EQ(gps.getTimeOfDay(), 12 * 3600);
    now += 5;
    receive(heartbeat);
    update();
    EXPECT_FALSE(records->isNew(ISensorData::GPS)) << "the last fix is still to be seen";
}

TEST_F(GDL90FlightDataTest, MeasuresTheClimbByTheAirPressure) {
    auto air = talos<TalosPressureMessage>(1);
    // Each call comes 1 s after the one before. Only the stored messages are emptied; data lives
    // on and still knows the last pressure, so from 1000 to 1005 it finds a climb of 5 in one
    // second. The first call has nothing to compare with.
    const auto measure = [&](double pressure) {
        messages = {};  // without smoothing
        air.staticPressure = static_cast<float>(pressure);
        receive(air);
        update();
        now += 1;
    };
    const double low = calcPressureFromAltitude(1000, standardPressure);
    const double high = calcPressureFromAltitude(1005, standardPressure);
    measure(low);
    EXPECT_EQ(warning(ISensorData::VERTICAL_SPEED), WRONG);
    measure(high);
    EXPECT_NEAR(verticalSpeed(), 5, 0.01);

    // Between two measurements others count.
    StratuxAHRSMessage ahrs;
    ahrs.verticalSpeed = 3;
    ahrs.verticalSpeedValid = true;
    receive(ahrs);
    update();
    EXPECT_EQ(verticalSpeed(), 3);

    // This is a fall of 5 in a second. The record shows about 0 and not -5, as a new value is
    // blended with what was there.
    measure(low);
    EXPECT_NEAR(verticalSpeed(), 0, 1);
    update(1);
    EXPECT_EQ(warning(ISensorData::VERTICAL_SPEED), GOOD) << "the pressure is current";
    EXPECT_FALSE(records->isNew(ISensorData::VERTICAL_SPEED));
    // The messages were emptied and a pressure of 0 isn't taken, so the outside pressure is only
    // held.
    measure(0);
    EXPECT_NEAR(verticalSpeed(), 0, 1) << "that is no pressure";
    EXPECT_EQ(warning(ISensorData::OUTSIDE_PRESSURE), MAYBE_WRONG);
}

TEST_F(GDL90FlightDataTest, CorrectsTheAltitudeBySatellite) {
    OwnShipGeoAltGDL90Message geometric;
    geometric.altitude = 6240.78;
    const auto measure = [&](double seconds = 1) {
        now += seconds;
        receive(geometric);
        update();
        return altitude();
    };
    EXPECT_EQ(measure(), 6240.78);
    EXPECT_EQ(warning(ISensorData::ALTITUDE), MAYBE_WRONG) << "where is it?";

    receive(ownShip(1, 0));
    update();
    const double corrected = calcMSLFromWGS84Ellipsoid(6240.78, -10, 48);
    // The two heights must differ clearly here, or the checks couldn't tell a corrected altitude
    // from an uncorrected one.
    ASSERT_GT(std::abs(corrected - 6240.78), 10);
    EXPECT_EQ(measure(), corrected);
    EXPECT_EQ(warning(ISensorData::ALTITUDE), GOOD);
    // After 10 s the position is out of date, but the last known one still serves for the
    // correction.
    EXPECT_EQ(measure(10), corrected) << "the position is lost";

    trim.altitude = GDL90Trim::MSL;
    EXPECT_EQ(measure(), 6240.78);

    // After this message Auto takes the altitude as already above sea level and leaves it alone.
    // Setting WGS84Ellipsoid overrules that. data refers to trim, so a change works from the next
    // update on.
    receive(FFIdMessage());
    trim.altitude = GDL90Trim::Auto;
    EXPECT_EQ(measure(), 6240.78);
    trim.altitude = GDL90Trim::WGS84Ellipsoid;
    EXPECT_EQ(measure(), corrected);
    const std::uint32_t measured = get<Altitude_Data>(ISensorData::ALTITUDE).timeStamp;
    update(5);
    EXPECT_EQ(warning(ISensorData::ALTITUDE), MAYBE_WRONG);
    EXPECT_EQ(get<Altitude_Data>(ISensorData::ALTITUDE).timeStamp, measured);

    start(GDL90Flavor::Levil);
    measure();
    EXPECT_EQ(warning(ISensorData::ALTITUDE), WRONG);
}

TEST_F(GDL90FlightDataTest, KnowsTheGreatestAngleOfAttack) {
    struct Case {
        float clean, dirty, greatest;
    };
    // The clean angle counts if it is above 0, then the dirty one, else 17: {12, 15} gives 12 and
    // {0, 15} gives 15. Both 0 and -1 mean that nothing is set. Each case needs a new start, as
    // the message time is 1 every time.
    for (const Case& c :
         {Case{-1, -1, 17}, Case{0, 0, 17}, Case{12, 15, 12}, Case{12, -1, 12}, Case{0, 15, 15}}) {
        start(GDL90Flavor::Talos);
        auto message = talos<TalosAoAMessage>(1);
        message.AoA = 5;
        message.cleanAoA = c.clean;
        message.dirtyAoA = c.dirty;
        receive(message);
        update();
        const auto& angle = get<AngleOfAttack_Data>(ISensorData::ANGLE_OF_ATTACK);
        EXPECT_EQ(angle.maxAngle, c.greatest) << c.clean << " " << c.dirty;
        EXPECT_EQ(angle.angle, 5);
        EXPECT_EQ(angle.unit, AngleOfAttack_Data::DEGREES);
    }
}

TEST_F(GDL90FlightDataTest, MakesAFixOfALevilsMessages) {
    start(GDL90Flavor::Levil);
    LevilGPSStatus status;
    status.numSats = 9;
    receive(status);
    update();
    // A number of satellites alone makes no fix.
    EXPECT_EQ(warning(ISensorData::GPS), WRONG);

    receive(ownShip(0, 0));
    update();
    const auto& gps = get<GPS_Data>(ISensorData::GPS);
    EXPECT_EQ(gps.fixQuality, 0) << "without a track";

    OwnShipGeoAltGDL90Message geometric;
    geometric.altitude = 500;
    receive(geometric);
    receive(ownShip(1, 90));
    // Otherwise the 500 would be corrected for the position and not come out unchanged.
    trim.altitude = GDL90Trim::MSL;
    update();
    EXPECT_TRUE(gps.positionAvailable && gps.altitudeAvailable && gps.speedAvailable && gps.trackAvailable);
    EXPECT_EQ(gps.fixQuality, 1);
    // The message says -10; the record counts longitudes from 0 to 360.
    EXPECT_EQ(gps.longitude, 350);
    EXPECT_EQ(gps.latitude, 48);
    EXPECT_EQ(gps.altitude, 500);
    EXPECT_EQ(gps.groundSpeed, 100);
    EXPECT_EQ(gps.groundTrack, 90);
    EXPECT_EQ(gps.satellites, 9);
    EXPECT_EQ(warning(ISensorData::GPS), GOOD);

    // Position and altitude go on, but this report has neither speed nor track. The fix must not
    // pass off the older ones as its own.
    auto standing = ownShip(0, 0);
    standing.velocityAvailable = false;
    receive(standing);
    update();
    EXPECT_TRUE(gps.positionAvailable && gps.altitudeAvailable);
    EXPECT_FALSE(gps.speedAvailable || gps.trackAvailable) << "these are only held";
    update(5);
    EXPECT_EQ(warning(ISensorData::GPS), MAYBE_WRONG);
}

TEST_F(GDL90FlightDataTest, DoesNotTakeZeroForAPosition) {
    auto message = ownShip(1, 90);
    // So small a latitude counts as zero, and the position is refused whatever the longitude. The
    // speed in the same message is still used.
    message.pos.latitude = 0.000000005;
    receive(message);
    update();
    EXPECT_EQ(warning(ISensorData::POSITION), WRONG);
    EXPECT_EQ(warning(ISensorData::GROUND_SPEED), GOOD);

    start(GDL90Flavor::Talos);
    receive(ownShip(1, 90));
    // This message takes precedence over the own-ship report: without a fix, position, speed and
    // track of that report aren't used either. The GPS record is GOOD all the same, because it is
    // current in saying that there is no fix.
    receive(talos<TalosGPSMessage>(1));  // without a fix
    update();
    for (const auto type : {ISensorData::POSITION, ISensorData::GROUND_SPEED, ISensorData::HEADING})
        EXPECT_EQ(warning(type), WRONG) << type;
    EXPECT_EQ(warning(ISensorData::GPS), GOOD);
    EXPECT_EQ(get<GPS_Data>(ISensorData::GPS).fixQuality, 0);
}

TEST_F(GDL90FlightDataTest, KeepsTheLoadOfASilentAccelerometer) {
    StratuxAHRSMessage ahrs;
    ahrs.gLoad = 2 * 9.81;
    ahrs.gLoadValid = ahrs.slipSkidValid = true;
    receive(ahrs);
    update();
    const auto& acceleration = get<Acceleration_Data>(ISensorData::ACCELERATION);
    // The load is passed on with its sign reversed and otherwise unchanged.
    EXPECT_EQ(acceleration.Y, -2 * 9.81);
    EXPECT_EQ(warning(ISensorData::ACCELERATION), GOOD);
    const std::uint32_t measured = acceleration.timeStamp;
    // After 2 s without a message the value and its time are kept, but the warning tells that they
    // are old and the record doesn't count as new.
    update(2);
    EXPECT_EQ(acceleration.timeStamp, measured);
    EXPECT_EQ(acceleration.Y, -2 * 9.81);
    EXPECT_EQ(warning(ISensorData::ACCELERATION), MAYBE_WRONG);
    EXPECT_FALSE(records->isNew(ISensorData::ACCELERATION));
}

}  // namespace
