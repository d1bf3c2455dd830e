/*
 * Draws a battery in given states and reads single pixels back, taps on it, and compares the text
 * of its details. The panel knows the place of its battery only from drawing, so a tap can hit
 * nothing before the first drawBattery().
 */
#include "panels/instruments/BatteryPanel.h"

#include "panels/instruments/InstrumentWindow.h"

using namespace irr;

class BatteryPanelWindow : public InstrumentWindow {
protected:
    void drawBattery(const BatteryPanel::Battery& battery) {
        engine::beginFrame(window.driver, 0xFF000000);
        panel.draw(area, battery);
        window.driver.endScene();
    }
    /// Which of red, green and blue are bright at a place from 0 to 1.
    std::string at(double place) {
        // A place becomes a column between the ends of the battery: 0.15 is 143 + 32 = 175.
        const video::SColor colour = window.pixel(143 + s32(214 * place), 170);
        const auto isOn = [](u32 part) { return part > 100 ? "1" : "0"; };
        return std::string(isOn(colour.getRed())) + isOn(colour.getGreen()) + isOn(colour.getBlue());
    }

    BatteryPanel panel{context};
    const core::recti area{100, 100, 400, 200};  // the battery takes 143 to 357
};

// The filled part is red at 0.2, yellow at 0.5 and green from 0.9, and the rest is white. Places
// just beside the end of the fill, such as 0.88 and 0.92, pin its length.
TEST_F(BatteryPanelWindow, ShowsTheFillByLengthAndColour) {
    drawBattery({BatteryWatch::DISCHARGING, 0.2});
    EXPECT_EQ(at(0.15), "100");
    EXPECT_EQ(at(0.3), "111");
    drawBattery({BatteryWatch::DISCHARGING, 0.5});
    EXPECT_EQ(at(0.15), "110");
    EXPECT_EQ(at(0.4), "110");
    EXPECT_EQ(at(0.6), "111");
    drawBattery({BatteryWatch::DISCHARGING, 0.9});
    EXPECT_EQ(at(0.88), "010");
    EXPECT_EQ(at(0.92), "111") << "not full yet";
    drawBattery({BatteryWatch::DISCHARGING, 1});
    EXPECT_EQ(at(0.15), "010");
    EXPECT_EQ(at(0.85), "010");
    // Without a battery the given fill of 0.9 must not show.
    drawBattery({BatteryWatch::NO_BATTERY, 0.9});
    EXPECT_EQ(at(0.15), "111");
}

// processEvent() returns true for an event that the panel leaves to others. Column 143 is the
// first of the battery, so the last tap is taken and opens the message that tapText() closes.
TEST_F(BatteryPanelWindow, TellsMoreWhenTapped) {
    EXPECT_TRUE(panel.processEvent(mouse(EMIE_LMOUSE_PRESSED_DOWN, 0, 0))) << "not drawn yet";
    drawBattery({});
    EXPECT_TRUE(panel.processEvent(mouse(EMIE_LMOUSE_PRESSED_DOWN, 142, 150)));
    EXPECT_FALSE(panel.processEvent(mouse(EMIE_LMOUSE_PRESSED_DOWN, 143, 150)));
    tapText(L"OK");
}

TEST(BatteryDetails, SayHowLongItLasts) {
    // The third value is the change of the fill per second, the fourth the age in seconds. -0.2 /
    // 3600 is 20 % per hour, so 0.5 lasts 2.5 hours; at 0.0001 the missing 0.5 takes 5000 seconds,
    // or 1 hour 23 minutes. A change of zero gives neither a rate nor a time.
    const struct {
        BatteryPanel::Battery battery;
        const wchar_t* text;
    } cases[] = {
        {{}, L"Battery Status: unknown"},
        {{BatteryWatch::DISCHARGING, 0.994}, L"Battery Status: 99%\nnot charging\n"},
        {{BatteryWatch::POWERED, 0.996, 0},
         L"Battery Status: 100%\ncharging\n\nLast measurement (0.00 minutes ago):\n"},
        {{BatteryWatch::DISCHARGING, 0.5, -0.2 / 3600, 90},
         L"Battery Status: 50%\nnot charging\n\nLast measurement (1.50 minutes ago):\n"
         L"Discharging with: 20.00 % per hour\nTime remaining: 2 hours 30 min"},
        {{BatteryWatch::POWERED, 0.5, 0.0001, 6},
         L"Battery Status: 50%\ncharging\n\nLast measurement (0.10 minutes ago):\n"
         L"Charging with: 0.01 % per second\nTime until fully charged: 1 hours 23 min"},
    };
    for (const auto& [battery, text] : cases) EXPECT_EQ(BatteryPanel::describe(battery), text);
}
