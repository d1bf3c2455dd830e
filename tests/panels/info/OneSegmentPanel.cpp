/*
 * Builds one-value boxes from INI text, draws them into a fixed area and judges them by how many
 * pixels come near an expected colour. The panels come from one factory, which also runs the setup
 * form and draws the preview, so some tests look at what a panel leaves behind in it. Flight data
 * and sensor warnings are changed between draws to move a box from one look to the next.
 */
#include "panels/info/OneSegmentPanel.h"

#include "panels/instruments/InstrumentWindow.h"
#include "panels/instruments/TestNavigation.h"
#include "sensors/records/GroundSpeed_Data.h"

using namespace irr;

class OneSegmentPanelWindow : public InstrumentWindow {
protected:
    std::unique_ptr<IPanel> create(const char* settings) { return createPanel(factory, settings); }
    // The area has 160 x 100 = 16000 pixels, so a count above 8000 means that the colour fills
    // more than half of the box.
    int count(video::SColor color) {
        int found = 0;
        for (s32 y = area.UpperLeftCorner.Y; y < area.LowerRightCorner.Y; ++y)
            for (s32 x = area.UpperLeftCorner.X; x < area.LowerRightCorner.X; ++x)
                found += bool(isNear(window.pixel(x, y), color));
        return found;
    }

    TestNavigation navigation;
    // Members are built in the order of declaration, so navigation has to stand above the factory
    // that is given it.
    OneSegmentPanelFactory factory{context, navigation};
    const core::recti area{100, 100, 260, 200};
    const video::SColor white{0xFFFFFFFF}, yellow{0xFFFFE11F}, red{0xFFFF1E1E};
};

TEST_F(OneSegmentPanelWindow, TellsGoodFromBadDataAtAGlance) {
    const video::SColor blue{255, 20, 40, 160};
    // Green is 296 on purpose: it is expected to wrap to 296 - 256 = 40, the green of the blue
    // above.
    const auto panel = create("[P1]\nColor.R = 20\nColor.G = 296\nColor.B = 160\nType = GROUNDSPEED\n");
    const auto expectLook = [&](bool coloured, bool value, bool frame, bool cross) {
        draw(*panel, area);
        EXPECT_EQ(count(blue) > 8000, coloured);
        EXPECT_EQ(count(white) > 50, value);
        EXPECT_EQ(count(yellow) > 500, frame);
        EXPECT_EQ(count(red) > 50, cross);
        // The label has the inverse of the box colour, 255 - 20, 255 - 40 and 255 - 160, and must
        // be there in all four states, even when the box is not filled.
        EXPECT_GT(count({255, 235, 215, 95}), 50) << "the label can be read";
    };
    expectLook(false, false, false, false);
    flight.measure(GroundSpeed_Data(120, 0));
    expectLook(true, true, false, false);
    flight.sensor->warnings[ISensorData::GROUND_SPEED] = ISensor::MAYBE_WRONG;
    expectLook(true, true, true, false);
    // After ten seconds without a new measurement the fill, value and frame give way to the red
    // cross.
    flight.pass(10);
    expectLook(false, false, false, true);
}

TEST_F(OneSegmentPanelWindow, CanBeReadInAnyColour) {
    // Inverting 128 gives 127, which could not be read on the box, so mid grey gets a white label.
    // The light box gets a black value.
    const struct {
        const char* settings;
        video::SColor label, value;
    } boxes[] = {
        {"[P1]\nColor.R = 128\nColor.G = 128\nColor.B = 128\nType = UTC\n", white, white},
        {"[P1]\nColor.R = 240\nColor.G = 240\nColor.B = 240\nType = UTC\n", {255, 15, 15, 15}, 0xFF000000},
        {"[P1]\nColor.R = 255\nType = UTC\n", {255, 0, 255, 255}, white},
    };
    for (const auto& [settings, label, value] : boxes) {
        draw(*create(settings), area);
        // Where label and value share a colour, both are counted together, so twice as many pixels
        // are asked for.
        EXPECT_GT(count(label), label == value ? 100 : 50) << settings;
        EXPECT_GT(count(value), 50) << settings;
    }
}

TEST_F(OneSegmentPanelWindow, KeepsItsBoxWhenAnotherOneGoes) {
    const auto panel = create("[P1]\nColor.G = 200\nType = UTC\n");
    // The second panel is destroyed at once. What the first one draws with must not go with it.
    create("[P1]\nType = UTC\n").reset();
    draw(*panel, area);
    EXPECT_GT(count({255, 0, 200, 0}), 8000);
}

TEST_F(OneSegmentPanelWindow, IsSetUpInAForm) {
    IniFile ini;
    tapInDialog({L"Ok"});
    EXPECT_TRUE(factory.setup(ini, "P3"));
    EXPECT_EQ(ini.get("P3", "Type"), "HEADING");
    EXPECT_EQ(ini.get("P3", "Color.B"), "128");
    EXPECT_EQ(ini.get("P3", "SensorCount"), "0");
    tapInDialog({L"Cancel"});
    EXPECT_FALSE(factory.setup(ini, "P4"));
    // Cancel leaves the type unset, yet SensorCount still reads 0.
    EXPECT_EQ(ini.get("P4", "Type"), "");
    EXPECT_EQ(ini.get("P4", "SensorCount"), "0");
}

TEST_F(OneSegmentPanelWindow, HasAPreviewInItsColour) {
    // The panel itself is dropped. It is created so that the factory takes over its colour for the
    // preview.
    create("[P1]\nColor.R = 200\nType = UTC\n");
    engine::beginFrame(window.driver, 0xFF000000);
    factory.renderPreview(area);
    window.driver.endScene();
    EXPECT_GT(count({255, 200, 0, 0}), 8000);
    // The box colour has no green, so green above 150 marks text. Upper and lower half, 50 rows
    // each, must both have some.
    const auto hasText = [this](s32 top) {
        int found = 0;
        for (s32 y = top; y < top + 50; ++y)
            for (s32 x = 100; x < 260; ++x) found += window.pixel(x, y).getGreen() > 150;
        return found > 20;
    };
    EXPECT_TRUE(hasText(100));
    EXPECT_TRUE(hasText(150));
}
