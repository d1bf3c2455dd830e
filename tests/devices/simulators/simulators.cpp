/*
 * Delivers handmade datagrams to the X-Plane and FlightGear sensors and checks the records that
 * come out. Each fixture owns one sensor, which keeps its state through a test, so later datagrams
 * meet what earlier ones have left. The tests move nowMs forward before they deliver, since turn
 * rates and warnings depend on the time that has passed. Besides plain values they send wrong
 * lengths, values that are no numbers and randomly damaged bytes.
 */
#include <limits>
#include <random>

#include "devices/SensorBench.h"
#include "devices/simulators/FlightGearSensor.h"
#include "devices/simulators/XPlaneSensor.h"
#include "devices/simulators/datagrams.h"
#include "sensors/records/Acceleration_Data.h"
#include "sensors/records/GPS_Data.h"
#include "sensors/records/Heading_Data.h"
#include "sensors/records/TurnRate_Data.h"

using enum ISensorData::Type;

// A float, as X-Plane's rows carry floats. The FlightGear test widens it to a double.
constexpr float notANumber = std::numeric_limits<float>::quiet_NaN();

class XPlane : public SensorBench {
protected:
    // Lets 100 ms pass before each datagram. A failing ASSERT leaves only this helper, not the
    // test that called it.
    void take(const std::vector<XPlaneRow>& rows) {
        nowMs += 100;
        ASSERT_TRUE(deliver(sensor, makeXPlaneDatagram(rows)));
    }
    const auto& getTargets() { return get<Traffic_Data>(sensor, TRAFFIC).targets; }

    XPlaneSensor sensor{host, sensors, port, clock};
};

TEST_F(XPlane, RenewsTheRecordsOfEachRow) {
    // Each case is a row with the types of the records that it has to renew, for example 7,
    // VERTICAL_SPEED, for row 21. The order matters: the bad rows at the end must not spoil what
    // the good ones have left. A bad value costs only the records that need it, so row 3 without
    // its first number still renews 0 and 6, but not 9.
    const std::pair<XPlaneRow, std::vector<int>> cases[] = {
        {{1, {0, 0, 0, 0, 0, 13.5125f}}, {0}},
        {{3, {100, 0, 0, 110}}, {0, 6, 9}},
        {{6, {29.92f, 0, -5}}, {10, 11, 12, 13}},
        {{16, {}}, {8}},
        {{17, {0, 0, 90}}, {0, 1, 2}},
        {{18, {0, 0, 0, 0, 0, 0, 0, 45}}, {3}},
        {{20, {47.5, 8.5, 1000}}, {0, 4, 5}},
        {{21, {}}, {7}},
        {{22, {}}, {15}},
        {{99, {}}, {16, 17}},
        {{2, {1, 1, 1}}, {}},
        {{1, {0, 0, 0, 0, 0, 1e30f}}, {}},
        {{3, {notANumber, 0, 0, 110}}, {0, 6}},
        {{16, {0, 0, notANumber}}, {}},
        {{20, {91, 8.5, notANumber}}, {}},
    };
    for (const auto& [row, types] : cases) {
        take({row});
        EXPECT_EQ(getNewTypes(sensor), types) << row.index;
    }

    const auto& fix = get<GPS_Data>(sensor, GPS);
    // 13.5125 hours are 13:30:45. A float holds them only roughly, hence the tolerance for the
    // seconds.
    EXPECT_EQ(std::tuple(fix.hours, fix.minutes, fix.year), std::tuple(13, 30, 2099));
    EXPECT_NEAR(fix.seconds + fix.milliseconds / 1000.0, 45, 0.01);
    // One record gathers the place from row 20, the speed from row 3 and the track from row 17.
    EXPECT_EQ(std::tuple(fix.latitude, fix.longitude, fix.groundSpeed, fix.groundTrack),
              std::tuple(47.5, 8.5, 110, 90));
    EXPECT_NEAR(fix.altitude, 304.8, 1e-9);
    // 29.92 inHg × 33.864.
    EXPECT_NEAR(get<Pressure_Data>(sensor, INSIDE_PRESSURE).pressure, 1013.2, 0.01);
    EXPECT_EQ(get<Temperature_Data>(sensor, OUTSIDE_TEMPERATURE).temperature, -5);
    EXPECT_NEAR(get<Acceleration_Data>(sensor, ACCELERATION).X, -9.81, 1e-6);
    // Fifteen datagrams have come, but the notice isn't repeated for each.
    EXPECT_EQ(host.notices.size(), 1U);
    EXPECT_FALSE(sensor.getData(RAW));
}

TEST_F(XPlane, TurnsDeflectionsIntoSignals) {
    // From -3 to 3 dots the 90 Hz amplitude rises from 0 to 1.24 while the other one falls from 1
    // to 0. In the middle both have half of their range.
    for (const auto& [dots, at90Hz, at150Hz] : {std::tuple(0.f, 0.62f, 0.5f), {-3, 0, 1}, {3, 1.24f, 0}}) {
        // The two deflections have opposite signs, so that a mix-up of localizer and glideslope
        // would show.
        take({{99, {0, 0, 0, 0, 0, dots, -dots}}});
        EXPECT_FLOAT_EQ(get<LocGs_Data>(sensor, LOCALIZER).amplitude90Hz, at90Hz);
        EXPECT_FLOAT_EQ(get<LocGs_Data>(sensor, LOCALIZER).amplitude150Hz, at150Hz);
        EXPECT_FLOAT_EQ(get<LocGs_Data>(sensor, GLIDESLOPE).amplitude150Hz, 1 - at150Hz);
    }
}

TEST_F(XPlane, TakesDatagramsOfWrongLengthOnlyAsASignOfLife) {
    const std::string good = makeXPlaneDatagram(std::vector<XPlaneRow>(20, {20, {47.5, 8.5, 1000}}));
    // 5 bytes are the header alone, 40 end one byte before the first row does (5 + 36 = 41), and
    // 600 end within the seventeenth row.
    for (const std::size_t size : {5, 40, 600}) {
        // After a second of silence the position counts as wrong again, so each size has to prove
        // anew that it is a sign of life.
        nowMs += 1000;
        EXPECT_EQ(sensor.getWarning(POSITION), ISensor::WRONG);
        ASSERT_TRUE(deliver(sensor, good.substr(0, size)));
        EXPECT_TRUE(getNewTypes(sensor).empty()) << size;
        EXPECT_EQ(sensor.getWarning(POSITION), ISensor::GOOD);
    }
}

TEST_F(XPlane, TakesAsManyRowsAsTheUserHasTicked) {
    // Row 2 renews nothing. The one row that does stands behind 133 of them, at the end of 4829
    // bytes, and is lost if the sensor reads less than the whole datagram.
    std::vector<XPlaneRow> rows(133, {2, {}});
    rows.push_back({21, {}});
    take(rows);
    EXPECT_EQ(getNewTypes(sensor), std::vector<int>{VERTICAL_SPEED});
}

TEST_F(XPlane, FindsTheTracksOfTrafficAlsoAcrossNorth) {
    for (int step = 0; step < 20; ++step) {
        // The zigzag lets the first target's track swing about one degree to either side of north.
        // A plain mean of 1 and 359 would be 180.
        const float way = 0.01f * static_cast<float>(step), zigzag = 0.0003f * static_cast<float>(step % 2);
        // The rows hold latitudes, longitudes and altitudes, with one place for each aircraft.
        // Target 1 flies north and target 2 west.
        take({{22, {47, 47 + way, 1 + zigzag}}, {23, {8, 8 + zigzag, -8 - way}}, {24, {0, 123.5f, -123.5f}}});
        if (step == 0) {
            // A single position gives no direction yet, and -360 can't be mistaken for a track.
            EXPECT_EQ(getTargets().at(1).track, -360);
        }
    }
    ASSERT_EQ(getTargets().size(), 3U);
    EXPECT_FALSE(getTargets().contains(0)) << "the user's own aircraft";
    // A track just below 360 is as good as one just above 0.
    EXPECT_NEAR(Angle180(getTargets().at(1).track), 0, 1);
    EXPECT_NEAR(getTargets().at(2).track, 270, 1);
    // 123.5 is rounded away from zero, and so is -123.5 below.
    EXPECT_EQ(getTargets().at(1).altitude, 124);
    EXPECT_EQ(getTargets().at(2).altitude, -124);
    EXPECT_FALSE(getTargets().at(3).hasPosition());

    // Only the latitudes come this time. Target 2 keeps its position because its longitude is
    // still known from before.
    take({{22, {47, notANumber, 1}}});
    EXPECT_FALSE(getTargets().at(1).hasPosition()) << "the simulator no longer knows where it is";
    EXPECT_TRUE(getTargets().at(2).hasPosition());

    // A NaN has no integer value, so the altitude has to become the invalid one instead of being
    // converted.
    take({{24, {1, 2, 3, 4, 5, 6, 7, notANumber}}});
    ASSERT_EQ(getTargets().size(), 7U);
    EXPECT_EQ(getTargets().at(7).altitude, TrafficElement::invalidInt);
}

TEST_F(XPlane, KeepsItsValuesFiniteWhateverComes) {
    std::vector<XPlaneRow> rows;
    for (const int index : {1, 3, 6, 16, 17, 18, 20, 21, 22, 23, 24, 99})
        rows.push_back({index, {1, 2, 3, 4, 5, 6, 7, 8}});
    // The fixed seed makes a failure repeatable.
    std::mt19937 random(1);
    for (int i = 0; i < 1000; ++i) {
        std::string datagram = makeXPlaneDatagram(rows);
        // Overwrites up to 40 of the 437 bytes, the header's included. As the top byte of a float,
        // 0x7f makes a number beyond 1e38, an infinity or a NaN, which random bytes alone would
        // seldom do.
        for (int k = 0; k < 40; ++k) datagram[random() % datagram.size()] = k % 2 ? '\x7f' : char(random());
        nowMs += 36;
        ASSERT_TRUE(deliver(sensor, datagram));
        ASSERT_TRUE(std::isfinite(get<TurnRate_Data>(sensor, TURN_RATE).turnRate));
        for (const auto& [key, target] : getTargets()) ASSERT_TRUE(std::isfinite(target.track));
    }
}

class FlightGear : public SensorBench {
protected:
    FlightGearSensor sensor{host, sensors, port, clock};
};

TEST_F(FlightGear, FillsItsRecordsFromOneDatagram) {
    EXPECT_EQ(sensor.getWarning(GPS), ISensor::WRONG);
    const std::string datagram = makeFlightGearDatagram({.heading = 0.5,
                                                         .acc = {1, 2, 3},
                                                         .groundTrack = 30,
                                                         .latitude = -33.5,
                                                         .longitude = 151,
                                                         .temperature = 7,
                                                         .hour = 1,
                                                         .minute = 2,
                                                         .second = 3,
                                                         .day = 4,
                                                         .month = 5,
                                                         .year = 2026,
                                                         .pressure = 950});
    ASSERT_EQ(datagram.size(), 168U);
    ASSERT_TRUE(deliver(sensor, datagram));

    // The heading comes in radians: 0.5 × 180 / π.
    EXPECT_DOUBLE_EQ(get<Heading_Data>(sensor, HEADING).heading, 28.647889752800523);
    const auto& acceleration = get<Acceleration_Data>(sensor, ACCELERATION);
    // The record's X and Y are the second and third acceleration with their signs turned, its Z is
    // the first one.
    EXPECT_EQ(std::tuple(acceleration.X, acceleration.Y, acceleration.Z), std::tuple(-2, -3, 1));
    const auto& fix = get<GPS_Data>(sensor, GPS);
    EXPECT_EQ(std::tuple(fix.hours, fix.minutes, fix.seconds, fix.day, fix.month, fix.year),
              std::tuple(1, 2, 3, 4, 5, 2026));
    EXPECT_EQ(std::tuple(fix.latitude, fix.longitude, fix.groundTrack), std::tuple(-33.5, 151, 30));
    EXPECT_EQ(get<Pressure_Data>(sensor, OUTSIDE_PRESSURE).pressure, 950);
    EXPECT_EQ(get<Temperature_Data>(sensor, OUTSIDE_TEMPERATURE).temperature, 7);
    EXPECT_EQ(sensor.getWarning(GPS), ISensor::GOOD);
    EXPECT_FALSE(sensor.getData(TRAFFIC));
    EXPECT_EQ(host.notices.size(), 1U);

    // One byte too few or too many is enough to be refused.
    EXPECT_FALSE(FlightGearData::decode(datagram.substr(1)));
    EXPECT_FALSE(FlightGearData::decode(datagram + ' '));
}

TEST(FlightGearData, PrintsEveryField) {
    // Neighbouring fields have different values, so that two swapped ones would show.
    const FlightGearData data{1,  2,  3,  {4, 5, 6}, {7, 8, 9}, 10, 11, 12,   13,  14,
                              15, 16, 17, 18,        19,        24, 12, 2026, 950, 99.5};
    testing::internal::CaptureStdout();
    data.print();
    EXPECT_EQ(testing::internal::GetCapturedStdout(),
              "FlightGearData: Rotation: 1.000000, 2.000000, 3.000000\n"
              "Rate: 4.000000, 5.000000, 6.000000\nAcc: 7.000000, 8.000000, 9.000000\n"
              "Groundtrack: 10.000000\nGroundspeed: 11.000000\nAltitude: 12.000000\n"
              "latitude: 13.000000, longitude: 14.000000\nVertical Speed: 15.000000\nTemperature: 16.000000\n"
              "UTC: 17:18:19\nDate: 2026/12/24\nPressure: 950.000000\nKias: 99.500000\n");
}

TEST_F(FlightGear, TurnsAcrossNorthAndOverAValueThatIsNoNumber) {
    // From 359 to 3 degrees are 4 degrees in two seconds, as the NaN between them doesn't count.
    // That is again 2 degrees a second, like the first step.
    for (const double heading : {357., 359., double{notANumber}, 3.}) {
        nowMs += 1000;
        ASSERT_TRUE(deliver(sensor, makeFlightGearDatagram({.heading = heading / degreesPerRadian})));
    }
    EXPECT_NEAR(get<TurnRate_Data>(sensor, TURN_RATE).turnRate, 2, 0.01);
}
