/*
 * Checks the speed indicator from the scale of its dial to the drawn needle.
 * SpeedIndicatorFactory::getDial() takes the speeds of an aircraft, inUnit() converts and rounds
 * them, and getAngle() places a speed on the result. The tests of getSpeed() settle whether
 * airspeed or ground speed is shown and how far it is trusted. The window tests compare pixels
 * with angles from a scale they compute themselves.
 */
#include "panels/instruments/SpeedIndicator.h"

#include <limits>
#include <set>

#include "aircraft/AircraftManager.h"
#include "panels/instruments/InstrumentWindow.h"
#include "sensors/records/AirSpeed_Data.h"
#include "sensors/records/GroundSpeed_Data.h"
#include "sensors/records/Position_Data.h"

using namespace irr;

TEST(SpeedDial, SpreadsTheSpeedsOfTheAircraft) {
    Aircraft standard;
    standard.Vso = 45;
    // The lower end is rounded down to a ten, from 45 to 40.
    const SpeedDial dial = SpeedIndicatorFactory::getDial(&standard).inUnit(1);
    EXPECT_EQ(dial.min, 40);
    EXPECT_EQ(dial.max, 210);
    const SpeedDial metric = SpeedIndicatorFactory::getDial(&standard).inUnit(1.852);
    EXPECT_EQ(metric.yellowEnd, 370);
    EXPECT_EQ(metric.max, 380);

    // The scale from 50 to 210 covers 20 to 340 degrees, so 130, halfway, is at 20 + 160 = 180.
    // With an exponent of 2 the half becomes a quarter, and 20 + 80 = 100. Below the scale the
    // needle sinks evenly to 0 at rest, 25 being at 10, and above it the needle stops at 355.
    const struct {
        double speed, angle, angleOfCrowded;
    } cases[] = {{-10, 0, 0},     {0, 0, 0},       {25, 10, 10},   {50, 20, 20},
                 {130, 180, 100}, {210, 340, 340}, {400, 355, 355}};
    SpeedDial unknown = SpeedIndicatorFactory::getDial(nullptr).inUnit(1);
    SpeedDial crowded = unknown;
    crowded.exponent = 2;
    for (const auto& [speed, angle, angleOfCrowded] : cases) {
        EXPECT_DOUBLE_EQ(unknown.getAngle(speed), angle) << speed;
        EXPECT_DOUBLE_EQ(crowded.getAngle(speed), angleOfCrowded) << speed;
    }
}

TEST(SpeedDial, HasRoundNumbersInSmallUnits) {
    const SpeedDial dial = SpeedIndicatorFactory::getDial(nullptr).inUnit(
        units::UnitConverter::speedFactors[units::FT_PER_MIN][units::KNOTS]);
    // A knot is about 101 feet per minute, so the 50 knots at the lower end would be 5063; the
    // dial rounds more coarsely when numbers are large.
    EXPECT_EQ(dial.min, 5000);
    EXPECT_EQ(dial.max, 21000);
    EXPECT_EQ(dial.magnitude, 100);
}

TEST(SpeedDial, IsOfNoUseWithoutAScale) {
    SpeedDial dial = SpeedIndicatorFactory::getDial(nullptr).inUnit(1);
    EXPECT_TRUE(dial.isReadable());
    dial.exponent = 0;  // what a section without the setting gives
    // Any fraction to the power of 0 is 1, so 60 lands at the end of the scale like the other
    // speeds on it. isReadable() lets the instrument notice this.
    EXPECT_EQ(dial.getAngle(60), 340);
    EXPECT_FALSE(dial.isReadable());

    Aircraft unfinished;
    // With a top speed of 0 the scale would end before it begins, which must not lead to a
    // division by zero or a negative span.
    unfinished.Vne = 0;
    dial = SpeedIndicatorFactory::getDial(&unfinished).inUnit(1);
    EXPECT_EQ(dial.getAngle(60), 340);
    EXPECT_FALSE(dial.isReadable());
}

TEST(SpeedDial, SurvivesMistypedSpeeds) {
    Aircraft mistyped;
    // The scale normally ends a little above this speed, and above the largest int there is no
    // room left. The end must still be a multiple of the magnitude.
    mistyped.Vne = std::numeric_limits<int>::max();
    const SpeedDial dial = SpeedIndicatorFactory::getDial(&mistyped).inUnit(1);
    EXPECT_TRUE(dial.isReadable());
    EXPECT_EQ(dial.max % dial.magnitude, 0);
}

TEST(Speed, IsOverGroundOnlyWithoutAnAirspeed) {
    const units::UnitConverter unitConverter(true);
    Flight flight(unitConverter);
    const auto expectSpeed = [&](Trust trust, double knots, bool overGround) {
        const SpeedIndicator::Speed speed = SpeedIndicator::getSpeed(flight.sensors);
        EXPECT_EQ(speed.trust, trust);
        EXPECT_EQ(speed.knots, knots);
        EXPECT_EQ(speed.overGround, overGround);
    };
    expectSpeed(Trust::None, 0, false);
    // This record is added without a time stamp or a speed. It must not count as an airspeed of
    // zero and hide the ground speed.
    flight.sensor->add(AirSpeed_Data());
    flight.measure(GroundSpeed_Data(90, 0));
    expectSpeed(Trust::Good, 90, true);

    // A measured airspeed goes first even when it is zero, and even when a warning makes it
    // doubtful while the ground speed is good.
    flight.measure(AirSpeed_Data(0, 0));
    expectSpeed(Trust::Good, 0, false);
    flight.sensor->warnings[ISensorData::AIR_SPEED] = ISensor::MAYBE_WRONG;
    expectSpeed(Trust::Doubtful, 0, false);

    // After four seconds the airspeed is too old, so a fresh ground speed replaces it. When both
    // are old, the indicator goes back to the airspeed and reports it as old.
    flight.pass(4);
    flight.measure(GroundSpeed_Data(95, 0));
    expectSpeed(Trust::Good, 95, true);
    flight.pass(4);
    expectSpeed(Trust::Old, 0, false);
}

TEST(Speed, IsOverGroundWhileAFlightIsPlanned) {
    const units::UnitConverter unitConverter(true);
    Flight flight(unitConverter);
    IniFile placeholderOnly;
    // A count of 1 leaves room only for sensor 0, without the test sensor that Flight loads as
    // number 1.
    placeholderOnly.set("", "SensorCount", "1");
    flight.sensors.loadSensorSettingsFromIni(placeholderOnly);
    ISensor& placeholder = *flight.sensors.getDefaultSensor(ISensorData::POSITION);
    // The position is written straight into the placeholder's own record, as no sensor measures
    // here.
    dynamic_cast<Position_Data*>(placeholder.getData(ISensorData::POSITION))->longitude = 11;
    const SpeedIndicator::Speed speed = SpeedIndicator::getSpeed(flight.sensors);
    EXPECT_EQ(speed.trust, Trust::Doubtful);
    EXPECT_TRUE(speed.overGround) << "nobody has measured the airspeed of zero";
}

class SpeedIndicatorWindow : public InstrumentWindow {
protected:
    std::unique_ptr<IPanel> create(const char* settings) {
        IniFile ini;
        ini.setFromString(settings);
        // The factory ends with this method, so the panel has to draw without it.
        SpeedIndicatorFactory factory(context);
        factory.loadSetupFromIni(ini, "P3");
        return factory.Create();
    }
    bool isWhite(double radii, double degrees) {
        const video::SColor colour = at(radii, degrees);
        return std::min({colour.getRed(), colour.getGreen(), colour.getBlue()}) > 200;
    }
};

TEST_F(SpeedIndicatorWindow, PointsAtItsOwnScale) {
    const auto indicator = create("[P3]\nspeedFallOff = 1.0\ndeltaDesc = 20\n");
    // The expected angles come from a scale built here, which fits only because speedFallOff = 1.0
    // in the settings is also the exponent that getDial() gives.
    const SpeedDial scale = SpeedIndicatorFactory::getDial(context.aircraftManager->getAircraft(0)).inUnit(1);
    EXPECT_EQ(scale.min, 40);
    flight.measure(AirSpeed_Data(130, 0));
    draw(*indicator, dial);
    EXPECT_TRUE(isWhite(0.4, scale.getAngle(130)));
    EXPECT_FALSE(isWhite(0.4, 0));

    EXPECT_TRUE(isWhite(0.8, 20)) << "the lowest speed is right of the top, not of the bottom";
    EXPECT_TRUE(isWhite(0.8, 340));
    EXPECT_FALSE(isWhite(0.8, 0));
    EXPECT_FALSE(isWhite(0.8, 10));
    const auto isBand = [&](double speed, video::SColor color) {
        return isNear(at(0.93, scale.getAngle(speed)), color);
    };
    EXPECT_TRUE(isBand(200, 0xFFC80028)) << "never exceed";
    // Speeds ending in 2.5 lie between the ticks, so the colour of the band itself is read.
    EXPECT_TRUE(isBand(172.5, 0xFFFFE11F));
    EXPECT_TRUE(isBand(112.5, 0xFF007D32));
    EXPECT_TRUE(isWhite(0.82, scale.getAngle(72.5)));
    for (int speed = 60; speed <= 190; speed += 10)
        EXPECT_LT(at(0.92, scale.getAngle(speed)).getAverage(), 60) << "no tick at " << speed;
}

TEST_F(SpeedIndicatorWindow, SpacesItsFiguresEvenly) {
    SpeedDial metric = SpeedIndicatorFactory::getDial(nullptr).inUnit(1.852);
    metric.exponent = 1;
    metric.labelStep = 20;
    std::set<int> steps;
    // On small dials the figures would overlap, so getLabels() has to widen the step for the whole
    // scale instead of dropping single figures. The set collects the steps to prove that the sizes
    // cover both the wanted 20 and the doubled 40.
    for (int size = 100; size <= 1000; size += 20) {
        const auto labels = metric.getLabels(*window.gui.getSkin()->getFont(), size);
        ASSERT_GE(labels.size(), 2u);
        const int step = labels[1].speed - labels[0].speed;
        for (std::size_t i = 1; i < labels.size(); ++i) {
            EXPECT_EQ(labels[i].speed - labels[i - 1].speed, step) << size;
            EXPECT_FALSE(labels[i].place.isRectCollided(labels[i - 1].place)) << size;
        }
        steps.insert(step);
    }
    EXPECT_TRUE(steps.contains(20) && steps.contains(40));
}

TEST_F(SpeedIndicatorWindow, NeverPointsAtAnUnreadableScale) {
    // Without the section the exponent is 0 and the scale unreadable. Though the airspeed is good,
    // there must be a red cross and no needle at 340, where getAngle() would put it.
    const auto indicator = create("");
    flight.measure(AirSpeed_Data(130, 0));
    draw(*indicator, dial);
    EXPECT_FALSE(isWhite(0.4, 340));
    EXPECT_TRUE(isNear(at(0, 0), 0xFFFF1E1E));
}

TEST_F(SpeedIndicatorWindow, IsSetUpInAForm) {
    SpeedIndicatorFactory factory(context);
    IniFile ini;
    tapInDialog({L"Ok"});
    EXPECT_TRUE(factory.setup(ini, "P3"));
    EXPECT_EQ(ini.get("P3", "speedFallOff"), "1.0");
    EXPECT_EQ(ini.get("P3", "deltaDesc"), "20");
    EXPECT_EQ(ini.get("P3", "SensorCount"), "0");
    // After Cancel setup() returns false and the settings of the form stay unwritten, but the
    // sensor count is there all the same.
    tapInDialog({L"Cancel"});
    EXPECT_FALSE(factory.setup(ini, "P4"));
    EXPECT_EQ(ini.get("P4", "speedFallOff"), "");
    EXPECT_EQ(ini.get("P4", "SensorCount"), "0");
}
