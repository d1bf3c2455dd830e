/*
 * Drives the altimeter settings window through taps and keys and compares the text on the screen
 * with the values held by the SensorManager. The fixture puts up one panel named map, and two of
 * the tests choose a pressure unit through a small ini file before they open the window with F5.
 * Values flow both ways: taps change the fallback pressure and the force flags, while a value set
 * directly in the manager appears in the window after a frame.
 */
#include "app/menu/AltimeterWindow.h"

#include "app/menu/Menu.h"
#include "foundation/text/UnitConverter.h"
#include "panels/TestPanels.h"
#include "sensors/core/SensorManager.h"

using namespace irr;

class AltimeterSettings : public TestPanels {
protected:
    AltimeterSettings() {
        addPanel("map", 0, "0 0 1 1");
        load();
    }

    void choosePressureUnit(const char* unit) {
        IniFile units;
        units.set("", "PRESSURE", unit);
        context.unitConverter->readDefaultUnitsFromIni(units, "");
    }

    SensorManager& sensors = *context.sensorManager;
};

TEST_F(AltimeterSettings, ChangeThePressureInTheUsersUnit) {
    choosePressureUnit("mbar");
    type(KEY_F5);
    // The taps add up to one coarse step down and one fine step up, so the sum is right only if
    // each tap starts from the value the one before it left.
    for (const wchar_t* step : {L"++", L"+", L"-", L"+", L"--", L"--"}) tapText(step);
    EXPECT_DOUBLE_EQ(sensors.getFallbackSeaLevelPressure(), 1004);
    EXPECT_TRUE(findText(L"1004"));
    tapText(L"Close");

    sensors.setFallbackSeaLevelPressure(1013.25);
    choosePressureUnit("Hg");
    type(KEY_F5);
    // 1013.25 mbar is 29.92 inches of mercury, rounded to two decimals; merely showing it must not
    // write the rounded value back.
    EXPECT_TRUE(findText(L"29.92"));
    EXPECT_DOUBLE_EQ(sensors.getFallbackSeaLevelPressure(), 1013.25);  // as exact as before
    // Adds 0.10 to the shown 29.92; 30.02 inches are about 1016.6 mbar, hence the tolerance below.
    tapText(L"++");
    EXPECT_TRUE(findText(L"30.02"));
    EXPECT_NEAR(sensors.getFallbackSeaLevelPressure(), 1016.6, 0.1);
    sensors.setFallbackSeaLevelPressure(1009.5);  // by an autopilot
    frame();
    EXPECT_TRUE(findText(L"29.81"));
    EXPECT_EQ(sensors.getFallbackSeaLevelPressure(), 1009.5);
    tapText(L"Close");
}

TEST_F(AltimeterSettings, KeepToPressuresThatThereAre) {
    choosePressureUnit("mbar");
    // Two coarse steps from 855 stop at 850 and two from 1095 at 1100, so both ends of the range
    // can be reached but not passed.
    for (const auto& [start, step, end] : {std::tuple{855, L"--", 850}, {1095, L"++", 1100}}) {
        sensors.setFallbackSeaLevelPressure(start);
        type(KEY_F5);
        tapText(step);
        tapText(step);
        EXPECT_EQ(sensors.getFallbackSeaLevelPressure(), end);
        type(KEY_ESCAPE);
        EXPECT_FALSE(findText(step));
    }
}

TEST_F(AltimeterSettings, SayWhatTheAltimeterShows) {
    type(KEY_F5);
    tapText(L"Use this pressure");
    EXPECT_TRUE(sensors.getForceAltimeterFallback());
    EXPECT_FALSE(sensors.getForceGNSSAltitude());
    frame();
    EXPECT_TRUE(findText(L"In force: GNSS (no pressure sensor)"));
    tapText(L"GNSS altitude");
    EXPECT_TRUE(sensors.getForceGNSSAltitude());
    EXPECT_EQ(window.gui.getFocus(), nullptr);
    frame();
    EXPECT_TRUE(findText(L"In force: GNSS altitude"));
    EXPECT_FALSE(sensors.getForceAltimeterFallback()) << "The choices exclude each other";
    tapText(L"+");
    EXPECT_TRUE(sensors.getForceAltimeterFallback()) << "A dialled pressure counts at once";
    EXPECT_FALSE(sensors.getForceGNSSAltitude());
    // A second tap on the choice in force takes it back, which leaves the source to the automatic
    // choice.
    tapText(L"Use this pressure");
    EXPECT_FALSE(sensors.getForceAltimeterFallback());
    frame();
    EXPECT_TRUE(findText(L"In force: GNSS altitude (automatic)"));
}

TEST_F(AltimeterSettings, OpenFromPanelsAndCloseWithTheScreen) {
    onEvent["map"] = [this](Panel&) {
        panels.getMenu()->showAltimeterSettings();
        return true;
    };
    press({400, 200});
    // The handler would open the window again at a further event, so it goes before the window is
    // closed.
    onEvent.clear();
    EXPECT_TRUE(findText(L"Close"));
    type(engine::KeyBrowserBack);
    EXPECT_FALSE(findText(L"Close"));

    type(KEY_F5);
    panels.OnScreenChanged(layout);
    EXPECT_FALSE(findText(L"Close"));
}
