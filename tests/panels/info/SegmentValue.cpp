/*
 * Feeds measurements and route data to single display values and checks their text, label and
 * trust. The fixture's flight supplies the sensors and lets time pass, while TestNavigation stands
 * for the route with fields that a test sets directly. A value is built fresh for each check and
 * updated before its text or label is read, so what one check saw cannot leak into the next
 * through the value. Trust tells missing, old and doubtful data from good, and a text may stay
 * readable although its trust has dropped.
 */
#include "panels/info/SegmentValue.h"

#include "panels/instruments/InstrumentWindow.h"
#include "panels/instruments/TestNavigation.h"
#include "sensors/records/Altitude_Data.h"
#include "sensors/records/GPS_Data.h"
#include "sensors/records/GroundSpeed_Data.h"
#include "sensors/records/Heading_Data.h"
#include "sensors/records/Position_Data.h"
#include "sensors/records/Pressure_Data.h"
#include "sensors/records/Temperature_Data.h"

class SegmentValues : public InstrumentWindow {
protected:
    SegmentValues() { setUnits(true); }

    // The converter is overwritten in place, so the context keeps the same object and values built
    // later use the new units.
    void setUnits(bool aviation) { *context.unitConverter = units::UnitConverter(aviation); }

    // Gives a complete fix for 3 November 2026 at 48.5 north and 11.25 west with nine satellites.
    // The time is stored unchecked, so that a test can pass an impossible one.
    static GPS_Data getFix(int hours, int minutes, int seconds) {
        GPS_Data fix;
        fix.timeAvailable = fix.dateAvailable = fix.positionAvailable = true;
        std::tie(fix.hours, fix.minutes, fix.seconds) = std::tuple(hours, minutes, seconds);
        std::tie(fix.day, fix.month, fix.year) = std::tuple(3, 11, 26);
        std::tie(fix.latitude, fix.longitude, fix.satellites) = std::tuple(48.5, -11.25, 9);
        return fix;
    }

    void expect(SegmentValue::Type type, const std::wstring& text, Trust trust = Trust::Good) {
        SegmentValue value(context, navigation, type);
        EXPECT_EQ(value.update(), trust) << type;
        EXPECT_EQ(value.getText(), text) << type;
    }
    void expectLabel(SegmentValue::Type type, const std::wstring& label) {
        const TestNavigation noRoute;
        SegmentValue value(context, noRoute, type);
        value.update();
        EXPECT_EQ(value.getLabel(), label) << type;
    }

    TestNavigation navigation;
};

TEST_F(SegmentValues, SayWhenThereIsNone) {
    for (int type = 0; type < SegmentValue::typeCount; ++type) {
        if (type == SegmentValue::UTC) continue;  // the computer's
        // Without data these two show a dash and the others n/A.
        const bool isCount = type == SegmentValue::NEXTWPT || type == SegmentValue::SATCOUNT;
        expect(SegmentValue::Type(type), isCount ? L"-" : L"n/A", Trust::None);
        const TestNavigation noRoute;
        SegmentValue value(context, noRoute, SegmentValue::Type(type));
        EXPECT_EQ(value.update(), Trust::None);
    }
}

TEST_F(SegmentValues, AreInTheUnitsOfTheUser) {
    // Rounding comes after the choice of units and must not spoil the text: 359.6 reads 360° and
    // not 0°, and -0.2 °C reads 0 without a minus sign.
    flight.measure(Heading_Data(359.6, 0));
    flight.measure(GroundSpeed_Data(99.5, 0));
    flight.measure(Altitude_Data(1000, 0));
    flight.measure(Pressure_Data(1013.25, true, 0));
    flight.measure(Pressure_Data(900, false, 0));
    flight.measure(Temperature_Data(20, true, 0));
    flight.measure(Temperature_Data(-0.2, false, 0));
    flight.measure(Position_Data());
    navigation.length = 10;
    // Height above ground is rounded to tens: 1000 - 237 = 763 m reads 760, and the same height,
    // 2503 ft, reads 2500.
    navigation.terrainElevation = 237;
    // Speed and distance start out in knots and nautical miles: 99.5 kt is 184.3 km/h and reads
    // 184, and 10 NM is 18.52 km and reads 19.
    const struct {
        SegmentValue::Type type;
        const wchar_t *aviation, *metric;
    } cases[] = {
        {SegmentValue::HEADING, L"360°", L"360°"},
        {SegmentValue::GROUNDSPEED, L"100", L"184"},
        {SegmentValue::ALTITUDE, L"3281", L"1000"},
        {SegmentValue::ALTITUDE_AGL, L"2500", L"760"},
        {SegmentValue::PRESSURE_INSIDE, L"29.92", L"1013"},
        {SegmentValue::PRESSURE_OUTSIDE, L"26.58", L"900"},
        {SegmentValue::PRESSURE_ALTITUDE_INSIDE, L"0", L"0"},
        {SegmentValue::TEMPERATURE_INSIDE, L"68", L"20"},
        {SegmentValue::TEMPERATURE_OUTSIDE, L"32", L"0"},
        {SegmentValue::DISTANCE, L"10", L"19"},
    };
    for (const auto& [type, aviation, metric] : cases) {
        setUnits(true);
        expect(type, aviation);
        setUnits(false);
        expect(type, metric);
    }
}

TEST_F(SegmentValues, TakeThePressureAltitudeFromOutsideOnlyWithoutAnInsidePressure) {
    flight.measure(Pressure_Data(900, false, 0));
    expect(SegmentValue::PRESSURE_ALTITUDE_INSIDE, L"3244");
    flight.measure(Pressure_Data(1013.25, true, 0));
    expect(SegmentValue::PRESSURE_ALTITUDE_INSIDE, L"0");
    // Both pressures are old by now, yet the inside one stays in use. Falling back to the outside
    // one would make the text jump to 3244.
    flight.pass(10);
    expect(SegmentValue::PRESSURE_ALTITUDE_INSIDE, L"0", Trust::Old);
}

TEST_F(SegmentValues, TellWhereTheRouteLeads) {
    navigation.bearing = 359.6;
    navigation.ete = 3725;
    navigation.target = L"EDDM";
    // The route already has a bearing, but without a measured position there is no place to take
    // it from.
    expect(SegmentValue::BEARING, L"n/A", Trust::None);  // from where?
    flight.measure(Position_Data());
    expect(SegmentValue::BEARING, L"360°");
    expect(SegmentValue::NEXTWPT, L"EDDM");
    expect(SegmentValue::ETE, L"01:02:05");
    // Hours are not wrapped at a day: 360000 s is exactly 100 h. The 3725 s before were 3600 + 2 x
    // 60 + 5.
    navigation.ete = 360000;
    expect(SegmentValue::ETE, L"100:00:00");

    flight.sensor->isUsable = true;
    flight.measure(getFix(23, 30, 0));
    // An hour after 23:30 is past midnight, so the time of arrival wraps to 00:30.
    navigation.ete = 3600;
    expect(SegmentValue::ETA, L"00:30:00");
    // The clock runs on while the time en route stays at 3600 s, so the arrival moves by the same
    // ten seconds.
    flight.pass(10);
    expect(SegmentValue::ETA, L"00:30:10", Trust::Old);
    expect(SegmentValue::BEARING, L"360°", Trust::Old);

    // In seconds these minutes would overflow a 32-bit integer. The fix must be ignored, which
    // leaves the arrival as it was.
    flight.measure(getFix(0, -2000000000, 0));
    expect(SegmentValue::ETA, L"00:30:10", Trust::Old);
}

TEST_F(SegmentValues, DoubtTheComputersClock) {
    navigation.ete = 60;
    flight.measure(Position_Data());
    // The text is not compared, as it depends on the clock of the machine that runs the test.
    for (const auto type : {SegmentValue::UTC, SegmentValue::ETA})
        EXPECT_EQ(SegmentValue(context, navigation, type).update(), Trust::Doubtful) << type;
    flight.measure(getFix(9, 5, 7));
    expect(SegmentValue::UTC, L"09:05:07");
    expect(SegmentValue::ETA, L"09:06:07");
}

TEST_F(SegmentValues, NeedNoFixForWhatTheReceiverKnowsAnyway) {
    flight.measure(getFix(9, 5, 7));
    expect(SegmentValue::POSITION, L"48° 30' N\n11° 15' W");
    expect(SegmentValue::DATE, L"11/03/26");
    expect(SegmentValue::UTC, L"09:05:07");

    // The warning takes away the position and casts doubt on the satellite count, but the time
    // stays good and even runs on by itself after the receiver falls silent.
    flight.sensor->warnings[ISensorData::GPS] = ISensor::WRONG;
    expect(SegmentValue::POSITION, L"n/A", Trust::None);
    expect(SegmentValue::SATCOUNT, L"9", Trust::Doubtful);
    expect(SegmentValue::UTC, L"09:05:07");
    flight.pass(10);
    expect(SegmentValue::SATCOUNT, L"9", Trust::Old);
    expect(SegmentValue::UTC, L"09:05:17");

    // GPS time begins on 6 January 1980, so a receiver that reports 32 seconds after it is
    // counting from there and does not know the date yet. The date is then withheld and the time
    // doubted.
    GPS_Data counting = getFix(0, 0, 32);
    std::tie(counting.day, counting.month, counting.year) = std::tuple(6, 1, 80);
    flight.measure(counting);
    expect(SegmentValue::DATE, L"n/A", Trust::None);
    EXPECT_EQ(SegmentValue(context, navigation, SegmentValue::UTC).update(), Trust::Doubtful);
}

TEST_F(SegmentValues, AreNeverMadeOfMarkers) {
    // Records without a reading, and a heading that is not a number, must not come out as figures.
    // The altitude is real, but height above ground also needs the terrain, which the route lacks
    // here.
    flight.measure(Temperature_Data());
    flight.measure(Pressure_Data());
    flight.measure(Heading_Data(std::nan(""), 0));
    flight.measure(Altitude_Data(1000, 0));
    for (const auto type :
         {SegmentValue::TEMPERATURE_INSIDE, SegmentValue::PRESSURE_INSIDE,
          SegmentValue::PRESSURE_ALTITUDE_INSIDE, SegmentValue::HEADING, SegmentValue::ALTITUDE_AGL})
        expect(type, L"n/A", Trust::None);
}

TEST_F(SegmentValues, TakeNothingFromAReceiverThatWasNeverHeard) {
    // The record is added to the sensor and filled through the reference, but never measured. Its
    // 99 satellites must therefore not show up.
    GPS_Data& fix = flight.sensor->add(GPS_Data());
    fix.timeAvailable = true;
    fix.satellites = 99;
    flight.pass(0.1);
    expect(SegmentValue::SATCOUNT, L"-", Trust::None);

    // The variables start uninitialised, so the call has to write all three even though the
    // receiver offers nothing.
    int hours, minutes, seconds;
    flight.sensors.getUTCTime(hours, minutes, seconds);
    EXPECT_GE(std::min({hours, minutes, seconds}), 0) << "the computer's";
}

TEST_F(SegmentValues, AreLabelled) {
    expectLabel(SegmentValue::ALTITUDE_AGL, L"Alt AGL:");
    expectLabel(SegmentValue::PRESSURE_INSIDE, L"P [Hg]");
    setUnits(false);
    expectLabel(SegmentValue::PRESSURE_OUTSIDE, L"P [mbar]");
}

class NarrowSegmentValues : public RunningProgram {
protected:
    // The label depends on the window: at 480 x 800 the type that is labelled "Alt AGL:" elsewhere
    // becomes "AGL:".
    NarrowSegmentValues() : RunningProgram({480, 800}) {}
};

TEST_F(NarrowSegmentValues, HaveShortLabels) {
    const TestNavigation noRoute;
    SegmentValue value(context, noRoute, SegmentValue::ALTITUDE_AGL);
    value.update();
    EXPECT_EQ(value.getLabel(), L"AGL:");
}

TEST(SegmentType, IsReadByName) {
    // Starting from another type shows that the name was really read. After that, unknown names,
    // wrong case and a mere beginning of a name must leave the variable untouched.
    SegmentValue::Type type = SegmentValue::UTC;
    SegmentValue::readType("ALTITUDE_AGL", type);
    EXPECT_EQ(type, 17);
    for (const char* unknown : {"", "utc", "ALTITUDE_"}) {
        SegmentValue::readType(unknown, type);
        EXPECT_EQ(type, 17);
    }
}
