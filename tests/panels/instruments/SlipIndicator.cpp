/*
 * Checks the bar that shows turn rate and slip, from the computed places of its marks to the drawn
 * panel and its form. The pointer depends on the turn rate and the ball on the acceleration, so
 * the tests supply one without the other and expect only the mark that has data.
 */
#include "panels/instruments/SlipIndicator.h"

#include "panels/instruments/InstrumentWindow.h"
#include "sensors/records/Acceleration_Data.h"
#include "sensors/records/TurnRate_Data.h"

using namespace irr;

TEST(SlipBar, HasItsMarksWhereTheFlightPutsThem) {
    // The bar keeps the ratio 747 : 142 and is centred: a height of 100 gives a width of 526, from
    // 237 to 763. In the narrow panel of 400 × 200 the width decides, and the height becomes 76.
    const SlipIndicator::Places places({1000, 100}, 7, 0);
    EXPECT_EQ(places.bar, core::recti(237, 0, 763, 100));
    EXPECT_EQ(places.markSize, core::dimension2di(44, 45));
    EXPECT_EQ(places.pointer, core::position2di(614, 55));
    EXPECT_EQ(places.ball, core::position2di(478, 0));
    EXPECT_EQ(SlipIndicator::Places({400, 200}, 0, 0).bar, core::recti(0, 62, 400, 138));

    // The pointer moves 56 pixels per unit up to 6, which gives 2000 + 336. From there it is held
    // back more and more, 388 instead of 392 at 7, so that even a huge rate stays within the half
    // bar of 747.
    const struct {
        double turnRate;
        int pointerMiddle;
    } cases[] = {{0, 2000}, {3, 2168}, {6, 2336}, {7, 2388}, {-7, 1612}, {1e6, 2746}};
    for (const auto& [turnRate, pointerMiddle] : cases)
        EXPECT_EQ(SlipIndicator::Places({4000, 284}, turnRate, 0).pointerMiddle, pointerMiddle) << turnRate;
    // At full slip the middle of the ball is on the end of the bar; 63 is half its width, as ball
    // is its left edge.
    EXPECT_EQ(SlipIndicator::Places({4000, 284}, 0, 1).ball.X, 2000 + 747 - 63);
    EXPECT_EQ(SlipIndicator::Places({4000, 284}, 0, -1).ball.X, 2000 - 747 - 63);
}

class SlipIndicatorWindow : public InstrumentWindow {
protected:
    std::unique_ptr<IPanel> create(const char* settings) { return createPanel(factory, settings); }
    bool isDark(s32 x, s32 y) {
        return window.pixel(area.getCenter().X + x, area.UpperLeftCorner.Y + y).getAverage() < 60;
    }

    SlipIndicatorFactory factory{context};
    // With 747 × 142 the bar fills the area exactly, so the offsets of isDark() are pixels of the
    // bar.
    const core::recti area{20, 100, 767, 242};
};

TEST_F(SlipIndicatorWindow, ShowsTurnAndSlipApart) {
    const auto indicator = create(
        "[P1]\npfdColor.A = 255\npfdColor.R = 300\npfdColor.G = 200\npfdColor.B = 200\nColor.A = "
        "255\nColor.G = 255\ndrawText = 1\n");
    draw(*indicator, area);
    EXPECT_TRUE(isNear(window.pixel(area.getCenter().X, area.getCenter().Y), 0xFFFF1E1E));
    EXPECT_FALSE(isDark(0, 110)) << "no pointer without a rate";

    flight.measure(TurnRate_Data(6, 0));
    draw(*indicator, area);
    // Colour parts are cut to 8 bits: the red of 300 in the settings becomes 300 - 256 = 44.
    EXPECT_TRUE(isNear(window.pixel(30, 110), {255, 44, 200, 200}));
    EXPECT_TRUE(isDark(168, 110));
    EXPECT_FALSE(isDark(0, 30)) << "no ball without an acceleration";
    int green = 0;
    for (s32 x = 500; x < 620; ++x)
        for (s32 y = 220; y < 250; ++y) green += bool(isNear(window.pixel(x, y), 0xFF00FF00));
    EXPECT_GT(green, 20);

    flight.measure(Acceleration_Data(-3, 0, 4));
    draw(*indicator, area);
    // A sideways part of -3 in a total of 5 is a slip of -0.6, and 0.6 of the half bar of 373
    // pixels is 224 to the left.
    EXPECT_TRUE(isDark(-224, 30));
    EXPECT_TRUE(isDark(168, 110));

    flight.pass(10);
    draw(*indicator, area);
    EXPECT_TRUE(isNear(window.pixel(area.getCenter().X, area.getCenter().Y), 0xFFFF1E1E));
}

TEST_F(SlipIndicatorWindow, KeepsItsTextInThePanel) {
    const auto indicator = create("[P1]\nColor.A = 255\nColor.R = 255\ndrawText = 1\n");
    // The extreme rate drives the pointer to the end of the bar, where there is the least room.
    flight.measure(TurnRate_Data(1000, 0));
    for (const s32 height : {38, 76, 142}) {  // the bar takes all of the panel
        const core::recti panel(100, 100, 100 + height * 747 / 142, 100 + height);
        draw(*indicator, panel);
        int inside = 0, outside = 0;
        for (s32 y = 90; y < 260; ++y)
            for (s32 x = 90; x < 790; ++x) {
                const bool isIn = x >= 100 && x < panel.LowerRightCorner.X && y >= 100 && y < 100 + height;
                const video::SColor color = window.pixel(x, y);
                inside += isIn && color.getRed() > 150 && color.getGreen() < 100;
                outside += !isIn && !isNear(color, 0xFF00FF00);
            }
        EXPECT_GT(inside, 20) << height;
        EXPECT_EQ(outside, 0) << height;
    }
}

TEST_F(SlipIndicatorWindow, IsSetUpInAForm) {
    IniFile ini;
    // setup() returns with the answer to its form, so the tap has to be arranged before the call.
    // An untouched form stores its defaults.
    tapInDialog({L"Ok"});
    EXPECT_TRUE(factory.setup(ini, "P3"));
    EXPECT_EQ(ini.get("P3", "Color.A"), "255");
    EXPECT_EQ(ini.get("P3", "pfdColor.A"), "64");
    EXPECT_EQ(ini.get("P3", "drawText"), "1");
    EXPECT_EQ(ini.get("P3", "SensorCount"), "0");
}
