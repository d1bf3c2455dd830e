/*
 * Draws lamps and judges them by the colour of one pixel. One kind sums up the state of the
 * sensors; the others show whether TestNavigation says that a quantity is kept. The fixture's
 * measure supplies fresh records, getColor redraws before it looks, and flight.pass lets the
 * records age. Taps go to processEvent, which returns false when the lamp has used them.
 */
#include "panels/instruments/WarningLamp.h"

#include "gui/CMBox.h"
#include "panels/instruments/InstrumentWindow.h"
#include "panels/instruments/TestNavigation.h"
#include "sensors/records/Altitude_Data.h"
#include "sensors/records/Attitude_Data.h"
#include "sensors/records/GroundSpeed_Data.h"
#include "sensors/records/Heading_Data.h"
#include "sensors/records/Position_Data.h"

using namespace irr;

class WarningLampWindow : public InstrumentWindow {
protected:
    // Has to be repeated after a long pass, since the lamps treat aged records as missing.
    void measure() {
        flight.measure(Attitude_Data());
        flight.measure(Heading_Data(0, 0));
        flight.measure(Altitude_Data(1000, 0));
        flight.measure(Position_Data());
        flight.measure(GroundSpeed_Data(100, 0));
    }

    // Reduces each channel to a digit in the order red, green, blue: (200, 180, 40) gives "110",
    // which is yellow. A mixture without a name is returned as its digits, so that a failed
    // comparison shows it.
    std::string getColor(IPanel& lamp) {
        draw(lamp, area);
        const video::SColor colour = window.pixel(150, 118);  // above the sign
        const auto isOn = [](u32 part) { return part > 150 ? "1" : "0"; };
        const std::string parts =
            std::string(isOn(colour.getRed())) + isOn(colour.getGreen()) + isOn(colour.getBlue());
        return parts == "010"   ? "green"
               : parts == "110" ? "yellow"
               : parts == "100" ? "red"
               : parts == "111" ? "white"
                                : parts;
    }

    // A square of the area's height, centred: 100 + (100 - 80) / 2 = 110.
    const core::recti area{100, 100, 200, 180};  // the lamp begins at 110
    TestNavigation navigation;
};

TEST_F(WarningLampWindow, ShowsTheWorstOfTheSensors) {
    WarningLamp lamp(context, navigation, WarningLamp::DEFAULTSENSORS);
    EXPECT_EQ(getColor(lamp), "red");
    measure();
    EXPECT_EQ(getColor(lamp), "green");
    flight.sensor->warnings[ISensorData::HEADING] = ISensor::MAYBE_WRONG;
    // No time goes by, so the records stay fresh and the warning alone changes the colour.
    flight.pass(0);
    EXPECT_EQ(getColor(lamp), "yellow");
    // Outranks the heading's milder warning, which is still set.
    flight.sensor->warnings[ISensorData::ATTITUDE] = ISensor::WRONG;
    flight.pass(0);
    EXPECT_EQ(getColor(lamp), "red");
    flight.sensor->warnings.clear();
    measure();
    EXPECT_EQ(getColor(lamp), "green");
    flight.pass(10);
    EXPECT_EQ(getColor(lamp), "red") << "the source has fallen silent";
}

TEST_F(WarningLampWindow, ShowsWhetherTheAircraftDoesAsTheProcedureDemands) {
    const struct {
        const char* name;
        INavigation::Quantity quantity;
    } types[] = {{"ALTITUDE", INavigation::Altitude},
                 {"COURSE", INavigation::Course},
                 {"SPEED", INavigation::GroundSpeed}};
    WarningLampFactory factory(context, navigation);
    for (const auto& [name, quantity] : types) {
        SCOPED_TRACE(name);
        IniFile ini;
        ini.set("P1", "Type", name);
        factory.loadSetupFromIni(ini, "P1");
        // A section without a type must leave the one from P1 in force.
        factory.loadSetupFromIni(ini, "without a type");
        const auto lamp = factory.Create();
        // Forgets the answer of the previous round.
        navigation.kept = {};
        measure();
        // White means unknown: the records are fresh, but the navigation has no answer.
        EXPECT_EQ(getColor(*lamp), "white");
        navigation.kept[quantity] = true;
        EXPECT_EQ(getColor(*lamp), "green");
        navigation.kept[quantity] = false;
        EXPECT_EQ(getColor(*lamp), "yellow");
        flight.pass(10);
        // The navigation still says false, but without fresh records that is worth nothing.
        EXPECT_EQ(getColor(*lamp), "white");
        // These lamps have no list to show and leave the tap to others.
        EXPECT_TRUE(lamp->processEvent(mouse(EMIE_LMOUSE_PRESSED_DOWN, 150, 140)));
    }
}

TEST_F(WarningLampWindow, ListsTheSensorsWhenTapped) {
    measure();
    flight.sensor->warnings[ISensorData::HEADING] = ISensor::MAYBE_WRONG;
    WarningLamp lamp(context, navigation, WarningLamp::DEFAULTSENSORS);
    // Before the first drawing the lamp has no place that could be hit.
    EXPECT_TRUE(lamp.processEvent(mouse(EMIE_LMOUSE_PRESSED_DOWN, 0, 0))) << "not drawn yet";
    draw(lamp, area);
    // One pixel to the left of the lamp; the next two events are on its edge, where pressing
    // counts and releasing does not.
    EXPECT_TRUE(lamp.processEvent(mouse(EMIE_LMOUSE_PRESSED_DOWN, 109, 100)));
    EXPECT_TRUE(lamp.processEvent(mouse(EMIE_LMOUSE_LEFT_UP, 110, 100)));
    EXPECT_FALSE(lamp.processEvent(mouse(EMIE_LMOUSE_PRESSED_DOWN, 110, 100)));
    // The ground speed was measured too, but is not among the sensors of this lamp.
    EXPECT_TRUE(
        findText(L"Sensor Details:\n\nSensor: \n-\nAttitude: high accuracy\nHeading: low accuracy\n"
                 L"Position: high accuracy\nAltitude: high accuracy"));
    tapText(L"OK");
}

TEST_F(WarningLampWindow, IsSetUpInAForm) {
    WarningLampFactory factory(context, navigation);
    IniFile ini;
    std::string help;
    context.showHelpPage = [&help](const std::string& page) { help = page; };
    // Help leaves the form open, so that Ok can still be tapped.
    tapInDialog({L"Help", L"Ok"});
    EXPECT_TRUE(factory.setup(ini, "P3"));
    EXPECT_EQ(help, "PanelSetup.hti");
    EXPECT_EQ(ini.get("P3", "Type"), "DEFAULTSENSORS");
    EXPECT_EQ(ini.get("P3", "SensorCount"), "0");
}
